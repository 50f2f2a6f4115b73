#pragma once

#include <memory>

#include "engine/base/list.h"
#include "game/framework/world_scene_services.h"
#include "game/world/camera/world_player_provider.h"
#include "game/world_ui/shards/shard_atlas_overrides.h"
#include "kit/framework/roots/scene_mono.h"

namespace account {
class IRewardHandlerStrategy;
}

namespace board {
class BoardCardSettings;
class DeedCardCollectionRewardsSO;
class TileInitialiser;
}  // namespace board

namespace engine {
class Camera;
class ClipPlayer;
}  // namespace engine

namespace hud {
class WorldHUDMono;
}

namespace match3 {
class ObjectiveTypeRegister;
}

namespace rewards {
class InventoryStreamServiceMono;
}

namespace presentation {
class AnimationFSMMono;

class ParticleServiceMono;
}  // namespace presentation

namespace world_ui {}  // namespace world_ui

namespace world {

class BoardMono;
class BoardTokenSelectionView;
class MischiefSocialFeatureBoardServiceMono;
class TrafficSpawnerEvent;
class WorldSceneBiasingManager;

// The root of the board's scene. It makes the scene's services, which are updated in that order, gathers them with the app's in
// the bundle that all screens get, and starts the flow that builds board and city.
class WorldSceneMono : public framework::SceneMono {
public:
    static constexpr const char* k_sceneKey = "World";

    WorldSceneMono();
    ~WorldSceneMono() override;

    // The running scene; none while another one runs.
    static engine::Maybe<WorldSceneMono> Instance();

    WorldSceneServices& Services() { return m_worldSceneServices; }

    void Describe(engine::Fields& f) override;

protected:
    void Kickstart() override;
    void OnDestroyed() override;

private:
    // Makes a service of this scene.
    template <class T, class... Args>
    T& Add(Args&&... args);

    void FetchAppServices();
    void CreateCamera();
    void ChooseLevels() const;
    void CreatePresentation();
    void CreateBoardService();
    void AddTileAttachments(board::BoardService& board);
    void AddTileInitialisers(board::TileInitialiser& tileInitialiser);
    void CreateBoardRewards();
    void CreateMischiefService();
    void CreateCardServices();
    void CreateCityServices();
    void StartFlow();

    engine::Ref<engine::Camera> m_camera;
    engine::Ref<CameraSettingsMono> m_cameraSettingsMono;
    WorldPlayerProvider m_worldPlayerProvider;
    engine::Ref<BoardMono> m_boardMono;
    engine::Ref<MischiefSocialFeatureBoardServiceMono> m_mischiefSocialFeatureBoardServiceMono;
    engine::Shared<board::BoardCardSettings> m_cardSettings;
    engine::Ref<BoardTokenSelectionView> m_boardTokenSelectionView;
    engine::Ref<engine::SceneObject> m_cityNode;
    engine::Shared<TrafficSpawnerEvent> m_trafficSpawnerEvent;
    engine::Ref<presentation::AnimationFSMMono> m_newBoardTransitionUI;
    engine::Ref<engine::ClipPlayer> m_sceneMusicTriggerAnimation;
    engine::Ref<framework::FlowViewMonoProviderService> m_flowViewMonoProviderService;
    engine::Ref<presentation::ParticleServiceMono> m_particleServiceMono;
    engine::Ref<hud::WorldHUDMono> m_worldHUDMono;
    engine::Ref<rewards::InventoryStreamServiceMono> m_inventoryStreamServiceMono;
    engine::Shared<board::DeedCardCollectionRewardsSO> m_standardDeedCardCollectionRewardsSO, m_endOfContentDeedCardCollectionRewardsSO;
    world_ui::SceneAtlasOverrides m_atlasOverrides;
    engine::Shared<match3::ObjectiveTypeRegister> m_objectiveTypeRegister;

    WorldSceneServices m_worldSceneServices;
    engine::Maybe<WorldSceneBiasingManager> m_biasingManager;
    std::shared_ptr<account::IRewardHandlerStrategy> m_buildingRewardStrategy;
};

}  // namespace world
