#include "game/events/debug/event_data_reset_page.h"

#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/events/core/event_contracts.h"
#include "kit/debug/menu_note.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/account/game_account_service.h"
#include "services/events/event_service.h"

namespace events {

static const engine::Registered<EventDataResetButton> s_eventDataResetButton;
static const engine::Registered<EventDataResetDebugPage> s_eventDataResetPage;

void EventDataResetButton::Describe(engine::Fields& f) {
    f("TypeLabel", m_typeLabel)("IdLabel", m_idLabel)("StateLabel", m_stateLabel)("OnResetPressed", &EventDataResetButton::OnResetPressed);
}

void EventDataResetButton::SetType(const std::string& text) { m_typeLabel->SetText(text); }
void EventDataResetButton::SetId(const std::string& text) { m_idLabel->SetText(text); }
void EventDataResetButton::SetState(const std::string& text) { m_stateLabel->SetText(text); }

void EventDataResetButton::OnResetPressed() {
    if (OnResetPressedAction) OnResetPressedAction();
}

void EventDataResetDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("NoEvent", m_noEvent)("ButtonsRoot", m_buttonsRoot)("ButtonTemplate", m_buttonTemplate);
}

void EventDataResetDebugPage::OnPageOpened() {
    DebugMenuPage::OnPageOpened();
    m_trackedObjects.Clear();
    const auto& events = foundation::ServiceManager::Get<EventService>()->GetAllEvents();
    m_noEvent->SetActive(events.empty());
    for (const auto& [id, event] : events) {
        auto& row = *m_trackedObjects.Create(*m_buttonTemplate, *m_buttonsRoot).Find<EventDataResetButton>();
        const Event& shown = *event;
        row.SetType(engine::FullTypeName(typeid(shown)));
        row.SetId(id);
        row.SetState(shown.CurrentState() ? shown.CurrentState()->Id : "");
        row.OnResetPressedAction = [this, event = engine::Ref(*event)] {
            ResetDataForEvent(*event);
            debug::MenuNote::Show(Object().GetStage(), "It begins anew when the game is started again.");
        };
    }
}

void EventDataResetDebugPage::OnPageClosed() {
    DebugMenuPage::OnPageClosed();
    m_trackedObjects.Clear();
}

void EventDataResetDebugPage::ResetDataForEvent(Event& event) {
    event.GetSavedDataOfType<SavedDataNotificationInbox>() = {};
    event.GetSavedDataOfType<SavedDataCompletedGoal>() = {};
    event.GetSavedDataOfType<SavedDataRewards>() = {};
    event.GetSavedDataOfType<SavedDataCollectedItems>() = {};
    event.GetSavedDataOfType<SavedDataRaceLeaderboard>() = {};
    event.GetSavedDataOfType<SavedDataTeamLeaderboard>() = {};
    event.Progress().RestartSequences();
    if (auto* const extra = dynamic_cast<IExtraSaveDataReset*>(&event)) extra->ResetExtraSaveData();
    const auto accounts = framework::AppMono::Service<account::GameAccountService>();
    accounts->Account().SaveEverywhere();
}

}  // namespace events
