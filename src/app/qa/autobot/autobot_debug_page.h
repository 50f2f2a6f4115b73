#pragma once

#include <functional>
#include <memory>

#include "app/qa/autobot/setting_panel.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Dropdown;
class Toggle;
}  // namespace engine

namespace qa {

class AutobotService;

// Shows the level bot's settings while it is stopped, and starts it.
class InactiveState : public engine::Component {
public:
    void Init(AutobotService& service, std::function<void()> onAutobotStateChanged);
    void StartAutobot();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void InitSettingPanels();
    void ShowSelectedMap();
    void UpdateModeOptions();
    void OnModeUpdated(int option);
    void OnShouldLogChanged(bool isOn);
    void OnMinimiseTimingsChanged(bool isOn);

    engine::Ref<engine::Toggle> m_shouldLog, m_minimiseTimings;
    engine::Ref<SettingPanel> m_iterations, m_iterationStartLevel, m_iterationEndLevel, m_delayBetweenMoves, m_selectedActionMap;
    engine::Ref<engine::Dropdown> m_mode;
    engine::Ref<engine::SceneObject> m_modeChoice;  // the dropdown for the mode, with its label
    engine::Ref<engine::Label> m_description, m_currentActionMap, m_modeLabel;
    engine::Shared<engine::Template> m_stateTracker;
    engine::Maybe<AutobotService> m_autobotService;
    std::function<void()> m_updatePageState;
};

// Shows what the level bot is about while it runs, and stops it.
class ActiveState : public engine::Component {
public:
    void Init(AutobotService& service, std::function<void()> updatePageState);
    void StopAutobot();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_selectedActionMap, m_mode, m_loggingEnabled;
    engine::Ref<engine::Label> m_numIterations, m_startLevel, m_endLevel, m_secondsBetweenActions;
    engine::Maybe<AutobotService> m_autobotService;
    std::function<void()> m_updatePageState;
};

// Starts and stops the bot that plays levels.
class AutobotDebugPage : public debug::DebugMenuPage {
public:
    enum class PageState { Inactive, Active, Unavailable };

    void OnPageOpened() override;

    void Describe(engine::Fields& f) override;

private:
    void UpdatePageState();
    void SetState(PageState state);

    engine::Maybe<AutobotService> m_autobotService;
    engine::Ref<engine::SceneObject> m_unavailableState;
    engine::Ref<InactiveState> m_inactiveState;
    engine::Ref<ActiveState> m_activeState;
};

}  // namespace qa
