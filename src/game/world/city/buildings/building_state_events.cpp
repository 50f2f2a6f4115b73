#include "game/world/city/buildings/building_state_events.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world/city/buildings/building_controller.h"

namespace world {

static const engine::Registered<BuildingStateChangeEvent> s_buildingStateChangeEvent;
static const engine::Registered<PropertyGroupSpawningEvent> s_propertyGroupSpawningEvent;

void IBuildingStateEvent::TriggerEvent(const BuildingController& controller) const {
    if (!IsDue(controller)) return;
    m_event.Raise();
    for (const AssetCall& call : m_assetCalls) call.Run();
}

void IBuildingStateEvent::Describe(engine::Fields& f) { f("Event", m_event)("AssetCalls", m_assetCalls); }

void BuildingStateChangeEvent::Describe(engine::Fields& f) {
    f("State", m_state, engine::FieldStyle::ByName);
    IBuildingStateEvent::Describe(f);
}

bool BuildingStateChangeEvent::IsDue(const BuildingController& controller) const { return controller.FSM().CurrentState() == m_state; }

bool PropertyGroupSpawningEvent::IsDue(const BuildingController& controller) const {
    const BuildingView& view = controller.View();
    return controller.FSM().CurrentState() == BuildingFSM::StatesEnum::Spawning && view.HasActiveView(0) &&
           view.NumberViewSceneObjects() > 0;
}

}  // namespace world
