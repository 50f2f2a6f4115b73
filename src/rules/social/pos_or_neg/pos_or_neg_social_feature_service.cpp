#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"

#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/account/progress/cooldown_service.h"
#include "rules/analytics/sessions/session_model.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/social/bots/bot_service.h"

namespace social {

engine::Maybe<account::GameAccountSocialFeature> PosOrNegSocialFeatureTileStatusProvider::TryGetAccountSocialFeatureData() const {
    const auto& account = m_gameAccountService.ActiveAccount();
    return account ? &account->GameAccountSocialFeature() : nullptr;
}

account::GameAccountSocialFeature& PosOrNegSocialFeatureTileStatusProvider::AccountData() const {
    const auto data = TryGetAccountSocialFeatureData();
    if (!data) foundation::LogUtils::ErrorLog("No Account data!");
    return *data;
}

TileStatus PosOrNegSocialFeatureTileStatusProvider::GetTileStatus(int tileIndex) const {
    const auto data = TryGetAccountSocialFeatureData();
    if (!data) return {};
    engine::OrderedSet<int> tilesInForce;
    for (const auto& record : data->ActiveActionHistory().Records()) {
        if (record.TileIndex == tileIndex) return {record.ActionType, record.PlayerGUID};
        tilesInForce.Add(record.TileIndex);
        if (tilesInForce.Count() >= m_settingsProvider.GetSettings().MaximumActiveActionsOnBoard) break;
    }
    return {};
}

void PosOrNegSocialFeatureTileStatusProvider::SetTileStatus(int tileIndex, PosOrNegSocialFeatureActions actionType,
                                                            std::string playerGUID) {
    AccountData().SetTileStatus(tileIndex, actionType, std::move(playerGUID));
}

TileStatus PosOrNegSocialFeatureTileStatusProvider::ConsumeStatus(int indexOnBoard) {
    const auto cleared = AccountData().ClearTileStatus(indexOnBoard);
    return cleared ? TileStatus{cleared->ActionType, cleared->PlayerGUID} : TileStatus();
}

bool PosOrNegSocialFeatureService::IsFeatureUnlocked() const {
    return Settings().IsUnlocked(m_prerequisitePackageProviderService.DefaultPackage());
}

account::GameAccountSocialFeature& PosOrNegSocialFeatureService::GameAccountSocialFeature() const {
    return m_gameAccountService.Account().GameAccountSocialFeature();
}

void PosOrNegSocialFeatureService::RegisterAction(const std::string& playerGUID, const std::string& playerName,
                                                  PosOrNegSocialFeatureActions action) {
    m_cooldownService.RequestCooldown(playerGUID, Settings().AttackPlayerCooldownSeconds);
    ActionPerformed.Raise(playerGUID, playerName, action);
}

std::optional<engine::List<inventory::ItemPtr>> PosOrNegSocialFeatureService::TryGetRewards(int tileIndex) const {
    if (!IsFeatureUnlocked()) return std::nullopt;
    return Settings().Rewards().TryGetRewards(tileIndex, m_tileStatusProvider.GetTileStatus(tileIndex).action, m_random);
}

void SocialFeatureAttackMonitor::RefreshBotAttackers(const BotService& botService, engine::Maybe<PosOrNegSocialFeatureService> service,
                                                     account::GameAccountProvider& gameAccountService, engine::Random& random) {
    if (!service || !service->IsFeatureUnlocked()) return;
    const int last = service->GameAccountSocialFeature().LastAttackSessionCount();
    const int sessionsSince = gameAccountService.Account().Facet<analytics::GameAccountSessionModel>().SessionCount() - last;
    if (last != 0 && sessionsSince < service->Settings().BotAttackCooldownSessions) return;

    const auto attackers = botService.BotProvider().FindAllBots(&BotPlayerSettings::HasModuleOfType<SocialFeatureBotModule>);
    if (attackers.empty()) return;
    const auto modules = random.Choose(attackers)->TryGetModulesOfType<SocialFeatureBotModule>();
    const SocialFeatureBotModule& attack = *random.Choose(modules);
    service->TileStatusProvider().SetTileStatus(attack.Target(random), attack.ActionType, attack.GUID());
}

}  // namespace social
