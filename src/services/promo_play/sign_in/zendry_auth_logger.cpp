/*
 * Fits the partner's sign-in into the backend's interface for social logins. Login first tries to
 * refresh the tokens unseen, and only if that fails makes a popup and lets the authenticator sign
 * the player in.
 */
#include "services/promo_play/sign_in/zendry_auth_logger.h"

#include "engine/base/waits.h"
#include "engine/scene/scene_object.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"

namespace promo_play {

void ZendryAuthLogger::RegisterWebviewController(ZendryAuthWebviewController& controller) {
    m_webViewController = controller;
    m_authenticator.SetWebViewController(controller);
}

engine::Task<> ZendryAuthLogger::Init() { return engine::CompletedTask(); }

engine::Task<backend::LoginResult> ZendryAuthLogger::Login() {
    if (co_await m_authenticator.RefreshTokens() == TokenRenewal::Renewed) co_return backend::LoginResult::Success;

    if (const auto popup = CreatePopupDelegate ? CreatePopupDelegate() : nullptr) {
        // A popup without such a controller changes nothing: the authenticator keeps the one it
        // had, if any.
        if (const auto controller = popup->FindInChildren<ZendryAuthWebviewController>()) RegisterWebviewController(*controller);
    }
    const bool success = co_await m_authenticator.Authenticate();
    // Checked again, as the controller may have gone during the sign-in.
    if (m_webViewController) m_webViewController->AuthenticationDone(success);
    co_return success ? backend::LoginResult::Success : backend::LoginResult::Cancelled;
}

}  // namespace promo_play
