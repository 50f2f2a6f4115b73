#include "match3/blockers/growing_line.h"

#include "match3/core/basics/containers.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/pieces/line_blocker_views.h"

namespace match3 {

namespace {

constexpr int k_clearingDamage = -100;

}  // namespace

GrowingEntityBehaviourModule::GrowingEntityBehaviourModule(IEntity& entity, const GrowingEntityBehaviourExtraProxySO& settings)
    : ShorteningEntityBehaviourModule(entity, settings), m_extraProxy(settings) {
    // added in the constructor, so that the line hears of it before any of its pictures does
    OnInitialiseShorteningEntity.Add(this, &GrowingEntityBehaviourModule::OnEntityInitialised);
}

void GrowingEntityBehaviourModule::OnEntityInitialised(int) {
    for (IEntity* segment : m_damageableSegments) HearHitsOn(*segment);
    const int health = GetLargestRemainingHealth(Entity());
    if (health > 0) m_initialHealth = health;
    const int length = GrowingVertically() ? Height() : Width();
    m_completedLineLength = health + length;
    m_newLineLength = m_cachedLineLength = length - MinimumInitialLineLength();
    UpdateGrowthCurrentlyBlocked();
}

void GrowingEntityBehaviourModule::HearHitsOn(IEntity& segment) {
    if (segment.Health()) segment.Health()->OnHealthModifiedEvent.Add(this, &GrowingEntityBehaviourModule::UpdateLineLength);
}

int GrowingEntityBehaviourModule::NextGrowth(int length) const {
    const GridCoordinates origin = Entity().Position().Coordinates();
    const int beyond = length + MinimumInitialLineLength();
    if (GrowingVertically()) return origin.y + beyond;
    return LineDirection() == Direction::Right ? origin.x - beyond : origin.x + beyond;
}

std::vector<GridCoordinates> GrowingEntityBehaviourModule::CellsAt(int growth) const {
    const GridCoordinates origin = Entity().Position().Coordinates();
    std::vector<GridCoordinates> cells;
    for (int i = 0; i < (GrowingVertically() ? Width() : Height()); ++i) {
        cells.push_back(GrowingVertically() ? GridCoordinates{origin.x + i, growth} : GridCoordinates{growth, origin.y + i});
    }
    return cells;
}

std::vector<IGridLocation*> GrowingEntityBehaviourModule::LocationsAt(int growth) const {
    std::vector<IGridLocation*> locations;
    for (const GridCoordinates cell : CellsAt(growth)) {
        if (const Maybe<IGridLocation> location = Entity().Grid()->TryGetLocation(cell)) locations.push_back(location.Get());
    }
    return locations;
}

bool GrowingEntityBehaviourModule::BlocksGrowth(const IEntity& entity) const {
    return Contains(m_extraProxy.growthBlockingEntityTypes, entity.EntityType()) ||
           (m_extraProxy.growthBlockedByMultiUnitEntities && entity.MultiUnit());
}

bool GrowingEntityBehaviourModule::IsGrowthObstructed(int growth) {
    for (IGridLocation* location : LocationsAt(growth)) {
        const auto& units = location->AllUnits();
        if (std::ranges::none_of(units, [this](const IEntityUnit* unit) { return BlocksGrowth(unit->Entity()); })) continue;
        location->UnitsChangedCallbackList.AddListener(*this);
        return true;
    }
    return false;
}

// While the line can't grow, places entities in its way whose modifier keeps bombs from aiming at it.
void GrowingEntityBehaviourModule::UpdateGrowthCurrentlyBlocked() {
    if (!IsToGrow() || !IsGrowthObstructed(NextGrowth(m_newLineLength))) {
        for (IEntity* entity : std::exchange(m_modifyingEntities, {})) entity->TryDestroy();
        return;
    }
    for (std::size_t i = m_modifyingEntities.size(); i < m_damageableSegments.size(); ++i) {
        const Maybe<IEntity> inhibitor =
            CreateOnGrid(*Entity().Grid(), m_extraProxy.targetInhibitingEntityType, m_damageableSegments[i]->Position().Coordinates());
        if (!inhibitor) continue;
        m_modifyingEntities.push_back(inhibitor.Get());
    }
}

void GrowingEntityBehaviourModule::UpdateLineLength(const std::vector<IEntityHealth*>&) {
    // The line may have reached its full length already: hits still come while its last step is being shown.
    if (!IsToGrow()) return;
    const int growth = NextGrowth(m_newLineLength);
    ScheduleUpdateNextFrame();
    if (IsGrowthObstructed(growth)) {
        OnGrowthUnsuccessful.Raise();
        return;
    }
    if (m_newLineLength++ == m_cachedLineLength) ClearCellsAt(growth);
    OnUpdateVisualProgress.Raise(m_newLineLength, CellsAt(growth).front());
}

void GrowingEntityBehaviourModule::ClearCellsAt(int growth) {
    for (const IGridLocation* location : LocationsAt(growth)) EndLifecycleOfValidEntities(*location);
    for (IGridLocation* location : LocationsAt(growth)) ApplyDamageToLocation(*location);
}

void GrowingEntityBehaviourModule::EndLifecycleOfValidEntities(const IGridLocation& location) {
    std::vector<IEntity*> ended;
    for (const IEntityUnit* unit : location.AllUnits()) {
        if (Contains(m_extraProxy.endLifecycleOfEntityTypes, unit->Entity().EntityType())) ended.push_back(&unit->Entity());
    }
    for (IEntity* entity : ended) TryEndLifecycle(*entity, EntityLifecycleEndFlagsEnum::None);
}

void GrowingEntityBehaviourModule::ApplyDamageToLocation(IGridLocation& location) {
    location.ApplyDamage(
        Entity().Match().New<EntityDamage>(*this, DamageScopeEnum::Location, k_clearingDamage, DamageReasonEnum::Special, true, true));
}

void GrowingEntityBehaviourModule::OnVisualProgressUpdateCompleted() {
    const int grown = NextGrowth(m_cachedLineLength);
    for (const GridCoordinates cell : CellsAt(grown)) {
        if (const Maybe<IEntity> segment = CreateDamageableSegment(cell)) HearHitsOn(*segment);
    }
    for (IGridLocation* location : LocationsAt(NextGrowth(m_cachedLineLength + 1))) location->UnitsChangedCallbackList.AddListener(*this);
    RebuildEntityUnits(GrowingVertically() ? Width() : m_cachedLineLength, GrowingVertically() ? m_cachedLineLength : Height());
    if (Entity().Health()) Entity().Health()->TryModifyHealth(-1);
    UpdateGrowthCurrentlyBlocked();
    if (m_newLineLength == m_cachedLineLength) return;
    ++m_cachedLineLength;
    if (m_newLineLength == m_cachedLineLength) return;
    m_applyDamageToEntitiesAbove = true;
    ScheduleUpdateNextFrame();
}

// Adjusts the covered cells only for lines that grow upwards or to the right: an entity's area begins at its origin.
void GrowingEntityBehaviourModule::RebuildEntityUnits(int width, int height) {
    if (GrowingVertically() || LineDirection() != Direction::Right) ShorteningEntityBehaviourModule::RebuildEntityUnits(width, height);
}

void GrowingEntityBehaviourModule::Update() {
    if (std::exchange(m_applyDamageToEntitiesAbove, false)) ClearCellsAt(NextGrowth(m_cachedLineLength));
    UpdateGrowthCurrentlyBlocked();
}

void GrowingEntityBehaviourModule::EndSegment(IEntity& segment) {
    segment.OnEntityDestroyedEvent.Remove(this, &GrowingEntityBehaviourModule::OnChildEntityDestroyed);
    if (segment.Health()) segment.Health()->OnHealthModifiedEvent.Remove(this, &GrowingEntityBehaviourModule::UpdateLineLength);
    TryEndLifecycle(segment, EntityLifecycleEndFlagsEnum::None);
}

void GrowingEntityBehaviourModule::FinishGrowing() {
    for (IEntity* segment : std::exchange(m_damageableSegments, {})) EndSegment(*segment);
    for (IEntity* entity : std::exchange(m_modifyingEntities, {})) entity->TryDestroy();
    TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Claim);
}

