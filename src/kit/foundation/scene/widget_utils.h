#pragma once

#include <optional>
#include <span>
#include <string>

namespace engine {
class GridLayout;
class Input;
class Label;
}  // namespace engine

namespace foundation {

class HyperlinkUtils {
public:
    // In the frame in which the player touches down: the link under the finger, of the first label that has one there.
    static std::optional<std::string> TryCheckForHyperLinkClick(const engine::Input& input, std::span<engine::Label* const> labels);
};

class GridLayoutUtils {
public:
    // None while no child is active, or no cell would fit into any width.
    static std::optional<int> TryGetGridLayoutGroupNumColumns(const engine::GridLayout& grid);
};

}  // namespace foundation
