#include "engine/ui/layout.h"

#include "engine/draw/graphic.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// The value that the object wishes, taken from the component with the highest priority among those that wish one.
struct Decision {
    float value = 0;
    int priority = -1'000'000;

    void Hear(float wished, int from) {
        if (wished < 0 || from < priority) return;
        value = from > priority ? wished : std::max(value, wished);
        priority = from;
    }
};

LayoutWish WishOf(const Graphic& graphic, Axis axis) {
    if (axis == Axis::Horizontal) return {0, graphic.PreferredSize().x, -1};
    return {0, graphic.PreferredSize(graphic.Object().LocalRect().Size().x).y, -1};
}

void ArrangeTree(SceneObject& object, Axis axis) {
    const List<ILayoutController*> controllers = object.FindAll<ILayoutController>();
    for (const bool isOwnTurn : {true, false}) {
        for (ILayoutController* controller : controllers) {
            if (controller->ArrangesItself() != isOwnTurn || !dynamic_cast<Component&>(*controller).IsEnabled()) continue;
            Guarded(object.Name(), [&] { controller->Arrange(axis); });
        }
    }
    for (SceneObject* child : object.Children()) {
        if (child->IsActive() && child->HasRect()) ArrangeTree(*child, axis);
    }
}

}  // namespace

float AlignmentShare(Alignment alignment, Axis axis) {
    const int place = static_cast<int>(alignment);
    return static_cast<float>(axis == Axis::Horizontal ? place % 3 : place / 3) * 0.5f;
}

LayoutWish WishOf(const SceneObject& object, Axis axis) {
    Decision min, preferred, flexible;
    const auto hear = [&](const LayoutWish& wish, int priority) {
        min.Hear(wish.min, priority);
        preferred.Hear(wish.preferred, priority);
        flexible.Hear(wish.flexible, priority);
    };
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (const auto* element = dynamic_cast<const ILayoutElement*>(component.get())) {
            hear(element->Wish(axis), element->LayoutPriority());
        } else if (const auto* graphic = dynamic_cast<const Graphic*>(component.get())) {
            hear(WishOf(*graphic, axis), 0);
        }
    }
    return {min.value, std::max(min.value, preferred.value), flexible.value};
}

void RebuildLayout(SceneObject& object) {
    ArrangeTree(object, Axis::Horizontal);
    ArrangeTree(object, Axis::Vertical);
}

SceneObject& LayoutRootOf(SceneObject& object) {
    SceneObject* root = &object;
    for (SceneObject* parent = object.Parent().Get(); parent; parent = parent->Parent().Get()) {
        const auto controllers = parent->FindAll<ILayoutController>();
        const bool isArranged = std::any_of(controllers.begin(), controllers.end(), [](ILayoutController* controller) {
            return dynamic_cast<Component&>(*controller).IsEnabled();
        });
        if (!isArranged) break;
        root = parent;
    }
    return *root;
}

void PlaceChild(SceneObject& child, Axis axis, float position, float size) {
    const int i = Index(axis);
    RectPlacement placement = child.Placement();
    placement.anchorMin[i] = placement.anchorMax[i] = axis == Axis::Horizontal ? 0.f : 1.f;
    placement.sizeDelta[i] = size;
    placement.anchoredPosition[i] =
        axis == Axis::Horizontal ? position + size * placement.pivot.x : -position - size * (1 - placement.pivot.y);
    if (placement != child.Placement()) child.SetPlacement(placement);
}

float SizeOf(const SceneObject& widget, Axis axis) { return widget.LocalRect().Size()[Index(axis)]; }

}  // namespace engine
