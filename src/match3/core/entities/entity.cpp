#include "match3/core/entities/entity.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/base/undo.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/children.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/moves/shuffling.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/dynamics/spawning/spawning.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

using State = GridAttachmentStateEnum;

std::int64_t s_nextID = 1;  // never reset, so entities stay apart across matches

// Makes the call on each module in the given order; absent ones are left out.
template <class Call, class... Modules>
void ForEachModule(Call call, const Maybe<Modules>&... modules) {
    (static_cast<void>(modules && (call(static_cast<EntityUpdatingModuleBase&>(*modules)), true)), ...);
}

template <class T>
void DrawWhatCanDraw(const Maybe<T>& object, IDebugDrawer& drawer) {
    if (auto* drawable = dynamic_cast<IDebugDrawable*>(object.Get())) drawable->DebugDraw(drawer);
}

}  // namespace

IEntity::IEntity(MatchLife& match, const EntitySpecification& specification)
    : m_match(match),
      m_entityType(specification.entityType),
      m_id(s_nextID++),
      m_position(match.New<IEntityPosition>(*this, specification.position,
                                            NumberVector2(specification.width - 1, specification.height - 1) * 0.5f)),
      m_layer(specification.layer) {}

std::string IEntity::ToText() const { return "#" + std::to_string(m_id); }
std::string IEntity::ProfilableName() const { return ToText() + "_" + m_entityType; }
Maybe<const IProfilable> IEntity::ProfilableParent() const { return m_grid; }

Direction IEntity::FlowDirection() const {
    if (!m_grid) return Direction::Down;
    const Maybe<IGridLocation> location = m_primaryUnit ? m_primaryUnit->Location() : Maybe<IGridLocation>();
    return location ? location->Flow() : m_grid->Format().DefaultFlowDirection();
}

EntityOnGridStateEnum IEntity::TryGetEntityOnGridState() const {
    const auto placed = std::count_if(m_units.begin(), m_units.end(), [](const IEntityUnit* unit) { return unit->Location(); });
    if (placed == static_cast<std::ptrdiff_t>(m_units.size())) return EntityOnGridStateEnum::On;
    return placed > 0 ? EntityOnGridStateEnum::Partial : EntityOnGridStateEnum::Off;
}

Maybe<IEntityUnit> IEntity::TryGetUnitAtOffset(GridCoordinates offset) const {
    for (IEntityUnit* unit : m_units) {
        if (unit->Offset() == offset) return unit;
    }
    return {};
}

const std::vector<IEntityUnit*>& IEntity::GetUnitsWithLeadingEdgeInDirection(Direction direction) {
    if (m_units.size() == 1) return m_units;
    m_leadingUnits.resize(static_cast<std::size_t>(Direction::Count));
    std::vector<IEntityUnit*>& leading = m_leadingUnits.at(static_cast<std::size_t>(direction));
    if (!leading.empty()) return leading;
    const IGridFormat& format = IGrid::FormatOf(m_grid);
    for (IEntityUnit* unit : m_units) {
        if (TryGetUnitAtOffset(format.GetNeighbourCoordinates(unit->Offset(), direction))) {
            unit->ClearLeadingEdgeFlagInDirection(direction);
        } else {
            unit->SetLeadingEdgeFlagInDirection(direction);
            leading.push_back(unit);
        }
    }
    return leading;
}

bool IEntity::TryCreateUnitsOverArea(int width, int height, const std::optional<std::vector<bool>>& unitMap) {
    std::vector<GridCoordinates> offsets;
    const bool fits = !unitMap || static_cast<int>(unitMap->size()) == width * height;
    for (int i = 0; fits && i < width * height; ++i) {
        if (!unitMap || (*unitMap)[i]) offsets.push_back({i % width, i / width});
    }
    CreateUnitsFromList(offsets);
    return fits;
}

void IEntity::CreateUnitsFromList(const std::vector<GridCoordinates>& offsets) {
    m_units.clear();
    m_leadingUnits.clear();
    for (const GridCoordinates offset : offsets) m_units.push_back(&m_match.New<IEntityUnit>(*this, offset));
    m_primaryUnit = m_units.empty() ? nullptr : m_units.front();
}

bool IEntity::TrySetPrimaryUnit(GridCoordinates offset) {
    const Maybe<IEntityUnit> unit = TryGetUnitAtOffset(offset);
    if (unit) m_primaryUnit = unit;
    return static_cast<bool>(unit);
}

Maybe<IEntitySpeed> IEntity::Speed() const { return Dynamics() ? Dynamics()->Speed() : Maybe<IEntitySpeed>(); }
Maybe<IEntitySupport> IEntity::Support() const { return Dynamics() ? Dynamics()->Support() : Maybe<IEntitySupport>(); }
Maybe<IEntitySupportable> IEntity::Supportable() const { return Dynamics() ? Dynamics()->Supportable() : Maybe<IEntitySupportable>(); }

void IEntity::Initialise() {
    m_position.EstablishViewLinks();
    ForEachModule([](EntityUpdatingModuleBase& module) { module.Initialise(); }, Lifecycle(), Health(), Dynamics(), Matching(), Swapping(),
                  Spawning(), Special(), Lifetime(), View(), Children(), Shuffling(), Target(), Behaviour(), Damage(), Pressable());
}