GrowingEntityLineBehaviourModule::GrowingEntityLineBehaviourModule(IEntity& entity, const GrowingEntityLineBehaviorExtraProxySO& settings)
    : ShorteningViewBehaviourModule(entity), m_extraProxy(settings) {
    m_placeholderEntityType = settings.placeholderEntityID;
}

void GrowingEntityLineBehaviourModule::Initialise() {
    Entity().OnEntityAttachedEvent.Add(this, &GrowingEntityLineBehaviourModule::SetupAnimation);
}

void GrowingEntityLineBehaviourModule::SetupAnimation(IEntity& entity) {
    entity.OnEntityAttachedEvent.Remove(this, &GrowingEntityLineBehaviourModule::SetupAnimation);
    const Maybe<IEntity> line = entity.Parent();
    m_parentBehaviourModule = line ? TryGetBehaviourModule<GrowingEntityBehaviourModule>(*line) : nullptr;
    if (!m_parentBehaviourModule) return;
    SetupFromParentModule(entity);
    SetupShorteningAnimation(m_extraProxy.animationSpecification, entity, m_extraProxy.lineDirectionAnimationPairings);
    const GridCoordinates size = ShorteningEntityBehaviourModule::SizeOf(*line);
    m_width = size.x;
    m_height = size.y;
    m_parentBehaviourModule->OnGrowthUnsuccessful.Add(this, &GrowingEntityLineBehaviourModule::OnGrowthBlocked);
    m_growthBlockedAnimationViewDriver =
        AddAnimationDriver(entity, "GrowthBlocked", m_extraProxy.growthBlockedAnimationSpecification, false);
    if (m_growthBlockedAnimationViewDriver) m_growthBlockedAnimationViewDriver->SetActive(false);
}

