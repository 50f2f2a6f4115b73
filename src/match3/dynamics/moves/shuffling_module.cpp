#include "match3/dynamics/moves/shuffling_module.h"

#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// An easing from 0 to 1 that draws back before it starts, and goes a little too far before it settles.
Number EaseInOutBack(Number t) {
    constexpr Number k_overshoot = 2.5949094f;
    if (t < 0.5f) {
        const Number u = 2 * t;
        return u * u * ((k_overshoot + 1) * u - k_overshoot) / 2;
    }
    const Number u = 2 * t - 2;
    return (u * u * ((k_overshoot + 1) * u + k_overshoot) + 2) / 2;
}

}  // namespace

void EntityShufflingModule::Initialise() {
    AddInhibitingModifiers(m_entityShufflingCondition, Entity(), m_specification.inhibitingModifiers);
    m_entityShufflingCondition.Evaluate();
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view || !view->Position()) return;
    const EVDVector3Specification& position = m_specification.positionViewDriver;
    m_positionViewDriver = Entity().Match().New<EVDVector3>("Shuffle", position, position.value);
    view->Position()->AddDriver(*m_positionViewDriver);
}

void EntityShufflingModule::ShuffleTo(GridCoordinates destination, engine::Listener<IEntity&> onEntityShuffled) {
    if (m_isShuffling) return;
    m_isShuffling = true;
    m_onEntityShuffled = onEntityShuffled;
    m_progress = 0;
    const IGridFormat& format = Entity().Grid()->Format();
    m_way = format.GetPositionFromCoordinates(destination) - format.GetPositionFromCoordinates(Entity().Position().Coordinates());
    if (m_positionViewDriver) m_positionViewDriver->SetActive(true);
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) view->ProcessMessage("Shuffles");
    ScheduleUpdateThisFrame();
}

void EntityShufflingModule::Update() {
    if (!m_isShuffling) return;
    // keeps the board busy, so that it doesn't ask for another shuffle
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    const Number duration = m_specification.shuffleDuration;
    m_progress += duration > 0 ? Min(Delta() / duration, 1) : 1;
    if (m_positionViewDriver) m_positionViewDriver->SetValue(NumberVector3(m_way * EaseInOutBack(m_progress), 0));
    if (m_progress < 1) {
        ScheduleUpdateNextFrame();
        return;
    }
    m_isShuffling = false;
    if (m_positionViewDriver) m_positionViewDriver->SetActive(false);
    (*m_onEntityShuffled)(Entity());
}

}  // namespace match3
