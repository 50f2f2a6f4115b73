/*
 * Runs a cover that spans a rectangle of cells and holds them with placeholder entities until its
 * objective is met. Initialise measures the cover, builds its picture and chain and fills the
 * cells; the sub-objective's callbacks are connected once the grid is populated. Completion starts
 * the chain's removal at once and the cover's own animation after a delay. When that animation
 * ends the cells are freed, but the entity lives on until the chain reports that its segments have
 * gone. A cover without a picture has no chain to wait for and ends directly.
 */
#include "match3/blockers/resizable_cover.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/behaviours/sub_objective.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static const engine::Registered<ResizableCoverExtraProxySO> s_resizableCover;
static const engine::Registered<ResizableCoverBehaviourExtraProxySO> s_resizableCoverBehaviour;

namespace {

// Passes on priority and strength only. The callers build the animation instance themselves, so
// its name and duration do not belong to the driver's settings.
EntityViewDriverSpecification DriverSettings(const EVDAnimationSpecification& specification) {
    return {.priority = specification.priority, .strength = specification.strength};
}

}  // namespace

void ResizableCoverExtraProxySO::Describe(engine::Fields& f) {
    f("RestingAnimationViewDriver", restingAnimationViewDriver)("RemovalAnimationViewDriver", removalAnimationViewDriver);
    f("MaxCoverHeight", maxCoverHeight)("AnimationIntroDuration", animationIntroDuration)("AnimationStartDelay", animationStartDelay);
    // The parts write their fields straight into this object's set, not under a name of their own,
    // so their names must not clash with those above.
    parts.Describe(f);
}

void ResizableCoverBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("ResizableCoverExtra", resizableCoverExtra)("ResizableExtra", resizableExtra)("PlaceholderEntityType", placeholderEntityType);
}

ResizableCoverBehaviourModule::ResizableCoverBehaviourModule(IEntity& entity, const ResizableCoverBehaviourExtraProxySO& settings)
    : EntityBehaviourModule(entity), m_extraProxy(settings), m_behaviourExtraProxy(*settings.resizableCoverExtra) {
    // Subscribed in the constructor, so that the placeholders go with the entity even when it is
    // destroyed before its objective is met.
    entity.OnEntityDestroyedEvent.Add(this, &ResizableCoverBehaviourModule::DestroyCoveringEntities);
}

void ResizableCoverBehaviourModule::Initialise() { CreateCover(); }

void ResizableCoverBehaviourModule::CreateCover() {
    const std::vector<IEntityUnit*>& units = Entity().Units();
    // Relies on the first and last units being the lowest and highest corners of the rectangle.
    // Offsets are inclusive, hence the added one: corners (0, 0) and (3, 2) give a cover 4 wide
    // and 3 high.
    const GridCoordinates size = units.back()->Offset() - units.front()->Offset() + GridCoordinates{1, 1};
    m_width = size.x;
    m_height = size.y;
    BuildPicture(TryGetMainView(Entity()));
    CoverCells();
}

void ResizableCoverBehaviourModule::BuildPicture(Maybe<IEntityView> view) {
    // A view without a picture leaves the cover component and the chain empty. The methods below
    // test for that, so the objective and the removal still work.
    if (view && !view->HasPicture()) return;
    if (view) m_resizableCoverMono = view->TryGet<IResizableCover>().Get();
    if (!m_resizableCoverMono) foundation::LogUtils::ErrorLog("Resizable cover could not locate IResizableCover monobehaviour.");
    const Maybe<IResizable> resizable = view->TryGet<IResizable>();
    if (!resizable) foundation::LogUtils::ErrorLog("Resizable cover could not locate IResizable monobehaviour.");
    Entity().View()->Update();  // brings the view to its place first, as the chain is hung up there
    resizable->CreateResizableView(*m_extraProxy.resizableExtra, m_width, m_height);
    m_resizableCoverMono->CreateResizableCover(m_behaviourExtraProxy.parts, m_width, m_height);
    const Maybe<IObjectiveData> wanted = Entity().Objective() ? Entity().Objective()->SubObjectiveData() : Maybe<IObjectiveData>();
    m_objectiveChain = (m_resizableCoverMono->CreateObjectiveChain(m_behaviourExtraProxy.parts, wanted ? wanted->Context() : ""));
    // This event is what finally ends the entity's lifecycle when there is a picture.
    m_objectiveChain->OnChainSegmentsRemoved.Add(this, &ResizableCoverBehaviourModule::OnChainDestroyed);
}

void ResizableCoverBehaviourModule::CoverCells() {
    IGrid& grid = *Entity().Grid();
    for (int column = 0; column < m_width; ++column) {
        for (int row = 0; row < m_height; ++row) {
            // One placeholder for each cell, counted from the entity's own position: a cover of 4
            // by 3 asks for 12. A cell where none can be made is passed over.
            const Maybe<IEntity> placeholder =
                CreateOnGrid(grid, m_extraProxy.placeholderEntityType, Entity().Position().Position() + NumberVector2(column, row));
            if (!placeholder) continue;
            m_coverEntities.push_back(placeholder.Get());
        }
    }
}

