#include "game/conditions/prerequisite_package_provider_service.h"

#include "engine/base/enum_names.h"
#include "game/account/game_account_service.h"
#include "game/conditions/game_prerequisites.h"
#include "game/config/game_configuration_service.h"
#include "kit/framework/time/time_provider.h"

namespace conditions {

const framework::PrerequisitePackage& PrerequisitePackageProviderService::DefaultPackage() {
    m_package.Clear();
    m_package.Set("UtcNow", m_timeProvider.UtcNow());
    m_package.Set("ConfigurationService", &m_gameConfigurationService);
    if (m_gameAccountService.ActiveAccount()) AddAccount();
    for (const auto key : engine::EnumValues<config::GameConfigurationStringEnum>()) {
        if (const auto value = m_gameConfigurationService.TryGetValue(key)) m_package.Set(engine::EnumName(key), *value);
    }
    return m_package;
}

void PrerequisitePackageProviderService::AddAccount() {
    account::GameAccount& account = m_gameAccountService.Account();
    m_package.Set("MatchGameLevel", account.MatchGameProgress().GetLevelIndex());
    m_package.Set(GamePrerequisiteParamTypes::k_gameAccount, &account);
    m_package.Set("EventService", &m_eventService);
    const auto lastPurchase = account.PurchaseHistory().TryGetTimeOfLastPurchase();
    m_package.Set("Spender", lastPurchase.has_value());
    if (lastPurchase) m_package.Set("TimeOfLastPurchase", *lastPurchase);
    m_package.Set("TimeOfInstall", account.SessionModel().FirstStart());
    const auto lastAdvert = account.AdvertHistory().TryGetMostRecentAdvertWatched();
    if (lastAdvert) m_package.Set("TimeOfLastAdWatch", lastAdvert->timeWatched);
    m_package.Set("IsInJail", account.Board().IsInJail());
    m_package.Set("InventoryDice", account.Inventory().GetQuantity(account::InventoryTypeEnum::Dice));
}

}  // namespace conditions
