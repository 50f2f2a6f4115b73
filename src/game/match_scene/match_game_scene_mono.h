/*
 * Holds everything one playing of a level needs: the parts and settings that belong to the scene,
 * and the services made from them. The private helpers each build one share of those services.
 * Most of them return nothing, so what they make has to pass through the members. Where one helper
 * needs another's result directly, the signature shows it: ObserveForAnalytics takes the tracker
 * that ObserveForEvents returns, so events come before analytics.
 */
#pragma once

#include <memory>

#include "engine/base/list.h"
#include "game/framework/match_game_scene_services.h"
#include "game/match_scene/match_camera.h"
#include "game/match_scene/match_game_session_service.h"
#include "game/world_ui/shards/shard_atlas_overrides.h"
#include "kit/framework/roots/scene_mono.h"
#include "match3/dynamics/spawning/regulator_debug_ui.h"

namespace match3 {
class EntityFactory;
class HintServiceSettingsSO;
class IDarkeningLayer;
class IScreenshake;
class LevelData;
class MonoDebugDrawer;
class RewardTrackEventInGameSignpostingSettings;
class ViewLayersSO;
}  // namespace match3

namespace profiling {
class GameHitchTrackingService;
}

namespace match_scene {

class EntityUIDebugView;
class EventProgressTracker;
class GameGridViewSettingsSO;
class MatchGameAnalyticsSettings;
class MatchGameBackgroundHandlerMono;
class MatchGameBackgroundSettings;
class MatchGameDistributionDispositionSpecificationSO;
class MatchGameSessionAdapter;
class MatchHUDMono;
class PostMatchGameObservationReactor;
struct LevelParameters;

// The root of the scene in which one level is played. It makes everything that the level needs; the level itself is chosen
// before.
class MatchGameSceneMono : public framework::SceneMono, public match3::IDistributionRegulatorSource {
public:
    // The running scene; none while another one runs.
    static engine::Maybe<MatchGameSceneMono> Instance();

    // Hands out the member itself, not a copy: changes made through it are seen by everyone, and
    // the reference is good only while this object lives.
    MatchGameSceneServices& Services() { return m_sceneServices; }
    // The result can be empty, so a caller has to test it before use.
    engine::Maybe<match3::IMatchGameRegulator> DistributionRegulator() override;

    void Describe(engine::Fields& f) override;

protected:
    void Kickstart() override;
    void OnDestroyed() override;

private:
    void FindAppServices();
    void CreateSceneServices();
    void SetUpEffects();
    void CreateSessionService(const match3::LevelData& levelData);
    // Lets live events collect pieces in the level.
    EventProgressTracker& ObserveForEvents(match3::EntityFactory& entities, const LevelParameters& level);
    // Bundles what the constructor of MatchGameSessionService takes besides the match, the adapter
    // and the level. That constructor already uses the configuration service and the match
    // manager, so both must exist by then.
    MatchGameSessionService::Services ServicesOfSession();
    void ObserveForAnalytics(const EventProgressTracker& eventProgress);
    // Has to reach the adapter before its regulator is asked for: the adapter looks at the
    // specifications at that moment, and without them uses the base class's regulator.
    void SetDistributionDisposition(MatchGameSessionAdapter& adapter, const LevelParameters& level);
    void CreateCameraService();
    void CreateHUDService();

    engine::Ref<engine::Camera> m_projectionCamera;
    engine::Ref<MatchGameUIConstrainedCameraSettings> m_UIConstrainedCameraSettings;
    DisplayArea m_cameraFallbackNormalizedArea;
    glm::vec2 m_fallbackGridSizeReference{9, 11};
    float m_fallbackCameraYPosition = -20;
    // MatchGameSessionService::Update multiplies a frame's time by a factor of this name: at 1 a
    // frame of 0.02 s counts in full, at 0.5 as 0.01 s.
    float m_timeScale = 1;
    engine::Ref<match3::MatchGameSceneEffectsMono> m_sceneEffectsManager;
    engine::Ref<match3::IDarkeningLayer> m_darkeningLayerMono;
    engine::Ref<match3::IScreenshake> m_screenshakeEffectMono;
    engine::Ref<MatchHUDMono> m_matchHUDMono;
    engine::Ref<match3::MonoDebugDrawer> m_debugDrawer;
    engine::Ref<EntityUIDebugView> m_entityDebugView;  // for developers; usually none
    engine::Shared<match3::ViewLayersSO> m_viewLayersSO;
    engine::Shared<GameGridViewSettingsSO> m_gridViewSettingsSO;
    engine::Shared<match3::HintServiceSettingsSO> m_hintServiceSettings;
    // The adapter takes a single specification for the play, so one of these has to be picked for
    // the level; the finale has its own below.
    engine::List<std::shared_ptr<MatchGameDistributionDispositionSpecificationSO>> m_distributionDispositionSpecifications;
    engine::Shared<MatchGameDistributionDispositionSpecificationSO> m_heroModeDistributionDispositionSpecification;
    engine::Shared<match3::RewardTrackEventInGameSignpostingSettings> m_rewardTrackEventSignpostingSettings;
    engine::Shared<MatchGameBackgroundSettings> m_matchGameBackgroundSettings;
    engine::Ref<MatchGameBackgroundHandlerMono> m_matchGameBackgroundHandler;
    engine::Shared<MatchGameAnalyticsSettings> m_matchGameAnalyticsSettings;
    world_ui::SceneAtlasOverrides m_atlasOverrides;

    // CreateSessionService gets the level by reference, which keeps nothing alive; this shared
    // pointer does so while the scene lives.
    std::shared_ptr<const match3::LevelData> m_levelData;
    MatchGameSceneServices m_sceneServices;
    engine::Maybe<PostMatchGameObservationReactor> m_postMatchGameObservationReactor;
    engine::Ref<profiling::GameHitchTrackingService> m_hitchTrackingService;
};

}  // namespace match_scene
