#pragma once

#include <glm/vec2.hpp>

#include "engine/base/list.h"

namespace engine {

class SceneObject;

enum class Axis { Horizontal, Vertical };
// The index of an axis among a vector's numbers.
constexpr int Index(Axis axis) { return axis == Axis::Horizontal ? 0 : 1; }

// The nine places of a smaller thing within a larger one.
enum class Alignment { UpperLeft, UpperCentre, UpperRight, MiddleLeft, MiddleCentre, MiddleRight, LowerLeft, LowerCentre, LowerRight };

// An alignment as a share of the room: 0 for left and top, 0.5 for the middle, 1 for right and bottom.
float AlignmentShare(Alignment alignment, Axis axis);

// What a widget wants along one axis. Flexible is its share of the space that is left over. A value below 0 is no wish.
struct LayoutWish {
    float min = -1;
    float preferred = -1;
    float flexible = -1;

    friend bool operator==(const LayoutWish&, const LayoutWish&) = default;
};

// Implemented by components that have a say in their object's size.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;
    // What the component wishes. Heights are asked for when the widths are settled.
    virtual LayoutWish Wish(Axis axis) const = 0;
    // How much the wish counts: the highest priority that has one decides, for each value by itself.
    virtual int LayoutPriority() const { return 0; }
    // Whether layout groups leave the object out of their arrangement.
    virtual bool IgnoresLayout() const { return false; }
};

// Implemented by components that set sizes and places: their own, as fitters do, or those of their children.
class ILayoutController {
public:
    virtual ~ILayoutController() = default;
    virtual void Arrange(Axis axis) = 0;
    // Whether the component sets the size of its own object. Such components are arranged before others.
    virtual bool ArrangesItself() const { return false; }
};

// What all enabled components of the object wish together; pictures and texts wish their preferred size. No value is
// below 0, and the preferred size is at least the minimum.
LayoutWish WishOf(const SceneObject& object, Axis axis);

// Lays out the object and everything below it at once: all widths, then all heights, parents before children.
void RebuildLayout(SceneObject& object);

// The topmost object whose layout this one's size may change: the object itself, or one above that arranges it.
SceneObject& LayoutRootOf(SceneObject& object);

// Places and sizes a child along one axis, measured from its parent's left or upper edge.
void PlaceChild(SceneObject& child, Axis axis, float position, float size);
float SizeOf(const SceneObject& widget, Axis axis);

}  // namespace engine
