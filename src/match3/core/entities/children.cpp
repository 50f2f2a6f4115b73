/*
 * Ties child entities to a parent and shows on both when children go. Adding fills a map for
 * lookup and a list for order, and both must hold the same entities. The removal type picks the
 * trigger: a child's detaching from the grid, or a health of the parent's at zero. Detaching
 * starts animations and schedules an update, and Update then asks for another frame only while one
 * of them still runs.
 */
#include "match3/core/entities/children.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/dynamics/damage/health.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// Plays the animation one frame further; false when there is none or it has ended.
bool Advance(const Maybe<EVDAnimation>& driver, Number dt) {
    if (!driver || !driver->Active()) return false;
    // Completion is tested before the step, so the final pose stays active until the next call.
    if (driver->Value()->Complete()) {
        driver->SetActive(false);
        return false;
    }
    driver->Value()->Update(dt);
    return true;
}

}  // namespace

IChildrenModule::IChildrenModule(IEntity& parent, const EntityChildrenSpecification& specification)
    : EntityUpdatingModuleBase(parent), m_specification(specification) {
    // The health is looked up only once the parent is attached, in OnParentAttached.
    parent.OnEntityAttachedEvent.Add(this, &IChildrenModule::OnParentAttached);
}

void IChildrenModule::Add(IEntity& child, NumberVector2 positionOffset, int additionalOrderOffset) {
    if (!m_children.TryAdd(&child, {positionOffset, additionalOrderOffset})) throw engine::Error("An entity can be a child only once");
    // With any other removal type a child's detaching goes unheard, so none of the removal events
    // or animations below follow from it.
    if (m_specification.removalType == ChildRemovalType::DetachedFromGrid) {
        child.OnEntityDetachedEvent.Add(this, &IChildrenModule::OnChildDetached);
    }
    m_childEntities.push_back(&child);
    const EVDAnimationSpecification& base = m_specification.childrenBaseAnimationSpecification;
    AddAnimationDriver(child, base.animationName, base, true);
}

// Unlike Add, this sets the child's parent, but gives it no offsets, no base animation and no
// listener for its detaching. The child still counts when the module checks whether any are left.
void IChildrenModule::Adopt(IEntity& child) {
    if (!m_children.TryAdd(&child, {})) throw engine::Error("An entity can be a child only once");
    m_childEntities.push_back(&child);
    child.SetParent(Entity());
}

bool IChildrenModule::HasChild(const IEntity& entity) const { return m_children.Contains(&entity); }

bool IChildrenModule::HasAnyValidChildren() const {
    return std::any_of(m_childEntities.begin(), m_childEntities.end(), [](const IEntity* child) { return child->Valid(); });
}

NumberVector2 IChildrenModule::GetChildPositionOffset(const IEntity& child) const {
    const Child* found = m_children.Find(&child);
    return found ? found->positionOffset : NumberVector2{};
}

int IChildrenModule::GetChildAdditionalOrderOffset(const IEntity& child) const {
    const Child* found = m_children.Find(&child);
    return found ? found->additionalOrderOffset : 0;
}

bool IChildrenModule::AreChildrenAttachedToParentEntityViewNodes() const { return m_specification.attachChildrenToParentEntityViewNodes; }

void IChildrenModule::Initialise() {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!AreChildrenAttachedToParentEntityViewNodes() || !view) return;
    const std::vector<std::string> keys = view->GetNodeKeys();
    if (keys.size() != m_childEntities.size()) {
        foundation::LogUtils::ErrorLog(
            "Cannot attach child entities to parent entity view nodes - number of node keys does not match number of child entities.");
    }
    for (std::size_t i = 0; i < keys.size(); ++i) {
        // Nodes and children pair up by index, so the order of adding decides which node a child
        // hangs from.
        const Maybe<IEntityViewParentNode> node = view->TryGetNode(keys[i]);
        const Maybe<IEntityView> childView = TryGetMainView(*m_childEntities[i]);
        if (node && childView) childView->TrySetParent(node);
    }
}

void IChildrenModule::OnParentAttached(IEntity& parent) {
    // Listens for one attachment only; a second one would otherwise subscribe to the health again.
    parent.OnEntityAttachedEvent.Remove(this, &IChildrenModule::OnParentAttached);
    if (m_specification.removalType != ChildRemovalType::ParentHealthDepleted || !parent.Health()) return;
    parent.Health()->OnHealthModifiedEvent.Add(this, &IChildrenModule::OnHealthModified);
}

