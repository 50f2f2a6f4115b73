#pragma once

#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/world_flow_bases.h"
#include "game/world_ui/shards/reward_card_info_popup.h"
#include "services/events/event.h"

namespace events {

class FMTitledEventPopup;

// Base of the views of all timed popups.
class FVPopupWithTimer : public world::FVWorldBase {
public:
    static constexpr const char* k_eventEndingLocKey = "Info[Event_Ended]";
    // what a popup says when the event's time is up, in place of calling the player to go on
    static constexpr const char* k_eventOverLocKey = "Info[Event_Over]";

    explicit FVPopupWithTimer(FMTitledEventPopup& mono);

    void SetEndTimeProvider(std::shared_ptr<const IEndTimeProvider> provider) { m_endTimeProvider = std::move(provider); }

protected:
    engine::TimeSpan GetTimeRemaining() const;
    std::string BuildTimeString(engine::TimeSpan remaining) const;
    void RefreshTimerLabel();
    // Whether the time is up, by what the timer shows. OnTimeUpChanged is called when that changes while the popup is open.
    bool IsTimeUp() const { return m_shownSeconds == k_timeUp; }
    virtual void OnTimeUpChanged() {}
    std::string OverText() const;
    bool IsAnythingToWin() const;  // whether winning levels brings anything now
    // The text that calls the player to win levels, or tells why he can't earn anything by it now.
    std::string CallToWin(const std::string& call) const;

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateUpdate_Presented() override;
    void StateUpdate_Interactive() override;
    void StateUpdate_Backgrounding() override;

private:
    static constexpr std::int64_t k_timeUp = -1;

    const engine::Ref<FMTitledEventPopup> m_timedMono;
    std::shared_ptr<const IEndTimeProvider> m_endTimeProvider;
    std::optional<std::int64_t> m_shownSeconds;
};

// Base of the flow states that show an event. The state holds the event, and leaves when that is withdrawn. A tap on a pouch opens what
// tells about it.
template <class EventType>
class FSEventPopup : public world::FSWorldBase {
public:
    FSEventPopup(world::WorldSceneServices& services, EventType& event) : FSWorldBase(services), m_event(Hold(event)) {}

protected:
    void StateUpdate_Active() override {
        if (m_event->IsReleased()) {
            Stack()->Pop();
        } else {
            FSWorldBase::StateUpdate_Active();
        }
    }
    ProcessResult ProcessMessage(const IFlowMessage& message) override {
        const auto info = world_ui::RewardCardInfoPopupCreator::TryCreateRewardCardInfoPopup(message, m_services);
        if (!info) return FSWorldBase::ProcessMessage(message);
        Stack()->Push(*info);
        return ProcessResult::OK_ActionedExclusive;
    }
    // What the player has done here may have ended the event. Its medallion goes then before he sees the HUD again.
    void StateExit_Detaching() override {
        FSWorldBase::StateExit_Detaching();
        m_services.gameBrisaEventService->RequestNextUpdate();
    }

    const std::shared_ptr<EventType> m_event;
};

}  // namespace events
