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
    // The link under the finger in the frame in which the player touches down, of the first label that has one there.
    static std::optional<std::string> TryCheckForHyperLinkClick(const engine::Input& input, std::span<engine::Label* const> labels);
};

class GridLayoutUtils {
public:
    // How many columns the grid has; none while no child is active, or no cell would fit into any width.
    static std::optional<int> TryGetGridLayoutGroupNumColumns(const engine::GridLayout& grid);
};

}  // namespace foundation
