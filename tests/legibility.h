#pragma once

#include <string>
#include <vector>

namespace engine {

class Engine;
class SceneObject;

}  // namespace engine

// What a player can't read or reach on the screen as it stands: texts that are cut, tiny, split within a word, lie on each other, or
// leave their button, the screen or the part of it below the notch; keys and placeholders; missing pictures.
std::vector<std::string> FindIllegible(engine::Engine& engine);

// The widget's opacity after its own canvas group and those above it.
float OpacityOf(const engine::SceneObject& widget);
