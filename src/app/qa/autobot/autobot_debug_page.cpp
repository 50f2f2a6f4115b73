#include "app/qa/autobot/autobot_debug_page.h"

#include <fmt/core.h>

#include "app/qa/autobot/autobot_service.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/toggle.h"
#include "services/debug/debug_menu_service.h"

namespace qa {

static const engine::Registered<InactiveState> s_inactiveState;
static const engine::Registered<ActiveState> s_activeState;
static const engine::Registered<AutobotDebugPage> s_autobotDebugPage;

void AutobotDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("UnavailableState", m_unavailableState)("InactiveState", m_inactiveState)("ActiveState", m_activeState);
}

void AutobotDebugPage::OnPageOpened() {
    m_autobotService = foundation::ServiceManager::Get<AutobotService>();
    UpdatePageState();
    DebugMenuPage::OnPageOpened();
}

void AutobotDebugPage::UpdatePageState() {
    if (!m_autobotService || m_autobotService->Settings().actionMap.empty()) return SetState(PageState::Unavailable);
    SetState(m_autobotService->Enabled() ? PageState::Active : PageState::Inactive);
}

void AutobotDebugPage::SetState(PageState state) {
    m_unavailableState->SetActive(state == PageState::Unavailable);
    m_inactiveState->Object().SetActive(state == PageState::Inactive);
    m_activeState->Object().SetActive(state == PageState::Active);
    if (state == PageState::Inactive) m_inactiveState->Init(*m_autobotService, [this] { UpdatePageState(); });
    if (state == PageState::Active) m_activeState->Init(*m_autobotService, [this] { UpdatePageState(); });
}

void InactiveState::Describe(engine::Fields& f) {
    f("ShouldLog", m_shouldLog)("MinimiseTimings", m_minimiseTimings);
    f("Iterations", m_iterations)("IterationStartLevel", m_iterationStartLevel)("IterationEndLevel", m_iterationEndLevel);
    f("DelayBetweenMoves", m_delayBetweenMoves)("SelectedActionMap", m_selectedActionMap);
    f("Mode", m_mode)("ModeChoice", m_modeChoice)("ModeLabel", m_modeLabel);
    f("Description", m_description)("CurrentActionMap", m_currentActionMap)("StateTracker", m_stateTracker);
    f("StartAutobot", &InactiveState::StartAutobot);
}

void InactiveState::OnCreated() {
    m_mode->Changed().Add(this, &InactiveState::OnModeUpdated);
    m_shouldLog->Changed().Add(this, &InactiveState::OnShouldLogChanged);
    m_minimiseTimings->Changed().Add(this, &InactiveState::OnMinimiseTimingsChanged);
}

void InactiveState::Init(AutobotService& service, std::function<void()> onAutobotStateChanged) {
    m_autobotService = service;
    m_updatePageState = std::move(onAutobotStateChanged);
    m_shouldLog->SetOnSilently(service.Settings().shouldLog);
    m_minimiseTimings->SetOnSilently(service.Settings().minimiseTimings);
    InitSettingPanels();
}

void InactiveState::InitSettingPanels() {
    AutoBotSettings& settings = m_autobotService->Settings();
    const auto levels = static_cast<float>(m_autobotService->getlevelMax());
    const auto init = [](SettingPanel& panel, SettingPanel::Number number, auto& setting, std::function<void(float)> then = {}) {
        panel.Init(std::move(number), static_cast<float>(setting), [&setting, then = std::move(then)](float value) {
            setting = static_cast<std::remove_reference_t<decltype(setting)>>(value);
            if (then) then(value);
        });
    };
    init(*m_iterations, {"Iterations", true, 1, 1000}, settings.setIterations);
    init(*m_iterationStartLevel, {"StartLevel", true, 0, levels}, settings.iterationStartLevel, [this, &settings](float value) {
        if (settings.iterationEndLevel < settings.iterationStartLevel) m_iterationEndLevel->UpdateValue(value);
    });
    init(*m_iterationEndLevel, {"End Level", true, 0, levels}, settings.iterationEndLevel, [this, &settings](float value) {
        if (settings.iterationStartLevel > settings.iterationEndLevel) m_iterationStartLevel->UpdateValue(value);
    });
    init(*m_delayBetweenMoves, {"Delay Between Moves", false, 0.01f, 5}, settings.delayInSecondsBetweenActions);
    const auto lastMap = static_cast<float>(settings.actionMap.Count() - 1);
    init(*m_selectedActionMap, {"Selected Action Map", true, 0, lastMap}, settings.selectedActionMap, [this](float) { ShowSelectedMap(); });
    m_selectedActionMap->Object().SetActive(settings.actionMap.Count() > 1);
}

