#pragma once

#include <functional>

#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "services/events/event.h"

namespace events {

// One event, with a button that resets it.
class EventDataResetButton : public engine::Component {
public:
    std::function<void()> OnResetPressedAction;

    void SetType(const std::string& text);
    void SetId(const std::string& text);
    void SetState(const std::string& text);
    void OnResetPressed();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_typeLabel, m_idLabel, m_stateLabel;
};

// Lists all events, and lets the tester reset the player's progress in each. An event that was reset stays in its state until the
// game starts again.
class EventDataResetDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

    static void ResetDataForEvent(Event& event);

private:
    engine::Ref<engine::SceneObject> m_noEvent, m_buttonsRoot;
    engine::Shared<engine::Template> m_buttonTemplate;
    debug::CreatedRows m_trackedObjects;
};

}  // namespace events
