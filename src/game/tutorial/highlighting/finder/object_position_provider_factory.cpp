/*
 * Picks the position provider that fits an object's components, and defines those providers. Each
 * turns its kind of shape into rectangles in shares of the view, which the base class gathers,
 * joins and anchors. The grid providers add a stage of their own: parameters name cells, Cells
 * lists them at each query, and AddCell projects them one at a time. The overrides use their
 * component unchecked, relying on the factory's choice for the object itself and on
 * CanHandleSceneObject for descendants.
 */
#include "game/tutorial/highlighting/finder/object_position_provider_factory.h"

#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/scene/scene_object.h"
#include "game/events/dig/minigame_dig_covers.h"
#include "game/events/dig/minigame_dig_reveal_element.h"
#include "game/match_scene/game_grid_view.h"
#include "game/tutorial/highlighting/mask/maskable_object.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/camera_utils.h"
#include "kit/foundation/scene/widget_utils.h"

namespace tutorial {

namespace {

// Needs at least one point, which serves as both corners at first. The points may come in any
// order.
engine::Rect RectRound(std::initializer_list<glm::vec2> points) {
    engine::Rect rect{*points.begin(), *points.begin()};
    for (const glm::vec2 point : points) ObjectPositionProvider::ExpandRectToContainPoint(rect, point);
    return rect;
}

// Projects just two opposite corners, so the result fits shapes whose sides run along those of the
// view. RectRound puts minimum and maximum right if the projection swaps them.
engine::Rect ViewportRectBetween(const engine::Camera& camera, const glm::vec3& from, const glm::vec3& to) {
    return RectRound({foundation::CameraUtils::ViewportPoint(camera, from), foundation::CameraUtils::ViewportPoint(camera, to)});
}

// Adds the widget's rectangle on the screen. The widget's canvas knows it, whether the canvas is an overlay or stands before a
// camera.
void AddWidgetRect(const engine::SceneObject& widget, const engine::Camera& camera, RectDefinitions& rects) {
    const auto canvas = widget.FindInParents<engine::Canvas>();
    // A widget outside a canvas adds no rectangle.
    if (!canvas) return;
    const auto corner = [&](float x, float y) {
        // Goes from the widget's space to the world, then to pixels by the canvas, and last to
        // shares of the camera's view.
        return ObjectPositionProvider::ScreenToViewport(camera, canvas->WorldToScreen(widget.ToWorld({x, y, 0})));
    };
    const auto [min, max] = widget.LocalRect();
    // All four corners are needed, since a turned widget may reach furthest with whichever of
    // them.
    rects.Add({RectRound({corner(min.x, min.y), corner(min.x, max.y), corner(max.x, max.y), corner(max.x, min.y)})});
}

class UIObjectPositionProvider : public ObjectPositionProvider {
    using ObjectPositionProvider::ObjectPositionProvider;

    bool CanHandleSceneObject(const engine::SceneObject& object) const override { return object.HasRect(); }
    void GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const override {
        AddWidgetRect(object, camera, rects);
    }
};

class SpriteObjectPositionProvider : public ObjectPositionProvider {
    using ObjectPositionProvider::ObjectPositionProvider;

    bool CanHandleSceneObject(const engine::SceneObject& object) const override { return bool(object.Find<engine::SpriteRenderer>()); }
    void GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const override {
        const engine::Bounds bounds = object.Find<engine::SpriteRenderer>()->WorldBounds();
        engine::Rect rect = ViewportRectBetween(camera, bounds.min, bounds.max);
        // The bits of the number choose minimum or maximum for x, y and z. 0 and 7 are the two
        // corners already in the rectangle, so 1 to 6 are the rest: 1 is (max, min, min) and 6 is
        // (min, max, max). Seen at an angle or in perspective, any of the eight may lie outermost.
        for (int corner = 1; corner < 7; ++corner) {
            const glm::vec3 point = glm::mix(bounds.min, bounds.max, glm::bvec3(corner & 1, corner & 2, corner & 4));
            ExpandRectToContainPoint(rect, foundation::CameraUtils::ViewportPoint(camera, point));
        }
        rects.Add({rect});
    }
};

class MaskableObjectPositionProvider : public ObjectPositionProvider {
    using ObjectPositionProvider::ObjectPositionProvider;

    bool CanHandleSceneObject(const engine::SceneObject& object) const override { return bool(object.Find<MaskableObject>()); }
    void GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const override {
        const MaskableObject& maskable = *object.Find<MaskableObject>();
        const auto [min, max] = maskable.WorldMaskingRectangle();
        // The masking rectangle has only x and y, and is taken to lie at z = 0. The object's own
        // corner fraction goes along with it.
        rects.Add({.Rect = ViewportRectBetween(camera, {min, 0}, {max, 0}), .CornerFraction = maskable.CornerFraction()});
    }
};

// The board of a grid, with a rectangle for each cell that is asked for, as in "Indices=1,2:4,5".
class GridObjectPositionProvider : public ObjectPositionProvider {
protected:
    using ObjectPositionProvider::ObjectPositionProvider;

