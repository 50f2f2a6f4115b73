#include "game/shop/adverts/ad_lottery_service.h"

#include "services/settings/remote_settings_service.h"

namespace shop {

static bool HasPrize(const account::WeightedJsonInventoryItems& slice) {
    const auto isSomething = [](const inventory::ItemPtr& item) {
        return dynamic_cast<const account::IInventoryItem&>(*item).Amount() > 0;
    };
    return std::ranges::any_of(slice.Items(), isSomething);
}

AdLotteryService::AdLotteryService(GameAdService& gameAdService, settings::IRemoteSettingsService& remoteSettingsService)
    : m_gameAdService(gameAdService), m_remoteSettingsService(remoteSettingsService) {
    ReadSettings();
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &AdLotteryService::ReadSettings);
}

void AdLotteryService::ReadSettings() {
    m_settings = m_remoteSettingsService.GetDataModelCopy<AdLotterySettingsModel>().value_or(AdLotterySettingsModel());
}

bool AdLotteryService::IsUnlockedAt(int levelIndex) const {
    return levelIndex >= m_settings.UnlockLevel && std::ranges::any_of(m_settings.Rewards.Items(), &HasPrize) &&
           m_gameAdService.GetPlacementNextReadyTime(AdPlacements::k_adLottery).has_value();
}

engine::DateTime AdLotteryService::NextAdReadyTime() const {
    return m_gameAdService.GetPlacementNextReadyTime(AdPlacements::k_adLottery).value_or(engine::DateTime{});
}

}  // namespace shop
