#pragma once

#include "kit/framework/roots/scene_mono.h"
#include "kit/framework/scenes/scene_services.h"
#include "kit/framework/scenes/serviced_states.h"

namespace analytics {
class SessionTrackerService;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace match_scene {
class LevelLibraryService;
}

namespace presentation {
class GameGraphicsQualityService;
}

namespace bootstrap {

// What the steps of the start work with.
struct StartupSceneServices : framework::CommonSceneServices {
    engine::Maybe<match_scene::LevelLibraryService> levelLibraryService;
    engine::Maybe<presentation::GameGraphicsQualityService> graphicsQualityService;
    engine::Maybe<analytics::SessionTrackerService> sessionTracker;
};

// The first scene of every run: gets the player's account and goes on to the game.
class StartupSceneMono : public framework::SceneMono {
public:
    void Describe(engine::Fields& f) override;

protected:
    void Kickstart() override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_versionText;
    StartupSceneServices m_services;
};

// Loads the account of this device or makes a new one.
class FSLoadSave : public framework::FSServicedBase<StartupSceneServices> {
public:
    using FSServicedBase::FSServicedBase;

protected:
    void StateUpdate_Active() override;
};

// Starts the services that need the account, and loads the first scene of the game.
class FSLandingScreen : public framework::FSCommonServicedBase<StartupSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;

protected:
    void StateEntry_Initializing() override;
    void StateUpdate_Active() override;
};

}  // namespace bootstrap