    // "1,2:4,5" gives the cells (1, 2) and (4, 5). A malformed part is skipped with a warning and
    // the others still count. Cells are added to those already there, so parsing a second request
    // would extend the list.
    virtual void ParseGridIndices(const std::string& text) {
        for (const std::string& part : engine::Split(text, ':')) {
            if (const auto cell = Vector2IntFromString(part)) {
                m_indices.Add(*cell);
            } else {
                foundation::LogUtils::WarningLog("malformed grid index " + part);
            }
        }
    }
    virtual engine::List<glm::ivec2> Cells() const { return m_indices; }
    virtual void AddCell(engine::SceneObject& grid, glm::ivec2 cell, const engine::Camera& camera, RectDefinitions& rects) const = 0;

private:
    // The base class reads Anchor and ChildPolicy first, so both work for grids as well.
    void ParseParameters(const Parameters& parameters) override {
        ObjectPositionProvider::ParseParameters(parameters);
        if (const auto* const indices = parameters.Find("Indices")) ParseGridIndices(*indices);
    }
    // Descendants add nothing, since the cells stand for the whole grid. Encapsulate still joins
    // several cells into one rectangle.
    bool CanHandleSceneObject(const engine::SceneObject&) const override { return false; }
    void GetViewportRectsForObject(engine::SceneObject& object, const engine::Camera& camera, RectDefinitions& rects) const override {
        // Asks for the cells anew, as a subclass may answer differently from one call to the next.
        // Without cells there is no rectangle, and the position falls to the view's origin.
        for (const glm::ivec2 cell : Cells()) AddCell(object, cell, camera, rects);
    }

    engine::List<glm::ivec2> m_indices;
};

// The puzzle's board: a cell is a unit square of its space.
class TilvexGridObjectPositionProvider : public GridObjectPositionProvider {
public:
    explicit TilvexGridObjectPositionProvider(engine::SceneObject& grid) : GridObjectPositionProvider(grid) {}

private:
    void AddCell(engine::SceneObject& grid, glm::ivec2 cell, const engine::Camera& camera, RectDefinitions& rects) const override {
        // Cell (2, 3) reaches from (2, 3) to (3, 4) in the grid's space.
        rects.Add({ViewportRectBetween(camera, grid.ToWorld(glm::vec3(cell, 0)), grid.ToWorld(glm::vec3(cell + 1, 0)))});
    }
};

// The dig's covers. "Indices=FirstOccupied" is the first one that hides a piece, once the ground lies still.
class MinigameDigEventGridObjectPositionProvider : public GridObjectPositionProvider {
public:
    explicit MinigameDigEventGridObjectPositionProvider(engine::SceneObject& grid)
        : GridObjectPositionProvider(grid), m_board(grid.FindInParents<events::MinigameDigRevealElement>().Get()) {}

private:
    void ParseGridIndices(const std::string& text) override {
        m_wantsFirstOccupied = text == "FirstOccupied";
        // The keyword must not reach the base parser, which would warn of a malformed index.
        if (!m_wantsFirstOccupied) GridObjectPositionProvider::ParseGridIndices(text);
    }
    engine::List<glm::ivec2> Cells() const override {
        if (!m_wantsFirstOccupied) return GridObjectPositionProvider::Cells();
        // Without a board, or while it is playing, there are no cells, and so no rectangles.
        // Callers have to expect an empty result and ask again.
        const bool isLying = m_board && !m_board->IsRevealElementFSMMonoPlaying();
        auto cells = isLying ? m_board->GetGridCoordinatesWithPuzzlePiecesBeneathThem() : engine::List<glm::ivec2>();
        // The check matters, because resizing an empty list to 1 would invent a cell (0, 0).
        if (!cells.empty()) cells.resize(1);
        return cells;
    }
    void AddCell(engine::SceneObject& grid, glm::ivec2 cell, const engine::Camera& camera, RectDefinitions& rects) const override {
        const auto columns =
            foundation::GridLayoutUtils::TryGetGridLayoutGroupNumColumns(grid.Find<events::MinigameDigCoversGrid>()->Grid());
        // The covers are the grid's children, row by row: with 5 columns, cell (2, 1) is child 1 *
        // 5 + 2 = 7. An unknown column count gives -1, which the range check below drops like any
        // other index without a child.
        const int index = columns ? cell.y * *columns + cell.x : -1;
        if (index >= 0 && index < grid.Children().Count()) AddWidgetRect(*grid.Children()[static_cast<std::size_t>(index)], camera, rects);
    }

    const engine::Ref<events::MinigameDigRevealElement> m_board;
    bool m_wantsFirstOccupied = false;
};

}  // namespace

std::unique_ptr<ObjectPositionProvider> ObjectPositionProviderFactory::CreateObjectPositionProviderForSceneObject(
    engine::SceneObject& object) {
    // The first match wins, so the order is a ranking. The dig's grid and maskable objects may
    // have a rectangle or a sprite too, and must be tested before those, or their cells and
    // masking rectangles would be ignored. An object of no known kind gets the base class, which
    // reports its position as a point, so the result is never null. Parameters aren't read here;
    // until ParseRequest is called, the provider keeps its defaults.
    if (object.Find<events::MinigameDigCoversGrid>()) return std::make_unique<MinigameDigEventGridObjectPositionProvider>(object);
    if (object.Find<MaskableObject>()) return std::make_unique<MaskableObjectPositionProvider>(object);
    if (object.HasRect()) return std::make_unique<UIObjectPositionProvider>(object);
    if (object.Find<engine::SpriteRenderer>()) return std::make_unique<SpriteObjectPositionProvider>(object);
    if (object.Find<match_scene::GridViewMono>()) return std::make_unique<TilvexGridObjectPositionProvider>(object);
    return std::make_unique<ObjectPositionProvider>(object);
}

}  // namespace tutorial