void IEntity::ScheduleUpdatesForModules() {
    if (!Valid()) return;
    ForEachModule([](EntityUpdatingModuleBase& module) { module.ScheduleUpdateNextFrame(); }, Lifecycle(), Special(), Dynamics(),
                  Matching(), Swapping(), Damage(), Health(), Lifetime(), Behaviour(), Spawning(), View(), Shuffling(), Target());
}

void IEntity::ReportActivity(GridActivityLevelEnum level, GridActivityFlags flags) {
    if (m_grid) m_grid->ReportActivity(level, flags);
}

bool IEntity::TryAssociateToGrid(IGrid& grid) {
    if (m_gridAttachmentState != State::Unassociated || !grid.TryAssociateEntity(*this)) return false;
    if (Dynamics()) Dynamics()->OnAssociatedToGrid();
    m_grid = grid;
    m_gridAttachmentState = State::Associated;
    ScheduleUpdatesForModules();
    return true;
}

bool IEntity::TryDisassociateFromGrid() {
    if (m_gridAttachmentState != State::Associated || !m_grid->TryDisassociateEntity(*this)) return false;
    if (Dynamics()) Dynamics()->OnDisassociatedFromGrid();
    m_grid = nullptr;
    m_gridAttachmentState = State::Unassociated;
    return true;
}

bool IEntity::TryAttachToGrid(EntityAttachmentModeEnum mode) {
    if (m_gridAttachmentState != State::Associated || !m_grid->TryAttachEntity(*this, mode)) {
        // A refusal with CheckCollision isn't a fault: for example something may fall into the cell of a swap.
        const bool isForState = m_gridAttachmentState != State::Associated;
        if (isForState || mode != EntityAttachmentModeEnum::CheckCollision) WarnOfRefusal("attach", isForState);
        return false;
    }
    ForEachModule([](EntityUpdatingModuleBase& module) { module.OnAttachedToGrid(); }, Dynamics(), Matching(), Swapping(), Pressable());
    m_gridAttachmentState = State::Attached;
    OnEntityAttachedEvent.Raise(*this);
    return true;
}

bool IEntity::TryDetachFromGrid() {
    if (m_gridAttachmentState != State::Attached || !m_grid->TryDetachEntity(*this)) {
        WarnOfRefusal("detach", m_gridAttachmentState != State::Attached);
        return false;
    }
    m_gridAttachmentState = State::Associated;
    ForEachModule([](EntityUpdatingModuleBase& module) { module.OnDetachedFromGrid(); }, Dynamics(), Matching(), Swapping(), Pressable());
    OnEntityDetachedEvent.Raise(*this);
    return true;
}

void IEntity::WarnOfRefusal(std::string_view what, bool isForState) const {
    const std::string state = isForState ? fmt::format(" (GridAttachmentState: {})", engine::EnumName(m_gridAttachmentState)) : "";
    foundation::LogUtils::WarningLog(fmt::format("failed to {} {} at {}{}", what, ToText(), m_position.Coordinates().ToText(), state));
}

bool IEntity::TryDestroy() {
    if (!Valid() || std::exchange(m_isBeingDestroyed, true)) return false;  // a listener may try to destroy the entity again
    // Even if a listener throws, the entity becomes invalid in the end, and its picture goes.
    const engine::Undo gone([this] {
        const engine::Undo invalid([this] { m_id = -m_id; });
        if (View()) View()->TryDestroy();
    });
    if (AttachedToGrid()) TryDetachFromGrid();
    TryDisassociateFromGrid();
    ClearEntityRelationships();
    OnEntityDestroyedEvent.Raise(*this);
    return true;
}

void IEntity::ClearEntityRelationships() {
    ForEachModule([](EntityUpdatingModuleBase& module) { module.ClearEntityRelationships(); }, Lifecycle(), Dynamics(), Matching(),
                  Behaviour());
}

void IEntity::NotifyGridPopulated() {
    if (!std::exchange(m_notifiedGridPopulated, true) && Behaviour()) Behaviour()->NotifyGridPopulated();
}

std::string IEntity::DebugString() const {
    std::string text;
    const auto add = [&text](const auto& module) { text += (module ? module->DebugString() : "") + "\n"; };
    add(Dynamics());
    add(Matching());
    add(Swapping());
    add(Damage());
    add(Special());
    add(Lifecycle());
    add(Behaviour());
    add(Spawning());
    return text;
}

void IEntity::DebugDraw(IDebugDrawer& drawer) {
    constexpr float k_markScale = 0.5f;
    if (m_debugVisual) {
        for (const IEntityUnit* unit : m_units) {
            const NumberVector3 corner(m_position.Position() + NumberVector2(unit->Offset()), 0);
            drawer.DrawWireShape(m_debugVisual->shape, corner, {1, 1}, 0, m_debugVisual->colour, k_markScale);
        }
    }
    DrawWhatCanDraw(Dynamics(), drawer);
    if (Swapping()) DrawWhatCanDraw(Swapping()->Main(), drawer);
    if (Pressable()) Pressable()->DebugDraw(drawer);
}

void IEntity::SetDebugVisual(const EntityDebugVisual& visual) { m_debugVisual = &m_match.New<EntityDebugVisual>(visual); }

}  // namespace match3