void GrowingEntityLineBehaviourModule::SetShorteningLength(int length) {
    const int minimum = m_parentBehaviourModule->MinimumInitialLineLength();
    // A line may be longer than its settings say. With their length its picture would never come to its end, and the board never to
    // rest.
    m_maxLength = std::max(m_maxLength, m_parentBehaviourModule->GreatestLength());
    m_initialLineLength = length - minimum;
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) m_growingLineBlockerViewMono = view->TryGet<IGrowingLineBlocker>().Get();
    m_targetAnimationProgress = AsProgress(m_initialLineLength);
    if (m_growingLineBlockerViewMono) m_growingLineBlockerViewMono->SetGrowingAnimationProgress(m_targetAnimationProgress);
    SetProgress(m_targetAnimationProgress);
    const int completedLength = GetLargestRemainingHealth(*Entity().Parent()) + m_initialLineLength;
    m_completedAnimationProgress = AsProgress(completedLength);
    m_removalAnimationProgress = static_cast<Number>(completedLength + minimum) / static_cast<Number>(m_maxLength + minimum);
}

void GrowingEntityLineBehaviourModule::UpdateShorteningLength(int newLength, NumberVector2 position) {
    if (m_playingRemovalAnimation) return;
    m_targetAnimationProgress = AsProgress(newLength);
    if (m_growingLineBlockerViewMono) {
        m_growingLineBlockerViewMono->GrowToTargetProgress(Progress(), Min(m_targetAnimationProgress, m_completedAnimationProgress));
    }
    CreatePlaceholdersAcross(newLength, position);
    SendUpdateLengthMessages(m_extraProxy.updateLineLengthMessages);
}

