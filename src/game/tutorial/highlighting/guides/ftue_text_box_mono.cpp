/*
 * Fills a text box with its text and portrait, and brings it in and out either at once or with
 * animations. The instant box calls back before Present or Dismiss returns. The animated one
 * starts an animation, and OnUpdate waits for its end to move the state on and call back. Callers
 * must therefore be ready for both timings.
 */
#include "game/tutorial/highlighting/guides/ftue_text_box_mono.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace tutorial {

static const engine::Registered<FTUEInstantTextBoxMono> s_instantTextBox;
static const engine::Registered<FTUEAnimatedTextBoxMono> s_animatedTextBox;

static void CallOnce(FTUETextBoxMono::Callback& owed) {
    // The callback is taken out before it runs, so one that presents or dismisses the box again
    // can store a new callback in the same place.
    if (const auto callback = std::exchange(owed, {})) callback();
}

void FTUETextBoxMono::SetText(const std::string& text, std::string controllerText, bool dynamic) {
    m_controllerText = std::move(controllerText);
    m_textLabel->SetDynamic(dynamic);
    // An empty text goes the way of a dynamic one and isn't looked up as a key.
    if (dynamic || text.empty()) {
        m_textLabel->SetLocalisedKey("");
        m_textLabel->SetText(text);
    } else {
        m_textLabel->LocaliseWithKey(text);
    }
}

void FTUETextBoxMono::SetCharacterSprite(std::shared_ptr<engine::Sprite> sprite) {
    if (!m_characterImage) return;
    // The test has to precede the move, which may leave the pointer null. A box without a portrait
    // hides its image.
    m_characterImage->SetEnabled(sprite != nullptr);
    m_characterImage->SetSprite(std::move(sprite));
}

void FTUETextBoxMono::SetPosition(glm::vec2 position) { HighlightingUIUtils::SetPivotAndAnchors(Object(), position); }

void FTUETextBoxMono::ShowPrompt(bool show) {
    if (m_prompt) m_prompt->SetActive(show);
}

void FTUETextBoxMono::Describe(engine::Fields& f) {
    f("Style", m_style)("TextLabel", m_textLabel)("CharacterImage", m_characterImage)("Prompt", m_prompt);
}

void FTUEInstantTextBoxMono::Present(Callback onPresented) {
    Object().SetActive(true);
    CallOnce(onPresented);
}

void FTUEInstantTextBoxMono::Dismiss(Callback onDismissed) {
    Reset();
    CallOnce(onDismissed);
}

void FTUEInstantTextBoxMono::Reset() { Object().SetActive(false); }

void FTUEAnimatedTextBoxMono::Present(Callback onPresented) {
    m_state = StateEnum::Presenting;
    m_onPresented = std::move(onPresented);
    Object().SetActive(true);
    m_animation->GoToState(m_presentState);
}

void FTUEAnimatedTextBoxMono::Dismiss(Callback onDismissed) {
    // A box that isn't showing has no animation to wait for, so the caller is answered at once.
    if (m_state == StateEnum::Dismissed) return CallOnce(onDismissed);
    if (m_state == StateEnum::Presenting) CallOnce(m_onPresented);
    m_state = StateEnum::Dismissing;
    m_onDismissed = std::move(onDismissed);
    m_animation->GoToState(m_dismissState);
}

void FTUEAnimatedTextBoxMono::Reset() {
    // Calls neither callback; whoever resets a box must not wait for one.
    m_state = StateEnum::Dismissed;
    Object().SetActive(false);
}

void FTUEAnimatedTextBoxMono::OnUpdate() {
    // Once presented, the box may well stop playing its idle animation; neither branch below
    // applies then.
    if (m_animation->IsPlaying()) return;
    if (m_state == StateEnum::Dismissing) {
        // Hides the box before calling back, since the callback may present it again and hiding it
        // afterwards would undo that.
        Reset();
        CallOnce(m_onDismissed);
    } else if (m_state == StateEnum::Presenting) {
        // The state and the idle animation are set before the callback, which may dismiss the box
        // on the spot. In the other order, the idle animation would replace the dismissing one.
        m_state = StateEnum::Presented;
        // A blank name means that the box has no idle animation.
        if (!engine::Trim(m_idleState).empty()) m_animation->GoToState(m_idleState);
        CallOnce(m_onPresented);
    }
}

void FTUEAnimatedTextBoxMono::Describe(engine::Fields& f) {
    FTUETextBoxMono::Describe(f);
    f("Animation", m_animation)("PresentState", m_presentState)("IdleState", m_idleState)("DismissState", m_dismissState);
}

}  // namespace tutorial
