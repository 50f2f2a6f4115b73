/*
 * Shows requested text boxes one after another on the current canvas. A request first becomes
 * m_pending; PresentPending makes it m_active and fills the box of its style. If another box is
 * active, that one is dismissed first, and OnDismissed then presents the one that waits. The box
 * reports through OnPresented and OnDismissed, which drive the state.
 */
#include "game/tutorial/highlighting/guides/ftue_text_box_service.h"

#include "engine/draw/pictures/sprite.h"
#include "game/tutorial/highlighting/guides/ftue_text_box_mono.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "kit/foundation/log_utils.h"

namespace tutorial {

void FTUETextBoxService::RequestTextBox(RequestPtr request) {
    if (m_pending) {
        foundation::LogUtils::ErrorLog("Requested TextBox " + request->TextOrLocalisationKey + " while TextBox " +
                                       m_pending->TextOrLocalisationKey + " is still pending");
    }
    // The newer request wins even after the error; the one that waited is dropped without having
    // been shown.
    m_pending = std::move(request);
    const std::string& character = m_pending->CharacterKey;
    // The portrait is loaded only here. If that fails, later updates don't try again.
    m_pendingPortrait = character.empty() ? nullptr : m_portraits.LoadAsset<engine::Sprite>(GetSpritePath(character));
    if (!character.empty() && !m_pendingPortrait) {
        foundation::LogUtils::WarningLog("Failed to load sprite for character " + character + " style " + m_pending->StyleKey);
    }
    TryPresentPending();
}

void FTUETextBoxService::RemoveTextBox(const RequestPtr& request) {
    if (request == m_pending) {
        m_pending = nullptr;
    } else if (request == m_active) {
        DismissActive();
    }
}

void FTUETextBoxService::OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono> canvas) {
    m_canvas = canvas;
    // Resetting a box doesn't call back, so the state that OnDismissed would have left is set by
    // hand.
    m_state = TextBoxStateEnum::Dismissed;
    m_isDismissPending = false;
    m_active = m_pending = nullptr;
    if (m_activeBox) m_activeBox->Reset();
    if (canvas) canvas->ResetTextBoxes();
}

void FTUETextBoxService::TryPresentPending() {
    if (!m_canvas || !m_pending || (!m_pending->CharacterKey.empty() && !m_pendingPortrait)) return;
    // Update repeats this each frame while a box waits, which is harmless, as DismissActive
    // ignores a box that is already leaving.
    m_active ? DismissActive() : PresentPending();
}

void FTUETextBoxService::PresentPending() {
    m_active = std::exchange(m_pending, nullptr);
    // Set before Present, because an instant box calls OnPresented from within it and this line
    // would then overwrite Presented.
    m_state = TextBoxStateEnum::Presenting;
    m_renderModeToRestore = m_canvas->Canvas->Space();
    if (m_active->CanvasRenderMode) m_canvas->Canvas->SetSpace(*m_active->CanvasRenderMode);

    m_activeBox = m_canvas->GetTextBoxWithStyle(m_active->StyleKey);
    m_activeBox->SetText(m_active->TextOrLocalisationKey, m_active->ControllerTextOrLocalisationKey, m_active->TextIsDynamic);
    m_activeBox->SetCharacterSprite(std::exchange(m_pendingPortrait, nullptr));
    m_activeBox->SetPosition(m_active->Position);
    m_activeBox->ShowPrompt(m_active->ShowPrompt);
    m_activeBox->Present([this] { OnPresented(); });
}

void FTUETextBoxService::OnPresented() {
    m_state = TextBoxStateEnum::Presented;
    if (std::exchange(m_isDismissPending, false)) DismissActive();
}

void FTUETextBoxService::DismissActive() {
    // A box that is still coming in is remembered and dismissed by OnPresented. If B is requested
    // while A comes in, A finishes its entrance, leaves, and then B appears.
    if (m_state == TextBoxStateEnum::Presenting) m_isDismissPending = true;
    if (m_state != TextBoxStateEnum::Presented) return;
    m_state = TextBoxStateEnum::Dismissing;
    if (!m_activeBox) return OnDismissed();  // the box has been destroyed with its scene
    m_activeBox->Dismiss([this] { OnDismissed(); });
}

void FTUETextBoxService::OnDismissed() {
    m_state = TextBoxStateEnum::Dismissed;
    m_portraits.ReleaseAssets();  // doesn't take the portrait from a box that waits, which holds its own
    if (std::exchange(m_active, nullptr)->CanvasRenderMode && m_canvas->Canvas) m_canvas->Canvas->SetSpace(m_renderModeToRestore);
    // Comes last, once the active request is cleared and the canvas has its space back; otherwise
    // the next box would record the changed space as the one to restore.
    TryPresentPending();
}

}  // namespace tutorial
