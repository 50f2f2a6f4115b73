#pragma once

#include <string>
#include <vector>

namespace engine {

class Sprite;

// What players miss of an SVG drawing without a word in the log: parts and attributes with a name that nobody knows, values that can't be
// read, and references to what isn't there. The drawing library tells of the last two only in a process that has RSVG_LOG=1 in its
// environment when it draws for the first time.
std::vector<std::string> FindLostParts(const Sprite& drawing, const std::string& svg);

}  // namespace engine