void ResizableCoverBehaviourModule::NotifyGridPopulated() {
    if (const auto objective = TryGetBehaviourModule<SubObjectiveEntityBehaviourModule>(Entity())) {
        objective->SetupObjectiveView({.objectiveClaimerPosition = [this] { return GetObjectiveClaimerLocation(); },
                                       .onObjectiveEntityCollected = [this](IEntity& entity) { OnObjectiveEntityCollected(entity); },
                                       .onObjectiveCompleted = [this](bool completed) { OnObjectiveCompleted(completed); }});
    }
    const EVDAnimationSpecification& resting = m_behaviourExtraProxy.restingAnimationViewDriver;
    // The resting driver is not kept, as nothing here changes it later. The removal gets a driver
    // of its own.
    AddAnimationDriver(
        Entity(), "", DriverSettings(resting),
        EntityViewAnimationInstance::Play(Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(resting), true));
}

// Where the pendant hangs; without a picture the middle of the rug, which is about the same.
NumberVector2 ResizableCoverBehaviourModule::GetObjectiveClaimerLocation() const {
    return m_objectiveChain ? NumberVector2(m_objectiveChain->ObjectiveTargetTransform().Position())
                            : Entity().Position().Position() + NumberVector2(m_width, m_height) * 0.5f;
}

void ResizableCoverBehaviourModule::OnObjectiveEntityCollected(IEntity& entity) {
    if (m_objectiveChain) m_objectiveChain->ApplyForceFromEntity(entity);
}

void ResizableCoverBehaviourModule::OnObjectiveCompleted(bool completed) {
    // Only the first completion counts; another would add a second removal driver and start the
    // chain's removal again.
    if (!completed || std::exchange(m_isObjectiveComplete, true)) return;
    if (Entity().Pressable()) Entity().Pressable()->DisableInvalidTapAnimation();
    PrepareRemovalAnimation();
    if (m_objectiveChain) m_objectiveChain->StartRemovalAnimation();
}

// Chooses the animation of the cover's removal, which takes longer for a high cover.
void ResizableCoverBehaviourModule::PrepareRemovalAnimation() {
    const EVDAnimationSpecification& removal = m_behaviourExtraProxy.removalAnimationViewDriver;
    const Number intro = m_behaviourExtraProxy.animationIntroDuration;
    // The cast comes before the division, as 4 / 8 in integers would be 0, and the maximum guards
    // against dividing by zero. With an intro of 0.5 s, a full duration of 2.5 s and a height of 4
    // out of 8, the share is 0.5 and the animation takes 0.5 + 2 * 0.5 = 1.5 s. A cover higher
    // than the maximum takes longer than the full duration.
    const Number share = static_cast<Number>(m_height) / static_cast<Number>(std::max(m_behaviourExtraProxy.maxCoverHeight, 1));
    const EntityViewAnimation animation(removal.animationName, intro + (removal.animationDuration - intro) * share, false);
    m_animationViewDriver =
        AddAnimationDriver(Entity(), "", DriverSettings(removal), Entity().Match().New<EntityViewAnimationInstance>(animation));
}

void ResizableCoverBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    // Keeps the board busy: pieces are about to fall, and the level mustn't be lost before the chain has gone.
    if (m_isObjectiveComplete) Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    // The driver exists only after completion, so its presence starts the removal, and the second
    // flag makes sure that FinishRemoval runs once.
    if (m_animationViewDriver && !m_finishedRemoval) UpdateRemovalAnimation();
}

void ResizableCoverBehaviourModule::UpdateRemovalAnimation() {
    // The frame that reaches the delay only counts, and time left over is not carried on. With a
    // delay of 0.1 s and frames of 0.04 s, three frames wait and the animation first moves in the
    // fourth.
    if (m_elapsedRemovalDelay < m_behaviourExtraProxy.animationStartDelay) {
        m_elapsedRemovalDelay += Delta();
        return;
    }
    EntityViewAnimationInstance& animation = *m_animationViewDriver->Value();
    animation.SetTimeRate(1);
    animation.Update(Delta());
    if (animation.Complete()) FinishRemoval();
}

void ResizableCoverBehaviourModule::FinishRemoval() {
    m_finishedRemoval = true;
    // Frees the cells as soon as the cover's animation is over, without waiting for the chain.
    DestroyCoveringEntities(Entity());
    if (m_resizableCoverMono) {
        m_resizableCoverMono->FinishRemovalAnimation();
    } else {
        OnChainDestroyed();
    }
}

void ResizableCoverBehaviourModule::OnChainDestroyed() { TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::None); }

void ResizableCoverBehaviourModule::DestroyCoveringEntities(IEntity&) {
    // The list is emptied before anything is destroyed. This method runs at the end of the removal
    // and again when the entity is destroyed, and the second call then finds nothing to do.
    for (IEntity* entity : std::exchange(m_coverEntities, {})) entity->TryDestroy();
}

}  // namespace match3
