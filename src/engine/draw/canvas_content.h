#pragma once

#include <array>
#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

#include "engine/base/ref.h"

namespace engine {

class Camera;
class Canvas;
class CanvasGroup;
class DrawList;
class Graphic;
class Mask;
class SceneObject;
struct DrawState;

// The widgets of one canvas in the order in which they are drawn, with the groups and masks round each. Made anew only
// when the tree has changed, or a canvas inside this one gets or loses an order of its own.
class CanvasContent {
public:
    explicit CanvasContent(Canvas& canvas) : m_canvas(canvas) {}

    void Update();

    void Draw(DrawList& list, const DrawState& state, Maybe<Camera> camera);
    // The widgets at that point that take touches, the topmost first.
    std::vector<Graphic*> At(glm::vec2 screenPoint);

private:
    struct Group {
        CanvasGroup* group;
        int parent;
        float alpha = 1;
        bool blocks = true;
    };
    struct Cut {
        Mask* mask;
        Graphic* shape;  // the graphic whose shape cuts; none where the mask's rectangle does
        int parent;
        int depth;                     // how many masks with a shape cut here, this one included
        std::array<int, 4> scissor{};  // lower left and upper right corner in pixels
    };
    struct Inner {
        Canvas* canvas;
        bool isDrawnAlone;  // whether the canvas has its own turn in drawing; its widgets aren't among the items here then
    };
    enum class Step { Draw, BeginMask, EndMask };
    struct Item {
        Step step;
        Graphic* graphic;
        int group;
        int mask;
        Mask* own = nullptr;  // the mask that takes its shape from the widget
    };

    bool IsUpToDate() const;
    void AddSurroundings();
    void Add(SceneObject& object, int group, int mask);
    void ReadGroups();
    void ReadMasks();
    DrawState StateOf(const Item& item, const DrawState& state) const;
    bool IsOutside(const Item& item, const DrawState& state) const;

    Canvas& m_canvas;
    std::uint32_t m_treeVersion = 0;
    std::vector<Group> m_groups;
    std::vector<Cut> m_masks;
    std::vector<Item> m_items;
    std::vector<Inner> m_innerCanvases;
};

}  // namespace engine
