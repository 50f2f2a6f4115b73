#pragma once

#include "engine/data/described.h"
#include "engine/ui/event_list.h"
#include "game/world/city/asset_call.h"
#include "game/world/city/buildings/building_fsm.h"

namespace world {

class BuildingController;

// Calls that a site's template asks for when the site enters a state: a sound, more traffic.
class IBuildingStateEvent : public engine::Described {
public:
    // Called at each entry of any state; makes the calls if they are due.
    void TriggerEvent(const BuildingController& controller) const;
    void Describe(engine::Fields& f) override;

private:
    virtual bool IsDue(const BuildingController& controller) const = 0;

    engine::EventList m_event;
    engine::List<AssetCall> m_assetCalls;
};

// An event that is due when the site enters one state.
class BuildingStateChangeEvent : public IBuildingStateEvent {
public:
    void Describe(engine::Fields& f) override;

private:
    bool IsDue(const BuildingController& controller) const override;

    BuildingFSM::StatesEnum m_state{};
};

// An event that is due when a site that stood already gains buildings.
class PropertyGroupSpawningEvent : public IBuildingStateEvent {
    bool IsDue(const BuildingController& controller) const override;
};

}  // namespace world
