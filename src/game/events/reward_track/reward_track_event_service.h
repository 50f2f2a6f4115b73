#pragma once

#include "engine/assets/asset.h"
#include "kit/framework/services/service.h"
#include "rules/account/progress/level_loss_information.h"
#include "rules/config/game_feature_registry_service.h"

namespace presentation {
class GameLocalisationService;
class SpriteAtlas;
}  // namespace presentation

namespace events {

class GameBrisaEventService;

struct RewardTrackMedallionCeremonySettings {
    float RewardTrackTokenCollectDelaySeconds = 0;

    void Describe(engine::Fields& f);
};

class RewardTrackEventServiceSettings : public engine::Asset {
public:
    // How the popups show what is at stake in a level: a reward, or only progress.
    engine::Shared<engine::Template> RewardClaimableView;
    engine::Shared<engine::Template> EventProgressView;
    engine::Shared<presentation::SpriteAtlas> EntityTypeSpriteAtlas;
    events::RewardTrackMedallionCeremonySettings RewardTrackMedallionCeremonySettings;

    void Describe(engine::Fields& f) override;
};

// Tells a player who wants to give a level up what that costs him on the running reward track.
class RewardTrackEventService : public framework::IService, public config::IGameFeature, public account::ILevelLossInformationProvider {
public:
    RewardTrackEventService(const GameBrisaEventService& eventService, std::shared_ptr<const RewardTrackEventServiceSettings> settings,
                            presentation::GameLocalisationService& localisationService)
        : m_eventService(eventService), m_serviceSettings(std::move(settings)), m_localisationService(localisationService) {}

    const events::RewardTrackMedallionCeremonySettings& RewardTrackMedallionCeremonySettings() const {
        return m_serviceSettings->RewardTrackMedallionCeremonySettings;
    }
    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;

private:
    const GameBrisaEventService& m_eventService;
    const std::shared_ptr<const RewardTrackEventServiceSettings> m_serviceSettings;
    presentation::GameLocalisationService& m_localisationService;
};

}  // namespace events
