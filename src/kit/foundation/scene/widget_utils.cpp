/*
 * Tells which link a new touch hits and how many columns a grid has, giving an empty optional when
 * there is no answer.
 */
#include "kit/foundation/scene/widget_utils.h"

#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_group.h"

namespace foundation {

std::optional<std::string> HyperlinkUtils::TryCheckForHyperLinkClick(const engine::Input& input, std::span<engine::Label* const> labels) {
    if (!input.DidPrimaryGoDown()) return std::nullopt;
    for (const engine::Label* label : labels) {
        if (auto link = label->LinkAt(input.PrimaryPosition())) return link;
    }
    return std::nullopt;
}

std::optional<int> GridLayoutUtils::TryGetGridLayoutGroupNumColumns(const engine::GridLayout& grid) {
    const auto& children = grid.Object().Children();
    const auto count = static_cast<int>(std::ranges::count_if(children, &engine::SceneObject::IsActiveInHierarchy));
    if (count == 0) return std::nullopt;

    const int given = std::max(grid.ConstraintCount(), 1);
    if (grid.Constraint() == engine::GridConstraint::FixedColumns) return given;
    // Rounds up: 7 children in 3 rows give (7 + 3 - 1) / 3 = 3 columns.
    if (grid.Constraint() == engine::GridConstraint::FixedRows) return (count + given - 1) / given;

    const float cell = grid.CellSize().x + grid.Spacing().x;
    if (cell <= 0) return std::nullopt;
    const float width = grid.Object().LocalRect().Size().x - grid.GetPadding().left - grid.GetPadding().right;
    // The last cell needs no gap after it, so one spacing is added first: a width of 320 with
    // cells of 100 and gaps of 10 gives 330 / 110 = 3.
    return std::max(1, static_cast<int>(std::floor((width + grid.Spacing().x) / cell)));
}

}  // namespace foundation
