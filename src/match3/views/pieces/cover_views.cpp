/*
 * Builds covers of any width and height from a few templates, one scene unit to a cell, and plays
 * their animations and effects. The body comes first, as a grid of segments from the bottom row
 * up. A cover that goes as a whole then gets ropes, tassles, a top row and a chain for its
 * objective, while a shortening cover takes the body's segments and adds a roll along one edge.
 * Sizes and segments are kept from the create calls, and the later calls for chains, taps and
 * removal work on them.
 */
#include "match3/views/pieces/cover_views.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/views/bridge/entity_view_mono.h"
#include "match3/views/bridge/scene_effects.h"

namespace match3 {

using engine::SceneObject;
using presentation::AnimationFSMMono;

static const engine::Registered<ResizableExtraProxySO> s_resizableExtra;
static const engine::Registered<ResizableViewMono> s_resizableView;
static const engine::Registered<ResizableCoverViewMono> s_resizableCover;
static const engine::Registered<ShorteningCoverViewMono> s_shorteningCover;
static const engine::Registered<ShorteningCoverOverlayViewMono> s_overlay;

namespace {

// The new object goes to the stage of its parent. The template must be set, since it is
// dereferenced here.
SceneObject& Create(const ViewTemplate& original, SceneObject& parent) { return parent.GetStage().Create(*original, &parent); }

// Null if the object has no entity view among its parents or that view has no scene effects.
// Callers then go on without particles.
Maybe<PFXManager> EffectsOf(const SceneObject& object) {
    const auto view = object.FindInParents<EntityViewMono>();
    return view && view->SceneEffects() ? &view->SceneEffects()->PfxManager() : nullptr;
}

// The part for that index: the first, the last, or the middle one for all between them.
template <class T>
const T& Choose(int index, int count, const T& first, const T& middle, const T& last) {
    // With a count of 4, index 0 gives the first, 1 and 2 the middle and 3 the last. With a count
    // of 1 the first wins. The result refers to one of the arguments, so pass named values such as
    // noOffset: a temporary would be gone when the result is used.
    return index == 0 ? first : index == count - 1 ? last : middle;
}

// The parent of a cover's row. Rows beyond the template's last parent share that one.
SceneObject& ParentOfRow(const std::vector<engine::Ref<SceneObject>>& parents, int row) {
    // With three parents, rows 0 to 2 have their own and row 5 gets the third. At least one parent
    // is needed: for an empty list size() - 1 wraps round to the largest value, and at() throws.
    return *parents.at(std::min(static_cast<std::size_t>(row), parents.size() - 1));
}

void SendTo(const std::vector<engine::Ref<AnimationFSMMono>>& animations, const std::string& state) {
    for (const auto& animation : animations) {
        if (animation) animation->GoToState(state);
    }
}

}  // namespace

void ResizableExtraProxySO::Describe(engine::Fields& f) {
    f("TopRowSegmentLeftCorner", topRowSegmentLeftCorner)("TopRowSegmentMiddle", topRowSegmentMiddle);
    f("TopRowSegmentRightCorner", topRowSegmentRightCorner)("LeftEdgeSegment", leftEdgeSegment)("CentreSegment", centreSegment);
    f("RightEdgeSegment", rightEdgeSegment)("BottomRowSegmentLeftCorner", bottomRowSegmentLeftCorner);
    f("BottomRowSegmentMiddle", bottomRowSegmentMiddle)("BottomRowSegmentRightCorner", bottomRowSegmentRightCorner);
}

void ResizableViewMono::Describe(engine::Fields& f) {
    f("RowParents", m_rowParents)("BottomRowSegmentOffset", m_bottomRowSegmentOffset)("MiddleRowSegmentOffset", m_middleRowSegmentOffset);
    f("TopRowSegmentOffset", m_topRowSegmentOffset)("LeftColumnSegmentOffset", m_leftColumnSegmentOffset);
    f("RightColumnSegmentOffset", m_rightColumnSegmentOffset);
}

void ResizableViewMono::CreateResizableView(const ResizableExtraProxySO& settings, int width, int height) {
    // The first index is the row from the bottom and the second the column from the left, which is
    // the order in which Choose picks them below.
    const ViewTemplate* const templates[3][3] = {
        {&settings.bottomRowSegmentLeftCorner, &settings.bottomRowSegmentMiddle, &settings.bottomRowSegmentRightCorner},
        {&settings.leftEdgeSegment, &settings.centreSegment, &settings.rightEdgeSegment},
        {&settings.topRowSegmentLeftCorner, &settings.topRowSegmentMiddle, &settings.topRowSegmentRightCorner}};
    const glm::vec3 noOffset{0};

    m_resizableViewSegments.assign(static_cast<std::size_t>(height), {});
    for (int row = 0; row < height; ++row) {
        const auto& rowTemplates = Choose(row, height, templates[0], templates[1], templates[2]);
        const glm::vec3& rowOffset = Choose(row, height, m_bottomRowSegmentOffset, m_middleRowSegmentOffset, m_topRowSegmentOffset);
        // For a height of 4 the rows get 0, 0.25, 0.5 and 0.75. The value stays below 1, so a body
        // of any height takes less than one unit of depth, apart from the offsets.
        const float depth = static_cast<float>(row) / static_cast<float>(height);  // upper rows cover lower ones
        for (int column = 0; column < width; ++column) {
            const ViewTemplate& original = *Choose(column, width, rowTemplates[0], rowTemplates[1], rowTemplates[2]);
            SceneObject& segment = Create(original, ParentOfRow(m_rowParents, row));
            const glm::vec3& columnOffset = Choose(column, width, m_leftColumnSegmentOffset, noOffset, m_rightColumnSegmentOffset);
            // The place is reckoned in this object's space and set in world space, so the position
            // of the row's parent does not shift the segment.
            segment.SetPosition(Object().ToWorld(rowOffset + columnOffset + glm::vec3(column, row, -depth)));
            m_resizableViewSegments[static_cast<std::size_t>(row)].push_back(&segment);
        }
    }
}

void ResizableCoverParts::Describe(engine::Fields& f) {
    f("TopOverlaySegmentLeft", topOverlaySegmentLeft)("TopOverlaySegmentMiddle", topOverlaySegmentMiddle);
    f("TopOverlaySegmentRight", topOverlaySegmentRight)("LeftTassle", leftTassle)("RightTassle", rightTassle);
    f("LeftRopeSegment", leftRopeSegment)("RightRopeSegment", rightRopeSegment)("ObjectiveChain", objectiveChain);
    f("ObjectiveCordSegment", objectiveCordSegment)("ObjectivePrefabs", objectivePrefabs);
}

void ResizableCoverViewMono::Describe(engine::Fields& f) {
    f("SideRopeParents", m_sideRopeParents)("TopRowParent", m_topRowParent)("TasslesParent", m_tasslesParent);
    f("RemovalVFX", m_removalVFX)("TassleVFX", m_tassleVFX)("Count", m_count);
}

void ResizableCoverViewMono::CreateResizableCover(const ResizableCoverParts& parts, int width, int height) {
    m_width = width;
    m_height = height;
    // The templates of the right side are placed as if the cover had no width. This moves them
    // across.
    const glm::vec3 toRightSide{width, 0, 0};
    for (int row = 0; row < height; ++row) {
        SceneObject& parent = ParentOfRow(m_sideRopeParents, row);
        for (const bool isRight : {false, true}) {
            SceneObject& rope = Create(isRight ? parts.rightRopeSegment : parts.leftRopeSegment, parent);
            const glm::vec3 place = rope.LocalPosition();
            // Rows with a parent of their own get their height from it. Rows that share the last
            // parent must be raised above it: with three parents, rows 0 to 2 get 0, row 3 gets 1
            // and row 4 gets 2. The result replaces the y of the template, while its x and z are
            // kept.
            const int rowsAbove = std::max(row + 1 - static_cast<int>(m_sideRopeParents.size()), 0);
            rope.SetLocalPosition({place.x + (isRight ? toRightSide.x : 0), rowsAbove, place.z});
        }
    }
    SceneObject& leftTassle = Create(parts.leftTassle, *m_tasslesParent);
    SceneObject& rightTassle = Create(parts.rightTassle, *m_tasslesParent);
    rightTassle.SetLocalPosition(rightTassle.LocalPosition() + toRightSide);
    m_tassles = {leftTassle, rightTassle};

    m_topRowSegments.clear();
    for (int column = 0; column < width; ++column) {
        SceneObject& segment =
            Create(Choose(column, width, parts.topOverlaySegmentLeft, parts.topOverlaySegmentMiddle, parts.topOverlaySegmentRight),
                   *m_topRowParent);
        // The template's own place is kept as an offset. For a height of 3 the segments go up by
        // 2, to the top row, since rows count from 0.
        segment.SetLocalPosition(segment.LocalPosition() + glm::vec3(column, height - 1, 0));
        m_topRowSegments.emplace_back(segment);
    }
}

// CreateResizableCover must have run before, because the chain's place and length come from the
// size it stored. The returned rope is a component inside the new chain, so the reference is good
// only as long as that object exists.
IVerletRope& ResizableCoverViewMono::CreateObjectiveChain(const ResizableCoverParts& parts, const std::string& objectiveContext) {
    SceneObject& chain = Create(parts.objectiveChain, *m_topRowParent);
    const float nearer = m_topRowParent->LocalPosition().z - 1;
    // The cover's origin is the middle of its first cell.
    chain.SetPosition(Object().ToWorld({static_cast<float>(m_width - 1) * 0.5f, static_cast<float>(m_height) - 0.5f, nearer}));
    IVerletRope& rope = *chain.FindInChildren<IVerletRope>();
    rope.Setup(chain, parts, objectiveContext, m_height);
    if (m_count) {
        constexpr float k_belowPendant = 0.55f;
        // Half of the last row's index is the middle of the cover: for a height of 3 that is 1,
        // and the count stands at 0.45.
        const float middle = static_cast<float>(m_height - 1) * 0.5f;
        m_count->SetLocalPosition({static_cast<float>(m_width - 1) * 0.5f, middle - k_belowPendant, nearer});
    }
    return rope;
}

void ResizableCoverViewMono::FinishRemovalAnimation() {
    const Maybe<PFXManager> effects = EffectsOf(Object());
    for (const auto& segment : m_topRowSegments) {
        // An empty reference is passed over. Without effects the segments are still hidden, only
        // no particles appear.
        if (!segment) continue;
        const glm::vec3 place = segment->Position();
        // Depth is set to 0 here, while the tassles' effects below keep the depth of the tassle.
        if (effects) effects->CreateParticleFX(m_removalVFX, {place.x, place.y, 0});
        segment->SetActive(false);
    }
    for (const auto& tassle : m_tassles) {
        if (tassle && effects) effects->CreateParticleFX(m_tassleVFX, tassle->Position());
    }
    // The tassles are hidden together through their parent, after their positions have been read
    // for the effects.
    m_tasslesParent->SetActive(false);
}

void ShorteningCoverParts::Describe(engine::Fields& f) {
    f("TopOverlayLeftSegment", topOverlayLeftSegment)("TopOverlayMiddleSegment", topOverlayMiddleSegment);
    f("TopOverlayRightSegment", topOverlayRightSegment);
}

void ShorteningCoverViewMono::Describe(engine::Fields& f) {
    f("OverlayParent", m_overlayParent)("EntityViewMono", m_entityViewMono);
    f("TopRemovePositionOffset", m_topRemovePositionOffset)("BottomRemovePositionOffset", m_bottomRemovePositionOffset);
    f("LeftRemovePositionOffset", m_leftRemovePositionOffset)("RightRemovePositionOffset", m_rightRemovePositionOffset);
    f("LeftOverlaySegmentOffset", m_leftOverlaySegmentOffset)("RightOverlaySegmentOffset", m_rightOverlaySegmentOffset);
    f("VerticalRugRotation", m_verticalRugRotation)("RollingAnimationState", m_rollingAnimationState);
    f("RemoveUpAnimationState", m_removeUpAnimationState)("RemoveDownAnimationState", m_removeDownAnimationState);
    f("IdleVerticalAnimationState", m_idleVerticalAnimationState)("IdleHorizontalAnimationState", m_idleHorizontalAnimationState);
    f("DefaultViewAnimationState", m_defaultViewAnimationState)("AlternateViewAnimationState", m_alternateViewAnimationState);
    f("InvalidTapHorizontalAnimationState", m_invalidTapHorizontalAnimationState);
    f("InvalidTapVerticalAnimationState", m_invalidTapVerticalAnimationState);
}

// The body must have been built before, as its segments are passed in. The size and direction are
// stored first, because CreateOverlay and the idle state depend on them.
void ShorteningCoverViewMono::CreateShorteningCover(const ShorteningCoverParts& parts, int width, int height, Direction direction,
                                                    const IResizable::Rows& resizableSegments) {
    m_width = width;
    m_height = height;
    m_direction = direction;
    m_bodyAnimations.clear();
    for (std::size_t row = 0; row < resizableSegments.size(); ++row) {
        for (std::size_t column = 0; column < resizableSegments[row].size(); ++column) {
            const auto animation = resizableSegments[row][column]->Find<AnimationFSMMono>();
            if (!animation) continue;
            // Makes a chequered pattern: row 0 column 0 is alternate, its neighbours to the right
            // and above are default, and row 1 column 1 is alternate again. Segments without an
            // animation are left out of the list but still count in the pattern.
            animation->GoToState((row + column) % 2 == 0 ? m_alternateViewAnimationState : m_defaultViewAnimationState);
            m_bodyAnimations.emplace_back(animation.Get());
        }
    }
    CreateOverlay(parts);
    // The new roll starts in its idle state. This has to follow CreateOverlay, which fills the
    // list of animations.
    OnStopShorteningCover();
}

void ShorteningCoverViewMono::CreateOverlay(const ShorteningCoverParts& parts) {
    m_overlayAnimations.clear();
    // A cover that shortens sideways has its roll along the height, any other along the width.
    const int length = IsSideways() ? m_height : m_width;
    // For a width of 4 half is 2 and the segments stand at -2, -1, 0 and 1 in the parent. For a
    // sideways height of 4 half is 1 and they stand at -1, 0, 1 and 2. Moving the parent by half
    // further down makes up for this shift.
    const float half = static_cast<float>(length) * 0.5f - (IsSideways() ? 1 : 0);
    const glm::vec3 noOffset{0};
    for (int i = 0; i < length; ++i) {
        // The roll is seen from its other side, so its left and right ends are exchanged.
        const ViewTemplate& original =
            Choose(i, length, parts.topOverlayRightSegment, parts.topOverlayMiddleSegment, parts.topOverlayLeftSegment);
        SceneObject& segment = Create(original, *m_overlayParent);
        // Offsets go by position, not by template: at index 0 the left offset is used with the
        // right segment.
        const glm::vec3& offset = Choose(i, length, m_leftOverlaySegmentOffset, noOffset, m_rightOverlaySegmentOffset);
        segment.SetLocalPosition(offset + glm::vec3(static_cast<float>(i) - half, 0, 0));
        if (const auto animation = segment.Find<AnimationFSMMono>()) m_overlayAnimations.emplace_back(animation.Get());
        // Without this the segment has no particle manager, and the effects that its clips ask for
        // do not appear.
        if (const auto overlay = segment.Find<ShorteningCoverOverlayViewMono>()) overlay->Setup(m_entityViewMono.Get());
    }
    const glm::vec3 place = m_overlayParent->LocalPosition();
    // The move is added to the parent's present place, so the overlay is to be built once for a
    // parent. The segments are laid out along the parent's x axis, and the rotation below turns
    // the whole roll for sideways covers.
    m_overlayParent->SetLocalPosition(place + (IsSideways() ? glm::vec3(0, half, 0) : glm::vec3(half, 0, 0)));
    if (IsSideways()) m_overlayParent->SetLocalEuler(m_verticalRugRotation);
}

void ShorteningCoverViewMono::SendOverlayTo(const std::string& state) { SendTo(m_overlayAnimations, state); }

void ShorteningCoverViewMono::OnStopShorteningCover() {
    SendOverlayTo(IsSideways() ? m_idleVerticalAnimationState : m_idleHorizontalAnimationState);
}

void ShorteningCoverViewMono::OnInvalidTapTriggered() {
    SendOverlayTo(IsSideways() ? m_invalidTapVerticalAnimationState : m_invalidTapHorizontalAnimationState);
    SendTo(m_bodyAnimations, m_invalidTapHorizontalAnimationState);
}

// Up and Right set the overlay's place anew from the size given at creation, with depth 0. Down
// and Left shift it from where it stands and keep its depth.
void ShorteningCoverViewMono::PlayRemovalAnimation() {
    const glm::vec3 place = m_overlayParent->LocalPosition();
    const auto width = static_cast<float>(m_width);
    const auto height = static_cast<float>(m_height);
    switch (m_direction) {
        // For a cover 4 wide and 3 high and an offset of 0.5 the overlay goes to x 2 and y 2.5.
        case Direction::Up: m_overlayParent->SetLocalPosition({width * 0.5f, m_topRemovePositionOffset.y + height - 1, 0}); break;
        // The height is halved less 1, as for sideways covers in CreateOverlay, so both must
        // change together.
        case Direction::Right: m_overlayParent->SetLocalPosition({m_rightRemovePositionOffset.x + width - 1, height * 0.5f - 1, 0}); break;
        case Direction::Down: m_overlayParent->SetLocalPosition(place + glm::vec3(0, m_bottomRemovePositionOffset.y, 0)); break;
        case Direction::Left: m_overlayParent->SetLocalPosition(place + glm::vec3(m_leftRemovePositionOffset.x, 0, 0)); break;
        default: break;
    }
    // There are only two removal states, so Right shares the one for down, and Left the one for
    // up.
    const bool isDownwards = m_direction == Direction::Down || m_direction == Direction::Right;
    SendOverlayTo(isDownwards ? m_removeDownAnimationState : m_removeUpAnimationState);
}

// Removes the roll's parent only. The body segments are not touched here.
void ShorteningCoverViewMono::DestroyCover() {
    if (m_overlayParent) m_overlayParent->Destroy();
}

// The method is listed under a name like a field, so that data can call it. The string has to
// match the name used there.
void ShorteningCoverOverlayViewMono::Describe(engine::Fields& f) { f("InvokePFX", &ShorteningCoverOverlayViewMono::InvokePFX); }

// The manager is looked up once and kept without ownership. If the view or its effects are missing
// it becomes null, which turns InvokePFX into a call that does nothing.
void ShorteningCoverOverlayViewMono::Setup(Maybe<EntityViewMono> entityViewMono) {
    const Maybe<MatchGameSceneEffectsMono> effects = entityViewMono ? entityViewMono->SceneEffects() : nullptr;
    m_pfxManager = effects ? &effects->PfxManager() : nullptr;
}

void ShorteningCoverOverlayViewMono::InvokePFX(const engine::OperationCall& event) {
    // The event carries its effect as a general asset. If that is not a template, the cast gives
    // an empty pointer, which is passed on as it is.
    if (m_pfxManager) m_pfxManager->CreateParticleFX(std::dynamic_pointer_cast<engine::Template>(event.asset), Object().Position());
}

}  // namespace match3
