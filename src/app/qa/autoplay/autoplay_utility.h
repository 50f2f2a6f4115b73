#pragma once

#include <string_view>

#include "engine/scene/stage.h"
#include "kit/framework/roots/app_mono.h"

namespace qa {

inline bool IsSceneActive(const engine::Stage& stage, std::string_view sceneID) { return stage.SceneName() == sceneID; }

// Presses a button of the open scenes as a tap would: the first one of this name that the player could use now. False when
// there is none.
bool TryPressFIButtonInSceneByID(const engine::Stage& stage, std::string_view buttonID);

// The first component of this class, usually a view, that is on the screen.
template <class View>
engine::Maybe<View> GetFlowViewOfTypeInScene(const engine::Stage& stage) {
    for (View* view : stage.FindAll<View>()) {
        if (view->IsActiveAndEnabled()) return view;
    }
    return {};
}

// One of the app's services.
template <class Service>
engine::Maybe<Service> GetServiceOfType() {
    return framework::AppMono::Service<Service>();
}

}  // namespace qa
