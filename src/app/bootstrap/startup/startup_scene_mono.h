#pragma once

#include <optional>

#include "app/bootstrap/startup/startup_scene_services.h"
#include "engine/assets/gradual_load.h"
#include "kit/framework/roots/scene_mono.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace bootstrap {

// The first scene of every run: gets the player's account, asks what must be asked, and goes on to the game.
class StartupSceneMono : public framework::SceneMono {
public:
    StartupSceneServices& Services() { return m_services; }

    void Describe(engine::Fields& f) override;

protected:
    void Kickstart() override;
    void OnUpdate() override;

private:
    void GatherServices();
    // Loads the scene that comes next, while the start waits for the server.
    void LoadAhead();

    engine::Ref<foundation::LocalisedTextLabel> m_versionText;
    StartupSceneServices m_services;
    std::optional<engine::GradualLoad> m_nextScene;
};

}  // namespace bootstrap
