#include "game/world_ui/menus/list_snap.h"

#include <cmath>

#include "engine/scene/scene_object.h"

namespace world_ui {

float ScrolledDistance(const engine::SceneObject& content) { return content.Placement().anchoredPosition.y; }

void ScrollTowards(engine::SceneObject& content, float target, float speed) {
    engine::RectPlacement placement = content.Placement();
    float& y = placement.anchoredPosition.y;
    y = speed <= 0 || speed >= std::abs(target - y) ? target : y + std::copysign(speed, target - y);
    content.SetPlacement(placement);
}

}  // namespace world_ui
