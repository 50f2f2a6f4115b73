#pragma once

#include "engine/draw/canvas_group.h"
#include "engine/draw/image.h"
#include "engine/scene/stage.h"

// The share of the light that the darkenings behind popups take away together.
inline float Darkness(const engine::Stage& stage) {
    float light = 1;
    for (const engine::Image* image : stage.FindAll<engine::Image>()) {
        const engine::SceneObject& object = image->Object();
        if (object.Name() != "Shade" || !object.IsActiveInHierarchy()) continue;
        const auto group = object.FindInParents<engine::CanvasGroup>();
        light *= 1 - image->GetColour().a * (group ? group->Alpha() : 1);
    }
    return 1 - light;
}