void InactiveState::ShowSelectedMap() {
    const ClientActionMap& map = m_autobotService->Settings().GetSelectedMap();
    m_currentActionMap->SetText(map.id);
    m_description->SetText(map.description);
    for (const auto& panel : {m_iterations, m_iterationStartLevel, m_iterationEndLevel}) panel->Object().SetActive(map.canUpdateLevels);
    UpdateModeOptions();
}

void InactiveState::UpdateModeOptions() {
    const AutoBotSettings& settings = m_autobotService->Settings();
    engine::List<std::string> modes;
    for (const auto& [mode, action] : settings.GetSelectedMap().modeToActionMap) modes.Add(engine::EnumName(mode));
    const int chosen = std::max(0, modes.IndexOf(engine::EnumName(settings.mode)));
    m_modeChoice->SetActive(modes.Count() > 1);
    m_mode->SetOptions(std::move(modes));
    m_mode->SetValueSilently(chosen);
    OnModeUpdated(chosen);
}

void InactiveState::OnModeUpdated(int option) {
    const std::string& name = m_mode->Options()[static_cast<std::size_t>(option)];
    m_autobotService->Settings().mode = engine::ParseEnum<AutobotGameplayMode>(name).value();
    m_modeLabel->SetText("Mode: " + name);
}

void InactiveState::OnShouldLogChanged(bool isOn) { m_autobotService->Settings().shouldLog = isOn; }
void InactiveState::OnMinimiseTimingsChanged(bool isOn) { m_autobotService->Settings().minimiseTimings = isOn; }

void InactiveState::StartAutobot() {
    engine::Stage& stage = Object().GetStage();
    m_autobotService->Start();
    m_updatePageState();
    foundation::ServiceManager::Get<debug::DebugMenuService>()->CloseDebugMenu();
    stage.KeepAcrossLoads(stage.Create(*m_stateTracker));
}

void ActiveState::Describe(engine::Fields& f) {
    f("SelectedActionMap", m_selectedActionMap)("Mode", m_mode)("LoggingEnabled", m_loggingEnabled);
    f("NumIterations", m_numIterations)("StartLevel", m_startLevel)("EndLevel", m_endLevel);
    f("SecondsBetweenActions", m_secondsBetweenActions)("StopAutobot", &ActiveState::StopAutobot);
}

void ActiveState::Init(AutobotService& service, std::function<void()> updatePageState) {
    m_autobotService = service;
    m_updatePageState = std::move(updatePageState);
    const AutoBotSettings& settings = service.Settings();
    m_selectedActionMap->SetText("Selected Map: " + settings.GetSelectedMap().id);
    m_mode->SetText("Mode: " + engine::EnumName(settings.mode));
    m_loggingEnabled->SetText(fmt::format("logging Enabled: {}", settings.shouldLog ? "True" : "False"));
    m_numIterations->SetText(fmt::format("Iterations: {}", settings.setIterations));
    m_startLevel->SetText(fmt::format("Start Level: {}", settings.iterationStartLevel));
    m_endLevel->SetText(fmt::format("End Level: {}", settings.iterationEndLevel));
    m_secondsBetweenActions->SetText(fmt::format("{:.1f}s between actions", settings.delayInSecondsBetweenActions));
}

void ActiveState::StopAutobot() {
    m_autobotService->Stop();
    m_updatePageState();
}

}  // namespace qa