void IChildrenModule::OnHealthModified(const std::vector<IEntityHealth*>& healths) {
    // One health at zero is enough, even when others of the parent's have some left.
    if (std::none_of(healths.begin(), healths.end(), [](const IEntityHealth* health) { return health->Remaining() == 0; })) return;
    const EVDAnimationSpecification& removed = m_specification.childrenAllChildrenRemovedAnimationSpecification;
    for (IEntity* child : m_childEntities) AddAnimationDriver(*child, removed.animationName, removed, true);
}

void IChildrenModule::OnChildDetached(IEntity& child) {
    OnChildEntityRemovedEvent.Raise(child);
    ShowChildRemovedOnParent();
    ShowChildRemovedOnChildren();
    // Update stops rescheduling itself once nothing plays, so new animations need this to get
    // going. The one for the last child, started further down, is picked up by the same update.
    ScheduleUpdateNextFrame();
    const bool isLast = std::all_of(m_childEntities.begin(), m_childEntities.end(), [&child](const IEntity* other) {
        // The leaving child is left out whatever it reports about itself. With A gone, B leaving
        // and C still on the grid, C makes this false; when C leaves in turn, it is the last.
        return other == &child || !other->Valid() || !other->AttachedToGrid();
    });
    if (!isLast) return;
    ShowAllChildrenRemoved();
    OnAllChildrenRemoved.Raise();
}

void IChildrenModule::ShowChildRemovedOnParent() {
    const EVDAnimationSpecification& settings = m_specification.anyChildrenRemovedAnimationSpecification;
    const std::vector animations{
        ViewSpecificationUtils::CreateEntityViewAnimation(settings),
        ViewSpecificationUtils::CreateEntityViewAnimation(m_specification.postAnyChildrenRemovedAnimationSpecification)};
    Maybe<EVDAnimation>& shown = m_anyChildrenRemovedAnimationViewDriver;
    // When a second child goes while the first removal is still showing, the old driver makes way
    // so that the two do not play on top of each other.
    if (shown && shown->Mixer()) shown->Mixer()->RemoveDriver(*shown);
    auto& sequence = Entity().Match().New<EntityViewAnimationSequenceInstance>(animations);
    sequence.SetAutoplay(true);
    sequence.SetTimeRate(1);
    shown = AddAnimationDriver(Entity(), "AnyChildrenRemoved", settings, sequence);
}

void IChildrenModule::ShowChildRemovedOnChildren() {
    const EVDAnimationSpecification& settings = m_specification.remainingChildrenUponRemovalAnimationSpecification;
    for (IEntity* entity : m_childEntities) {
        // At relies on Add and Adopt having put every listed child into the map as well.
        Child& child = m_children.At(entity);
        child.transitionProgress = 0;
        if (!child.transition) {
            child.transition = AddAnimationDriver(*entity, "Transition", settings, false);
            continue;
        }
        // A driver from an earlier removal is used again and rewound, so each child has at most
        // one transition.
        child.transition->SetActive(settings.active);
        child.transition->Value()->SetNormalisedProgress(0);
    }
}

void IChildrenModule::ShowAllChildrenRemoved() {
    m_allChildrenRemovedAnimationViewDriver =
        AddAnimationDriver(Entity(), "AllChildrenRemoved", m_specification.removalAnimationSpecification, true);
}

void IChildrenModule::Update() {
    bool hasWork = Advance(m_anyChildrenRemovedAnimationViewDriver, Delta());
    // The |= evaluates its right side even when hasWork is already true. A short-circuiting ||
    // would hold these animations still while the first one plays.
    hasWork |= AdvanceTransitions();
    hasWork |= Advance(m_allChildrenRemovedAnimationViewDriver, Delta());
    if (hasWork) ScheduleUpdateNextFrame();
}

// Plays the animations of the remaining children one frame further. They all end together, when the last one is through.
bool IChildrenModule::AdvanceTransitions() {
    const Number duration = m_specification.remainingChildrenUponRemovalAnimationSpecification.animationDuration;
    bool hasAdvanced = false;
    for (auto& [entity, child] : m_children) {
        if (!child.transition || child.transitionProgress >= duration) continue;
        // Capping lets the test above recognise the end. With a duration of 0.5, progress 0.48 and
        // a step of 0.04 give 0.5, and the next frame skips this child.
        child.transitionProgress = Min(child.transitionProgress + Delta(), duration);
        child.transition->Value()->SetProgressInSeconds(child.transitionProgress);
        hasAdvanced = true;
    }
    // The frame that reaches the duration still counts as progress, so the drivers are switched
    // off one frame later. With a duration of zero nothing advances and they go off at once.
    if (hasAdvanced) return true;
    for (auto& [entity, child] : m_children) {
        if (child.transition) child.transition->SetActive(false);
    }
    return false;
}

}  // namespace match3
