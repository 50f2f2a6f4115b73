/*
 * Damages rows and columns by sending out segments that fly from the bomb's cell. The type name of
 * the bomb picks the launches, and each segment gets a LineBombBehaviourModule that gathers the
 * cells it reaches and damages them in its own update. Both sides work with the bomb's damage and
 * the same widened grid bounds. The placeholders of a segment stay until the bomb raises
 * OnRemoveSpecialEvent, which it does once no valid segment is left within the bounds, so the bomb
 * has to last as long as the flight.
 */
#include "match3/specials/bombs/line_bomb.h"

#include "engine/base/enum_names.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/placeholder.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/flow.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/specials/pieces/special_views.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

constexpr GridCoordinates k_gridBoundaryDistanceFromBoardEdge{10, 10};

struct Launch {
    Direction direction;
    GridCoordinates offset;
};

constexpr Launch k_row[] = {{Direction::Left, {0, 0}}, {Direction::Right, {0, 0}}};
constexpr Launch k_column[] = {{Direction::Up, {0, 0}}, {Direction::Down, {0, 0}}};
constexpr Launch k_cross[] = {{Direction::Left, {0, 0}}, {Direction::Right, {0, 0}}, {Direction::Up, {0, 0}}, {Direction::Down, {0, 0}}};
// Three rows and three columns, twelve segments in all. The offset shifts a launch across its
// direction: up and down move in x, left and right in y.
constexpr Launch k_wideCross[] = {{Direction::Left, {0, 0}},  {Direction::Right, {0, 0}},  {Direction::Up, {0, 0}},
                                  {Direction::Down, {0, 0}},  {Direction::Left, {0, 1}},   {Direction::Right, {0, 1}},
                                  {Direction::Left, {0, -1}}, {Direction::Right, {0, -1}}, {Direction::Up, {-1, 0}},
                                  {Direction::Down, {-1, 0}}, {Direction::Up, {1, 0}},     {Direction::Down, {1, 0}}};

// Any type not recognised here flies as a column, so a new shape needs its own line. The arrays
// are constants at namespace scope, so the span stays valid after the return.
std::span<const Launch> SegmentsOf(std::string_view type) {
    if (type == "EntitySpecialDoubleLineBomb") return k_cross;
    if (type == "EntitySpecialAreaLineBomb") return k_wideCross;
    return type.starts_with("EntitySpecialLineBombH") ? k_row : k_column;
}

}  // namespace

void EntitySpecialLineBombFSM::EnterActivating() {
    EntitySpecialFSM::EnterActivating();
    const EntityViewAnimation& animation = Specification().activatingAnimation;
    // Progress runs on this duration, so the state also ends when no animation is started.
    SetDuration(animation.Duration());
    m_attachingSpecialComboHandler = View() ? View()->TryGet<IAttachingSpecialComboHandler>() : Maybe<IAttachingSpecialComboHandler>();
    // A bomb with a combo handler does not skip the stage, as its merged pieces have yet to be
    // attached. Its animation starts later, in AttachMergedSpecials, where the swap direction is
    // looked up.
    m_skipActivatingStage = !m_attachingSpecialComboHandler && (SpecialModule().Volatile() || SpecialModule().SkipToActivated());
    if (!m_attachingSpecialComboHandler) PlayAnimation(animation);
}

EntitySpecialFSM::Result EntitySpecialLineBombFSM::UpdateActivating() {
    DestroyMergedEntitiesIf(DestroyMergingEntities::OnActivating);
    if (m_attachingSpecialComboHandler) AttachMergedSpecials();
    Animation().Update(Delta());
    UpdateProgress(Delta());
    return Progress() >= 1 || m_skipActivatingStage ? Result::ToActivated : Result::NoTransition;
}

void EntitySpecialLineBombFSM::AttachMergedSpecials() {
    IAttachingSpecialComboHandler& handler = *m_attachingSpecialComboHandler;
    // Cleared so that the pieces are attached in the first update only; the reference above is
    // taken before.
    m_attachingSpecialComboHandler = nullptr;
    const Maybe<IEntity> active = SpecialModule().MergedEntityActive();
    if (!active) return;
    handler.AttachActiveMergingEntity(*SpecialModule().MergedEntityPassive());
    handler.AttachPassiveMergingEntity(*active);
    const Maybe<IEntitySwappable> swappable = active->Swapping() ? active->Swapping()->Main() : Maybe<IEntitySwappable>();
    if (!swappable || !swappable->SwapDirection()) return;
    const EntityViewAnimation& animation = Specification().activatingAnimation;
    PlayAnimation({animation.Name() + std::string(engine::EnumName(*swappable->SwapDirection())), animation.Duration(), false});
}

void EntitySpecialLineBombFSM::EnterActivated() {
    EntitySpecialFSM::EnterActivated();
    // Reaches 10 cells past the board on each side, for 9 by 9 cells from (-10,-10) to (19,19), so
    // a segment is well out of the board before it counts as gone.
    m_gridBoundaries = {GridCoordinates{} - k_gridBoundaryDistanceFromBoardEdge, Grid().Size() + k_gridBoundaryDistanceFromBoardEdge};
    for (const Launch& launch : SegmentsOf(Entity().EntityType())) SpawnSegment(launch.direction, launch.offset);
    SendActivatedMessages();
    ApplyDamageAtSpawnLocation();
    PlayAnimation(Specification().activatedAnimation);
}

