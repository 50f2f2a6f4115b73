#pragma once

#include "engine/base/ref.h"

namespace engine {
class Life;
class Stage;
}  // namespace engine

namespace presentation {
class FlowSpyRepeater;
class ISharedUIService;
template <class SharedUITypes>
class SharedUIService;
}  // namespace presentation

namespace framework {

class SignalService;

// What the kit's flow states and views use of their scene. The scene's root fills it once; it owns nothing. A game derives its
// own bundle from it and adds its services, among them the transitionService with which states go to other scenes. What a scene
// leaves out it does not have, and using that is an error.
struct SceneServices {
    // Makes the scene's states and whatever else lives as long as the scene.
    engine::Maybe<engine::Life> life;
    engine::Maybe<engine::Stage> stage;

    engine::Maybe<SignalService> signalProvider;
    engine::Maybe<presentation::FlowSpyRepeater> flowSpyRepeater;
    // The scene's HUD, for those who need not know its elements.
    engine::Maybe<presentation::ISharedUIService> sharedUI;
};

// The bundle of a scene that has its own HUD. Each scene derives its bundle from this one and adds its services.
template <class SharedUITypes, class Common>
struct BaseSceneServices : Common {
    engine::Maybe<presentation::SharedUIService<SharedUITypes>> sharedUIService;
};

}  // namespace framework
