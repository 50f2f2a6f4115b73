#pragma once

#include <string>
#include <vector>

namespace engine {

class Engine;

}  // namespace engine

namespace presentation {

// Measures each text where a template names its key, in every language, with the font and the place that it has there. Tells those
// that are much longer than their room: the label would have to write them far smaller than it was made for, or over its edge.
std::vector<std::string> CheckRoom(engine::Engine& engine);

}  // namespace presentation
