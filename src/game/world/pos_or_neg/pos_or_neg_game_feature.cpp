#include "game/world/pos_or_neg/pos_or_neg_game_feature.h"

#include "rules/account/game_account.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"

namespace world {

engine::List<inventory::ItemPtr> PosOrNegSocialFeatureGameFeatureImpl::TryGetPossibleMatchRewards(
    const match_scene::LevelParameters& level) {
    if (!m_service.IsFeatureUnlocked()) return {};
    return m_service.Settings().MatchLevelRewards(level.difficulty);
}

engine::List<inventory::ItemPtr> PosOrNegSocialFeatureGameFeatureImpl::TryGetValidMatchRewards(const match_scene::LevelParameters& level) {
    if (m_gameAccountService.Account().Inventory().IsFull(account::InventoryTypeEnum::SocialFeatureCard)) return {};
    return TryGetPossibleMatchRewards(level);
}

std::optional<account::LevelLossInformation> PosOrNegSocialFeatureGameFeatureImpl::GetLevelLossInformation(
    const match_scene::LevelParameters& level, const account::IEventProgressTracker&) {
    const social::PosOrNegSocialFeatureSettings& bundled = m_service.BundledSettings();
    if (!bundled.IsUnlocked(m_prerequisitePackageProviderService.DefaultPackage()) || TryGetValidMatchRewards(level).empty())
        return std::nullopt;
    return account::LevelLossInformation{bundled.LevelLossInformation.TextualLossMessage, bundled.LevelLossInformation.Visual};
}

}  // namespace world
