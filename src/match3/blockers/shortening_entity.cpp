#include "match3/blockers/shortening_entity.h"

#include "match3/blockers/growing_line.h"
#include "match3/blockers/line_blocker.h"
#include "match3/blockers/shortening_cover.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

ShorteningEntityBehaviourModule::ShorteningEntityBehaviourModule(IEntity& entity, const LineBlockerBehaviorExtraProxySO& settings)
    : EntityBehaviourModule(entity), m_settings(settings), m_size(SizeOf(entity)) {}

GridCoordinates ShorteningEntityBehaviourModule::SizeOf(const IEntity& entity) {
    const std::vector<IEntityUnit*>& units = entity.Units();
    return units.empty() ? GridCoordinates{} : units.back()->Offset() - units.front()->Offset() + GridCoordinates{1, 1};
}

void ShorteningEntityBehaviourModule::Initialise() {
    if (!Entity().Children()) return;
    Entity().Children()->OnAllChildrenAttached.Add(this, m_settings.healthMetric == ShorteningEntityHealthMetric::Health
                                                             ? &ShorteningEntityBehaviourModule::CreateDamageableSegmentsFromHealth
                                                             : &ShorteningEntityBehaviourModule::CreateDamageableSegmentsFromUnits);
}

IEntityFactory& ShorteningEntityBehaviourModule::Factory() const { return Entity().Grid()->EntityFactory(); }

void ShorteningEntityBehaviourModule::CreateDamageableSegmentsFromHealth() {
    m_damageableSegments.clear();
    const int length = GetLargestRemainingHealth(Entity());
    const NumberVector2 step = Entity().Grid()->Format().GetDirectionOffset(LineDirection());
    for (int i = 0; i < length; ++i) CreateDamageableSegment(Entity().Position().Position() + static_cast<Number>(i + 1) * step);
    m_newLineLength = length;
    OnInitialiseShorteningEntity.Raise(length);
}

void ShorteningEntityBehaviourModule::CreateDamageableSegmentsFromUnits() {
    m_damageableSegments.clear();
    const std::vector<IEntityUnit*> units = Entity().Units();
    const GridCoordinates origin = Entity().Position().Coordinates();
    for (const IEntityUnit* unit : units) CreateDamageableSegment(origin + unit->Offset());
    const GridCoordinates size = SizeOf(Entity());
    m_newLineLength = m_cachedLineLength = m_settings.healthMetric == ShorteningEntityHealthMetric::HeightUnits ? size.y : size.x;
    OnInitialiseShorteningEntity.Raise(m_newLineLength);
}

Maybe<IEntity> ShorteningEntityBehaviourModule::CreateDamageableSegment(NumberVector2 position) {
    const Maybe<IEntity> segment = Factory().TryCreateEntity(m_settings.damageableSegmentEntityType);
    if (!segment) return {};
    m_damageableSegments.push_back(segment.Get());
    PlaceOnGrid(*segment, *Entity().Grid(), position);
    segment->OnEntityDestroyedEvent.Add(this, &ShorteningEntityBehaviourModule::OnChildEntityDestroyed);
    if (segment->Lifecycle() && m_settings.healthMetric != ShorteningEntityHealthMetric::Health) {
        segment->Lifecycle()->LifecycleWillEndEvent.Add(this, &ShorteningEntityBehaviourModule::DestroySegmentsBeside);
    }
    if (Entity().Children()) Entity().Children()->Adopt(*segment);
    if (segment->Pressable()) {
        segment->Pressable()->OnInvalidTapTriggeredEvent.Add(this, &ShorteningEntityBehaviourModule::OnInvalidTapTriggered);
    }
    return segment;
}

void ShorteningEntityBehaviourModule::OnChildEntityDestroyed(IEntity& segment) {
    // A line that leaves the board before its segments has no length to adjust any more.
    if (!Entity().Valid() || !Entity().Grid()) return;
    --m_newLineLength;
    if (m_settings.healthMetric != ShorteningEntityHealthMetric::Health) {
        const bool isVertical = m_settings.healthMetric == ShorteningEntityHealthMetric::HeightUnits;
        RebuildEntityUnits(isVertical ? Width() : m_newLineLength, isVertical ? m_newLineLength : Height());
    }
    m_cachedLineLength = m_newLineLength;
    OnUpdateVisualProgress.Raise(m_newLineLength, segment.Position().Position());
    if (Entity().Health()) Entity().Health()->TryModifyHealth(-1);
}

// A wide line loses a whole row, which counts as one. It does so at once, as another hit in the same frame is for the next row.
void ShorteningEntityBehaviourModule::DestroySegmentsBeside(IEntityLifecycleModule& lifecycle) {
    IEntity& destroyed = lifecycle.Entity();
    const auto place = [this](IEntity& segment) {
        const GridCoordinates cell = segment.Position().Coordinates();
        return m_settings.healthMetric == ShorteningEntityHealthMetric::HeightUnits ? cell.y : cell.x;
    };
    const std::vector<IEntity*> segments = m_damageableSegments;
    for (IEntity* segment : segments) {
        if (segment == &destroyed || !segment->Valid() || place(*segment) != place(destroyed)) continue;
        segment->OnEntityDestroyedEvent.Remove(this, &ShorteningEntityBehaviourModule::OnChildEntityDestroyed);
        segment->TryDestroy();
    }
}

void ShorteningEntityBehaviourModule::RebuildEntityUnits(int width, int height) {
    IEntity& line = Entity();
    const EntitySpecification* const type = Factory().TryGetEntitySpecification(line.EntityType());
    line.TryDetachFromGrid();
    line.TryCreateUnitsOverArea(width, height, std::nullopt);
    for (IEntityUnit* unit : line.Units()) unit->SetGhost(type && type->ghost);
    line.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
}

void ShorteningEntityBehaviourModule::OnInvalidTapTriggered() {
    if (!Entity().Children()) return;
    const std::vector<IEntity*> parts = Entity().Children()->ChildEntities();
    for (IEntity* part : parts) {
        if (const auto base = TryGetBehaviourModule<LineBlockerBaseBehaviourModule>(*part)) base->PlayInvalidTapAnimation();
        if (const auto line = TryGetBehaviourModule<LineBlockerLineBehaviourModule>(*part)) line->PlayInvalidTapAnimation();
        if (const auto cover = TryGetBehaviourModule<ShorteningCoverBehaviourModule>(*part)) cover->OnInvalidTapTriggered();
        if (const auto line = TryGetBehaviourModule<GrowingEntityLineBehaviourModule>(*part)) line->OnInvalidTapTriggered();
    }
}

}  // namespace match3