void GrowingEntityLineBehaviourModule::CreatePlaceholdersAcross(int newLength, NumberVector2 position) {
    const bool isVertical = m_parentBehaviourModule->GrowingVertically();
    const NumberVector2 step = isVertical ? NumberVector2(1, 0) : NumberVector2(0, 1);
    for (int i = 0; i < (isVertical ? m_width : m_height); ++i) CreatePlaceholder(newLength, position + static_cast<Number>(i) * step);
}

void GrowingEntityLineBehaviourModule::OnFinishedAnimatingShortening() { m_parentBehaviourModule->OnVisualProgressUpdateCompleted(); }

void GrowingEntityLineBehaviourModule::OnGrowthBlocked() {
    if (!m_growthBlockedAnimationViewDriver) return;
    m_growthBlockedAnimationViewDriver->SetActive(true);
    m_growthBlockedAnimationViewDriver->SetValue(EntityViewAnimationInstance::Play(
        Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(m_extraProxy.growthBlockedAnimationSpecification), false));
    m_playingGrowthBlockedAnimation = true;
}

void GrowingEntityLineBehaviourModule::UpdateGrowthBlockedAnimation() {
    m_growthBlockedAnimationViewDriver->Value()->Update(Delta());
    if (!m_growthBlockedAnimationViewDriver->Value()->Complete()) return;
    m_growthBlockedAnimationViewDriver->SetValue(EntityViewAnimationInstance::Play(
        Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(m_extraProxy.idleAnimationSpecification), false));
    Entity().View()->Update();  // shows the idle animation in between, or the view wouldn't repeat the other one
    m_growthBlockedAnimationViewDriver->SetActive(false);
    m_playingGrowthBlockedAnimation = false;
}

void GrowingEntityLineBehaviourModule::Update() {
    ScheduleUpdateNextFrame();
    if (!m_parentBehaviourModule || m_completed) return;
    if (m_playingGrowthBlockedAnimation) {
        UpdateGrowthBlockedAnimation();
    } else if (HasAnimation() && Progress() >= m_completedAnimationProgress) {
        TransitionToRemovalAnimation();
    } else {
        ShorteningViewBehaviourModule::Update();
    }
    if (m_growingLineBlockerViewMono && !m_growingLineBlockerViewMono->TryUpdateAnimations(Delta())) m_isPictureComplete = true;
    if (m_playingRemovalAnimation && !m_completed) UpdateCompletion();
}

// Ends the line when both its picture's clip and the time that the settings give are over, so that a match takes as long without a
// picture.
void GrowingEntityLineBehaviourModule::UpdateCompletion() {
    ReportActivity();  // the level isn't lost while the line is still to be collected
    m_completionTime += Delta();
    const bool isPictureComplete = m_isPictureComplete || !m_growingLineBlockerViewMono;
    if (isPictureComplete && m_completionTime >= m_extraProxy.removalAnimationSpecification.Duration()) FinishGrowing();
}

void GrowingEntityLineBehaviourModule::TransitionToRemovalAnimation() {
    if (m_playingRemovalAnimation) return;
    if (!m_extraProxy.playCompletionAnimation) {
        FinishGrowing();
        return;
    }
    m_playingRemovalAnimation = true;
    if (!m_growingLineBlockerViewMono) return;
    m_growingLineBlockerViewMono->PlayCompletionAnimationToProgress(m_removalAnimationProgress,
                                                                    m_parentBehaviourModule->CompletedLineLength());
}

void GrowingEntityLineBehaviourModule::FinishGrowing() {
    m_completed = true;
    m_parentBehaviourModule->FinishGrowing();
    TryEndLifecycle(Entity(), EntityLifecycleEndFlagsEnum::Claim);
}

void GrowingEntityLineBehaviourModule::OnInvalidTapTriggered() {
    if (Entity().Pressable()) Entity().Pressable()->PlayInvalidTapAnimation(std::nullopt);
}

}  // namespace match3
