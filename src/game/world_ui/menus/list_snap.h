#pragma once

namespace engine {
class SceneObject;
}

namespace world_ui {

// How far a vertical list's content has been moved up.
float ScrolledDistance(const engine::SceneObject& content);

// Moves the content towards the target by `speed` and no further; without a speed it jumps there.
void ScrollTowards(engine::SceneObject& content, float target, float speed);

}  // namespace world_ui
