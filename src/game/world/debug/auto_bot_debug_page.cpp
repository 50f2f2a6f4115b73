/*
 * Connects the debug controls to the board's bot. Calls reach the bot through AutoBot(), which
 * finds or creates it on first use and subscribes to its change event. Controls and board looping
 * therefore follow that event, not the button press that led to it.
 */
#include "game/world/debug/auto_bot_debug_page.h"

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/ui/button.h"
#include "game/world/autobot/board_auto_bot.h"
#include "rules/board/board_info_service.h"

namespace world {

void BoardDebugButton::Describe(engine::Fields& f) { f("Button", Button); }

void BoardDebugButton::SetVisibility(bool visible) { Button->Object().SetActive(visible); }

void BoardDebugButton::SetState(bool on) {
    constexpr engine::Colour k_red{1, 0, 0, 1}, k_green{0, 1, 0, 1}, k_white{1, 1, 1, 1}, k_black{0, 0, 0, 1};
    Button->Object().Find<engine::Image>()->SetColour(on ? k_green : k_red);
    Button->Object().FindInChildren<engine::Label>()->SetColour(on ? k_black : k_white);
}

void AutoBotDebugPage::Describe(engine::Fields& f) {
    f("SliderLabel", m_sliderLabel)("AutoBotBtn", m_autoBotBtn)("AutoBotSubComponents", m_autoBotSubComponents);
}

BoardAutoBot& AutoBotDebugPage::AutoBot() {
    if (m_autoBot) return *m_autoBot;
    engine::Stage& stage = m_autoBotBtn.Button->Object().GetStage();
    const auto present = stage.Find<BoardAutoBot>();
    m_autoBot = present ? *present : BoardAutoBot::Create(stage);
    m_autoBot->OnEnabledChanged.Add(this, &AutoBotDebugPage::OnEnabledChanged);
    return *m_autoBot;
}

bool AutoBotDebugPage::IsAutoBotEnabled() { return AutoBot().IsEnabled(); }

void AutoBotDebugPage::EnableAutoBot() { AutoBot().SetEnabled(true); }

void AutoBotDebugPage::ToggleAutoBot() { AutoBot().SetEnabled(!IsAutoBotEnabled()); }

void AutoBotDebugPage::OnEnabledChanged(bool isEnabled) {
    ShowState(isEnabled);
    // ShouldLoopBoards is static, so the setting belongs to no single service object and lasts
    // until the bot's next change.
    board::BoardInfoService::ShouldLoopBoards = isEnabled;
}

void AutoBotDebugPage::OnAutoBotSliderChanged(float rolls) {
    // The cast drops the fraction: 12.9 becomes a limit of 12, and 0.9 becomes 0, which the label
    // shows as ∞.
    const int limit = static_cast<int>(rolls);
    AutoBot().TargetRolls = limit;
    m_sliderLabel->SetText(limit == 0 ? "∞" : std::to_string(limit));
}

void AutoBotDebugPage::SetUIVisibility(bool visible) {
    m_autoBotBtn.SetVisibility(visible);
    // This asks for the bot even when the switch is being hidden, so the first call creates a bot
    // if the stage has none. The sub-components follow the bot's state, not the visible argument.
    ShowState(IsAutoBotEnabled());
}

void AutoBotDebugPage::ShowState(bool isEnabled) {
    m_autoBotBtn.SetState(isEnabled);
    for (const auto& part : m_autoBotSubComponents) part->SetActive(isEnabled);
}

}  // namespace world
