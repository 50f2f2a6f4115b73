#pragma once

#include "game/match_scene/match_game_reward_listener.h"
#include "game/world/pos_or_neg/pos_or_neg_medallion.h"
#include "rules/account/game_account_provider.h"
#include "rules/account/progress/level_loss_information.h"
#include "rules/config/game_feature_registry_service.h"

namespace conditions {
class PrerequisitePackageProviderService;
}
namespace social {
class PosOrNegSocialFeatureService;
}

namespace world {

// The cards among the game's features: levels pay them, a lost level costs them, and they have a medallion.
class PosOrNegSocialFeatureGameFeatureImpl : public config::IGameFeature,
                                             public account::ILevelLossInformationProvider,
                                             public match_scene::IMatchRewardInformationProvider,
                                             public hud::IMedallionCreator {
public:
    PosOrNegSocialFeatureGameFeatureImpl(const social::PosOrNegSocialFeatureService& service,
                                         conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService,
                                         account::GameAccountProvider& gameAccountService)
        : m_service(service),
          m_prerequisitePackageProviderService(prerequisitePackageProviderService),
          m_gameAccountService(gameAccountService) {}

    engine::List<inventory::ItemPtr> TryGetPossibleMatchRewards(const match_scene::LevelParameters& level) override;
    // The cards that a level pays; none while the player can't hold more.
    engine::List<inventory::ItemPtr> TryGetValidMatchRewards(const match_scene::LevelParameters& level) override;
    // What a lost level costs, in the words of the settings that come with the game.
    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;

    std::string MedallionIdentifier() const override { return PosOrNegSocialFeatureMedallionCreator::k_medallionIdentifier; }
    hud::IMedallionFactory& MedallionFactory() override { return m_medallionCreator; }

private:
    const social::PosOrNegSocialFeatureService& m_service;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    account::GameAccountProvider& m_gameAccountService;
    PosOrNegSocialFeatureMedallionCreator m_medallionCreator;
};

}  // namespace world
