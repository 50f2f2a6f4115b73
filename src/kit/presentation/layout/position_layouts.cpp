/*
 * Computes places along one axis from the widget's current size and writes them into the
 * children's anchored positions, leaving the other coordinate alone. FirstPlace gives the starting
 * point and a step proportional to the size divided by the number of children leads to the next.
 * The row can also glide to its places over several frames, ending with a plain update.
 */
#include "kit/presentation/layout/position_layouts.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/scene/transform_utils.h"

namespace presentation {

using foundation::TransformUtils;

namespace {

const engine::Registered<HorizontalPositionLayoutMono> s_horizontalPositionLayout;
const engine::Registered<VerticalPositionLayoutMono> s_verticalPositionLayout;

// Where the first of `count` children lies, on a length whose middle is 0: at the end that the alignment names, or so that all
// children lie round the middle.
float FirstPlace(float alignmentShare, float length, float stepMultiplier, int count) {
    // A length of 300 with share 0 starts at -150.
    if (alignmentShare != 0.5f) return length * (alignmentShare - 0.5f);
    // Half the span from the first to the last child: three children on 300 with multiplier 1
    // start at -100 and, with steps of 100, end at 100.
    return -length * stepMultiplier / 2 * (1 - 1 / static_cast<float>(count));
}

}  // namespace

void HorizontalPositionLayoutMono::Describe(engine::Fields& f) {
    f("Mirror", m_mirror)("IncludeInactive", m_includeInactive)("StepMultiplier", m_stepMultiplier)("Alignment", m_alignment);
}

engine::List<engine::SceneObject*> HorizontalPositionLayoutMono::PlacedChildren() const {
    if (!m_includeInactive) return ActiveChildren();
    engine::List<engine::SceneObject*> children;
    for (engine::SceneObject* child : Object().Children()) {
        // Asks for the child's own switch, so a hidden parent does not empty the list.
        if (child->IsActive()) children.Add(child);
    }
    return children;
}

float HorizontalPositionLayoutMono::PlaceOf(int index, int count) const {
    const float width = Object().LocalRect().Size().x;
    const float step = m_stepMultiplier * width / static_cast<float>(count);
    // Mirrored, index 0 of 3 children takes place 2.
    const int place = m_mirror ? count - 1 - index : index;
    return FirstPlace(engine::AlignmentShare(m_alignment, engine::Axis::Horizontal), width, m_stepMultiplier, count) +
           step * static_cast<float>(place);
}

void HorizontalPositionLayoutMono::ForceUpdate() {
    const auto children = PlacedChildren();
    int index = 0;
    for (engine::SceneObject* child : children) {
        TransformUtils::SetAnchoredPosition(*child, {PlaceOf(index++, children.Count()), child->Placement().anchoredPosition.y});
    }
}

engine::Routine HorizontalPositionLayoutMono::Tick(float duration) {
    // The starting points are kept for the whole move, because the positions themselves are
    // overwritten in each frame. The references let the loop notice a child that has gone.
    engine::List<std::pair<engine::Ref<engine::SceneObject>, glm::vec2>> starts;
    for (engine::SceneObject* child : PlacedChildren()) starts.emplace_back(child, child->Placement().anchoredPosition);
    for (float time = 0; time < duration; time += GetEngine().Time().Delta()) {
        int index = 0;
        for (const auto& [child, start] : starts) {
            // The index advances even for a missing child, so the others keep heading for the same
            // places until the move ends. The width is read anew each time, so a resized widget
            // moves the targets.
            const float place = PlaceOf(index++, starts.Count());
            if (child)
                TransformUtils::SetAnchoredPosition(*child,
                                                    {glm::mix(start.x, place, time / duration), child->Placement().anchoredPosition.y});
        }
        co_yield engine::k_nextFrame;
    }
    // The loop stops before the time reaches the duration, so this sets the exact places, for the
    // children present now. With a duration of zero it is the only step.
    ForceUpdate();
}

void VerticalPositionLayoutMono::Describe(engine::Fields& f) { f("StepMultiplier", m_stepMultiplier)("Alignment", m_alignment); }

float VerticalPositionLayoutMono::GetStep(float height, int childCount) const {
    // A share of 0 is the top, while y grows upwards, hence the negative step.
    const bool isDownwards = engine::AlignmentShare(m_alignment, engine::Axis::Vertical) == 0;
    return height / static_cast<float>(childCount) * (isDownwards ? -m_stepMultiplier : m_stepMultiplier);
}

void VerticalPositionLayoutMono::ForceUpdate() {
    const float height = Object().LocalRect().Size().y;
    const int count = TransformUtils::ChildCountActiveSelves(Object());
    const float share = 1 - engine::AlignmentShare(m_alignment, engine::Axis::Vertical);  // 0 at the bottom
    // On a height of 200 with four children and multiplier 1, an upper alignment gives 100, 50, 0,
    // -50, and a middle one -75, -25, 25, 75.
    float place = FirstPlace(share, height, m_stepMultiplier, count);
    for (engine::SceneObject* child : ActiveChildren()) {
        TransformUtils::SetAnchoredPosition(*child, {child->Placement().anchoredPosition.x, place});
        place += GetStep(height, count);
    }
}

}  // namespace presentation
