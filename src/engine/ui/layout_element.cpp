#include "engine/ui/layout_element.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<LayoutElement> s_element;
static const Registered<ContentSizeFitter> s_sizeFitter;
static const Registered<AspectRatioFitter> s_aspectFitter;

void LayoutElement::Describe(Fields& f) {
    f("MinWidth", m_width.min)("PreferredWidth", m_width.preferred)("FlexibleWidth", m_width.flexible);
    f("MinHeight", m_height.min)("PreferredHeight", m_height.preferred)("FlexibleHeight", m_height.flexible);
    f("IgnoresLayout", m_ignoresLayout);
}

void ContentSizeFitter::Describe(Fields& f) {
    f("Horizontal", m_horizontal, FieldStyle::ByName)("Vertical", m_vertical, FieldStyle::ByName);
}

void ContentSizeFitter::SetFit(FitMode horizontal, FitMode vertical) {
    m_horizontal = horizontal;
    m_vertical = vertical;
}

float ContentSizeFitter::FittingSize(Axis axis) const {
    const FitMode mode = axis == Axis::Horizontal ? m_horizontal : m_vertical;
    if (mode == FitMode::Unconstrained) return SizeOf(Object(), axis);
    const LayoutWish wish = WishOf(Object(), axis);
    return mode == FitMode::MinSize ? wish.min : wish.preferred;
}

void ContentSizeFitter::Arrange(Axis axis) {
    const int i = axis == Axis::Horizontal ? 0 : 1;
    const float more = FittingSize(axis) - SizeOf(Object(), axis);
    if (more == 0) return;
    RectPlacement placement = Object().Placement();
    placement.sizeDelta[i] += more;
    Object().SetPlacement(placement);
}

void ContentSizeFitter::OnLateUpdate() {
    constexpr float k_tolerance = 0.01f;
    const auto isOff = [this](Axis axis) { return std::abs(FittingSize(axis) - SizeOf(Object(), axis)) > k_tolerance; };
    if (isOff(Axis::Horizontal) || isOff(Axis::Vertical)) RebuildLayout(LayoutRootOf(Object()));
}

void AspectRatioFitter::Describe(Fields& f) { f("Mode", m_mode, FieldStyle::ByName)("Ratio", m_ratio); }

void AspectRatioFitter::Arrange(Axis axis) {
    if (m_ratio <= 0) return;
    const glm::vec2 size = Object().LocalRect().Size();
    RectPlacement placement = Object().Placement();
    const auto resize = [&](glm::vec2 wanted) { placement.sizeDelta += wanted - size; };
    const auto parent = Object().Parent();
    const glm::vec2 room = parent && parent->HasRect() ? parent->LocalRect().Size() : size;
    const bool isParentWider = room.x > room.y * m_ratio;
    switch (m_mode) {
        case AspectMode::None: return;
        case AspectMode::WidthControlsHeight:
            if (axis == Axis::Vertical) resize({size.x, size.x / m_ratio});
            break;
        case AspectMode::HeightControlsWidth:
            if (axis == Axis::Horizontal) resize({size.y * m_ratio, size.y});
            break;
        case AspectMode::FitInParent:
        case AspectMode::EnvelopeParent: {
            const bool usesHeight = isParentWider == (m_mode == AspectMode::FitInParent);
            resize(usesHeight ? glm::vec2(room.y * m_ratio, room.y) : glm::vec2(room.x, room.x / m_ratio));
            break;
        }
    }
    if (placement != Object().Placement()) Object().SetPlacement(placement);
}

void AspectRatioFitter::OnLateUpdate() {
    Arrange(Axis::Horizontal);
    Arrange(Axis::Vertical);
}

}  // namespace engine
