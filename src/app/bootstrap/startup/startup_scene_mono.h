#pragma once

#include "app/bootstrap/startup/startup_scene_services.h"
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

    engine::Ref<foundation::LocalisedTextLabel> m_versionText;
    StartupSceneServices m_services;
};

}  // namespace bootstrap
