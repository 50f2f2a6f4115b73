/*
 * Update works in two states, both on unscaled time. While the keypad is closed, it measures how
 * long the gesture is held and decides when that ends; while it is open, a single timer first
 * drops the typed text and later closes the keypad. Each key press arrives in OnPanelInput, which
 * restarts that timer and offers the whole text so far to the registered listeners.
 */
#include "kit/debug/secret_input/secret_input_service.h"

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/secret_input/secret_code_listener.h"
#include "kit/debug/secret_input/secret_input_panel_mono.h"

namespace debug {

namespace {

// Times in seconds.
constexpr float k_minTouchTimeRequiredToShowInputPanel = 2;
// A longer hold opens nothing: letting go after 3 seconds brings the keypad, after 5 it doesn't.
constexpr float k_maxTouchTimeRequiredToShowInputPanel = 4;
constexpr float k_panelEntryResetTime = 2;
constexpr float k_panelHideTime = 6;  // from the reset of the entry until the keypad goes

constexpr float k_cornerShare = 0.1f;

}  // namespace

void SecretInputService::AddSecretCodeListener(SecretCodeListener& listener) {
    if (!m_codes.Contains(listener)) m_codes.Add(listener);
}

void SecretInputService::RemoveSecretCodeListener(SecretCodeListener& listener) { m_codes.Remove(listener); }

bool SecretInputService::TouchCombinationToShowInputPanelIsActive() const {
    const auto& touches = m_engine.GetInput().Touches();
    // A third finger ends the hold just as letting go does.
    if (touches.size() != 2) return false;
    bool isLowerLeftHeld = false, isUpperRightHeld = false;
    for (const engine::Touch& touch : touches) {
        // As a share of the screen, so that the corners grow with it: at a width of 1000 pixels, x
        // is left below 100 and right above 900.
        const glm::vec2 place = touch.position / glm::vec2(m_engine.GetScreen().Size());
        isLowerLeftHeld |= place.x < k_cornerShare && place.y < k_cornerShare;
        isUpperRightHeld |= place.x > 1 - k_cornerShare && place.y > 1 - k_cornerShare;
    }
    return isLowerLeftHeld && isUpperRightHeld;
}

void SecretInputService::Update() {
    const float seconds = m_engine.Time().UnscaledDelta();
    if (m_inputPanelShown) return UpdateOpenPanel(seconds);
    if (!m_inputPanelAllowed) return;
    if (TouchCombinationToShowInputPanelIsActive() || m_engine.GetInput().IsKeyHeld(engine::Key('p'))) {
        m_showInputPanelTimer += seconds;
        return;
    }
    // Reached in frames without the gesture, so a hold is judged once, in the first frame after
    // it. The timer goes back to 0 here, and without a preceding hold the next line returns.
    const float held = std::exchange(m_showInputPanelTimer, 0.f);
    if (held < k_minTouchTimeRequiredToShowInputPanel || held > k_maxTouchTimeRequiredToShowInputPanel) return;
    EnableInputPanel(true);
    m_panelEntryResetTimer = 0;
}

void SecretInputService::UpdateOpenPanel(float seconds) {
    const float before = std::exchange(m_panelEntryResetTimer, m_panelEntryResetTimer - seconds);
    if (before > 0 && m_panelEntryResetTimer < 0) ResetCodeString();
    // A key press sets the timer to 2, so the keypad goes about 8 seconds after the last key. One
    // on which nothing is typed starts at 0 and goes after about 6.
    if (m_panelEntryResetTimer < -k_panelHideTime) EnableInputPanel(false);
}

void SecretInputService::EnableInputPanel(bool enable) {
    if (m_inputPanelShown == enable) return;
    if (!enable) {
        m_inputPanelShown = false;
        // destroys the keypad at once, as another of its keys may have been hit in this frame, too
        if (m_panelObject) m_panelObject->DestroyNow();
        return;
    }
    const auto original = m_engine.GetAssets().Load<engine::Template>(k_panelTemplateResourcesPath);
    // Without the template m_inputPanelShown stays false, so the next gesture tries again.
    if (!original) return;
    engine::Stage& stage = m_engine.GetStage();
    m_panelObject = stage.Create(*original);
    stage.KeepAcrossLoads(*m_panelObject);
    m_panelObject->FindInChildren<SecretInputPanelMono>()->OnInputEvent.Add(this, &SecretInputService::OnPanelInput);
    ResetCodeString();
    m_inputPanelShown = true;
}

void SecretInputService::OnPanelInput(const std::string& input) {
    m_panelEntryResetTimer = k_panelEntryResetTime;
    m_codeString += input;
    bool hasActivated = false;
    // Goes through a copy, as a listener's reaction may add or remove codes. The |= doesn't stop
    // at the first match, so two listeners with the same code are both activated.
    for (const auto& listener : engine::List(m_codes)) hasActivated |= listener && listener->OnCodeInputChanged(m_codeString);
    if (hasActivated) EnableInputPanel(false);
}

}  // namespace debug