// Sends off a segment, which flies over the board without being attached to its cells.
void EntitySpecialLineBombFSM::SpawnSegment(Direction direction, GridCoordinates offset) {
    const std::string type = "EntitySpecialLineBomb" + std::string(engine::EnumName(direction)) + "Segment";
    // The name is built from the direction, such as EntitySpecialLineBombLeftSegment. The factory
    // must know one for each direction, as the result is used unchecked.
    IEntity& segment = *Grid().EntityFactory().TryCreateEntity(type);
    segment.SetBehaviour(Entity().Match().New<LineBombBehaviourModule>(segment, Entity(), m_gridBoundaries, SpecialModule().Damage()));
    segment.TryAssociateToGrid(Grid());
    segment.Position().TrySetUnattachedCoordinates(Cell() + offset);
    if (segment.View()) segment.View()->Update();
    m_segments.push_back(&segment);
}

void EntitySpecialLineBombFSM::SendActivatedMessages() {
    const auto* const extra = dynamic_cast<const LineBombExtraProxySO*>(Specification().extra.get());
    if (!extra || !View()) return;
    for (const std::string& message : extra->activatingMessages) View()->ProcessMessage(message);
}

void EntitySpecialLineBombFSM::ApplyDamageAtSpawnLocation() {
    const Maybe<IGridLocation> location = LocationHere();
    if (!location) return;
    location->ApplyDamage(SpecialModule().Damage());
    m_placeholderEntity = CreatePlaceholder(Grid(), Cell());
}

EntitySpecialFSM::Result EntitySpecialLineBombFSM::UpdateActivated() {
    Animation().Update(Delta());
    const bool isFlying = std::any_of(m_segments.begin(), m_segments.end(), [this](IEntity* segment) {
        // Valid comes first, so a destroyed segment is not asked for its position and does not
        // hold up the bomb.
        return segment->Valid() && m_gridBoundaries.Contains(segment->Position().Coordinates());
    });
    if (isFlying) return Result::NoTransition;
    // Raised before the lifecycle ends, as the segments remove their placeholders on this event.
    SpecialModule().OnRemoveSpecialEvent.Raise();
    if (m_placeholderEntity) m_placeholderEntity->TryDestroy();
    Entity().Lifecycle()->TryEndLifecycle();
    return Result::NoTransition;
}

LineBombBehaviourModule::LineBombBehaviourModule(IEntity& entity, IEntity& spawnerEntity, GridBounds gridBoundaries,
                                                 EntityDamageBase& entityDamage)
    : EntityBehaviourModule(entity),
      m_gridBoundaries(gridBoundaries),
      m_entityDamage(entityDamage),
      m_animation(EntityViewAnimation("Activated", 0.2f, false)) {
    entity.Dynamics()->Flow()->BeganTravelToGridCoordinatesEvent.Add(this, &LineBombBehaviourModule::OnNewCoordinatesReached);
    spawnerEntity.Special()->OnRemoveSpecialEvent.Add(this, &LineBombBehaviourModule::DestroyPlaceholders);
    CreateAnimationViewDriver();
}

void LineBombBehaviourModule::CreateAnimationViewDriver() {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity());
    if (!mixer) return;
    m_animation.SetAutoplay(true);
    m_animation.SetTimeRate(1);
    constexpr float k_priority = -2;
    mixer->AddDriver(Entity().Match().New<EVDAnimation>("", true, 1.f, 0.f, k_priority, m_animation));
}

// Both conditions have to hold: a segment that is out after 1 s waits until 2.5 s, and one still
// inside the bounds after 3 s flies on.
bool LineBombBehaviourModule::ShouldDestroySegment() const {
    constexpr Number k_minimumDurationBeforeRemoval = 2.5f;  // seconds in which the bomb's trail may still be seen
    return m_elapsedTime >= k_minimumDurationBeforeRemoval && !m_gridBoundaries.Contains(Entity().Position().Coordinates());
}

void LineBombBehaviourModule::OnNewCoordinatesReached(GridCoordinates coordinates) {
    IGrid& grid = *Entity().Grid();
    const Maybe<IGridLocation> location = grid.TryGetLocation(coordinates);
    // The flight goes on beyond the board, where cells have no location and nothing is to be hit.
    if (!location) return;
    if (const Maybe<IEntity> placeholder = CreatePlaceholder(grid, coordinates)) m_placeholderEntities.push_back(placeholder.Get());
    // Only noted here; several cells may be reached before the next update, which then damages
    // them all.
    m_pendingLocations.push_back(location.Get());
}

void LineBombBehaviourModule::Update() {
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    m_animation.Update(Delta());
    m_elapsedTime += Delta();
    if (ShouldDestroySegment()) {
        Entity().TryDestroy();
        return;
    }
    ApplyDamageAtLocation();
    ScheduleUpdateNextFrame();
}

void LineBombBehaviourModule::ApplyDamageAtLocation() {
    // The list is emptied before the loop, so cells that are reached while damage is dealt go into
    // a fresh list and wait for the next call.
    for (IGridLocation* location : std::exchange(m_pendingLocations, {})) location->ApplyDamage(m_entityDamage);
}

void LineBombBehaviourModule::DestroyPlaceholders() {
    for (IEntity* placeholder : std::exchange(m_placeholderEntities, {})) placeholder->TryDestroy();
}

}  // namespace match3
