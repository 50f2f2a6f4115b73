#pragma once

#include <glm/vec2.hpp>

#include "game/events/dig/minigame_dig_event.h"
#include "game/events/ui/titled_event_popup.h"

namespace analytics {
enum class EventInteractionContext;
}

namespace events {

// What the screens of a dig have in common: analytics hear when one is closed or covered.
class FSMinigameDigPopup : public FSTitledEventPopup<MinigameDigEvent> {
protected:
    FSMinigameDigPopup(world::WorldSceneServices& services, MinigameDigEvent& event, analytics::EventInteractionContext closingContext)
        : FSTitledEventPopup(services, event), m_closingContext(closingContext) {}

    void FireInteraction(std::string outcome = {});
    void StateEntry_Backgrounding() override;
    void StateEntry_Detaching() override;

private:
    const analytics::EventInteractionContext m_closingContext;
};

// The screen on which the player digs.
class FSMinigameDigMainPopup : public framework::Screen<FSMinigameDigPopup, framework::LoadedWhenNeeded<class FMMinigameDigMainPopup>,
                                                        class FVMinigameDigMainPopup> {
public:
    FSMinigameDigMainPopup(world::WorldSceneServices& services, MinigameDigEvent& minigameDigEvent);

    // Digs what is left of the stage, for free.
    void DebugCompleteStage();

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "EventMedallion"; }
    std::unique_ptr<analytics::FlowStateAnalyticsSignalBuilder> CreateAnalyticsSignalBuilder(framework::SignalService& signals) override;

    void StateEntry_Attaching() override;
    void StateEntry_Attached() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    // Begins the player's last chance, if the event is over. Its time may also run out while he digs.
    void TakeLastChance();
    void HandleCoverRemovalAtIndex(int index);
    void ShowPouchOfCompletedStage();
};

class FSMinigameDigInfoPopup
    : public framework::Screen<framework::Closable<FSMinigameDigPopup>, framework::LoadedWhenNeeded<class FMMinigameDigInfoPopup>> {
public:
    FSMinigameDigInfoPopup(world::WorldSceneServices& services, MinigameDigEvent& minigameDigEvent);
};

}  // namespace events
