#pragma once

#include "engine/draw/canvas_group.h"
#include "engine/scene/stage.h"
#include "kit/presentation/widgets/passing_bubble.h"

inline long BubblesSeen(const engine::Stage& stage) {
    return std::ranges::count_if(stage.FindAll<presentation::PassingBubble>(), [](const presentation::PassingBubble* bubble) {
        return bubble->Object().IsActiveInHierarchy() && bubble->Object().Find<engine::CanvasGroup>()->Alpha() > 0;
    });
}
