/*
 * Closes a testers' popup when the player presses its button or when the web view controller
 * reports any result; both ways end in destroying the popup's object.
 */
#include "services/promo_play/sign_in/zendry_auth_debug_popup_controller.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"

namespace promo_play {

static const engine::Registered<ZendryAuthDebugPopupController> s_authDebugPopup;

void ZendryAuthDebugPopupController::Describe(engine::Fields& f) {
    f("WebviewController", m_webviewController)("OnClosePressed", &ZendryAuthDebugPopupController::OnClosePressed);
}

void ZendryAuthDebugPopupController::OnStarted() {
    m_webviewController->SetAuthenticationResultCallback({this, &ZendryAuthDebugPopupController::OnAuthenticationResult});
}

void ZendryAuthDebugPopupController::OnDestroyed() {
    // The web view controller may already be gone when the popup is torn down, so the reference is
    // checked before it is used.
    if (m_webviewController) m_webviewController->ClearAuthenticationResultCallback();
}

void ZendryAuthDebugPopupController::OnClosePressed() { Object().Destroy(); }

}  // namespace promo_play
