#pragma once

#include <memory>
#include <optional>

#include "game/world/world_scene_services.h"
#include "kit/framework/roots/scene_mono.h"

namespace framework {
class MatchLevelButtonMono;
}

namespace match3 {
class ObjectiveTypeRegister;
}

namespace presentation {
class AnimationFSMMono;
class AvatarTokenSpriteAtlas;
class InventoryItemSpriteAtlas;
class MatchLevelButtonView;
class ParticleServiceMono;
}  // namespace presentation

namespace world_ui {
class WorldHUDMono;
}

namespace world {

// The root of the board's scene. There is no board yet: from here the player goes to the next level.
class WorldSceneMono : public framework::SceneMono {
public:
    WorldSceneMono();
    ~WorldSceneMono() override;

    // None while another scene runs.
    static engine::Maybe<WorldSceneMono> Instance();

    WorldSceneServices& Services() { return m_worldSceneServices; }
    // The cover for the way to a new board.
    presentation::AnimationFSMMono& NewBoardTransitionAnimation() const { return *m_newBoardTransitionUI; }

    void Describe(engine::Fields& f) override;

protected:
    void Kickstart() override;

private:
    void CreateSceneServices();

    engine::Ref<presentation::AnimationFSMMono> m_newBoardTransitionUI;
    engine::Ref<world_ui::WorldHUDMono> m_worldHUDMono;
    engine::Ref<presentation::ParticleServiceMono> m_particleServiceMono;
    engine::Ref<presentation::AvatarTokenSpriteAtlas> m_avatarTokenSpriteAtlas;
    engine::List<std::shared_ptr<presentation::InventoryItemSpriteAtlas>> m_inventoryItemSpriteAtlases;
    engine::Ref<framework::MatchLevelButtonMono> m_levelButton;
    std::shared_ptr<match3::ObjectiveTypeRegister> m_objectiveTypeRegister;

    WorldSceneServices m_worldSceneServices;
    std::unique_ptr<presentation::MatchLevelButtonView> m_levelButtonView;
};

}  // namespace world
