/*
 * Connects a web view with the authenticator: OpenURL attaches the listeners and loads the page,
 * and what the page sends goes on to OnWebViewData. SetAuth must come before, or the page's
 * messages are dropped. The data listener also follows the component's being enabled and disabled.
 */
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"

#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"
#include "services/web_view/web_view_ui.h"

namespace promo_play {

static const engine::Registered<ZendryAuthWebviewController> s_authWebviewController;

void ZendryAuthWebviewController::SetAuth(ZendryAuthenticator& auth) { m_auth = auth; }

void ZendryAuthWebviewController::OpenURL(const std::string& url) {
    web_view::WebViewUI& view = WebViewUI();
    // Removing before adding keeps one registration for each listener, however often a page is
    // opened on the same view.
    view.onLoaded.Remove(this, &ZendryAuthWebviewController::OnLoaded);
    view.onLoaded.Add(this, &ZendryAuthWebviewController::OnLoaded);
    view.onError.Remove(this, &ZendryAuthWebviewController::OnError);
    view.onError.Add(this, &ZendryAuthWebviewController::OnError);
    // Connects the data callbacks again, as the end of the last sign-in has disconnected them.
    ConnectDataCallbacks();
    view.LoadURL(url, true);
}

void ZendryAuthWebviewController::ConnectDataCallbacks() {
    // Both OnEnabled and OpenURL come here, so an earlier registration is dropped first; otherwise
    // one message would arrive twice.
    DisconnectDataCallbacks();
    if (const auto view = Object().Find<web_view::WebViewUI>()) view->onData.Add(this, &ZendryAuthWebviewController::OnData);
}

void ZendryAuthWebviewController::DisconnectDataCallbacks() {
    if (const auto view = Object().Find<web_view::WebViewUI>()) view->onData.Remove(this, &ZendryAuthWebviewController::OnData);
}

// The object must have a web view here, whereas the data callbacks put up with its absence.
web_view::WebViewUI& ZendryAuthWebviewController::WebViewUI() const { return *Object().Find<web_view::WebViewUI>(); }

void ZendryAuthWebviewController::SetWebViewVisibility(bool visible) { WebViewUI().SetVisibility(visible); }

void ZendryAuthWebviewController::SetCanvas(engine::Canvas& canvas) { WebViewUI().SetCanvas(canvas); }

void ZendryAuthWebviewController::OnDestroyed() {
    // The authenticator's wait polls a flag that this clears, so its task goes on and, without a
    // code, returns false.
    if (m_auth) m_auth->StopWaitingForAuth();
}

void ZendryAuthWebviewController::OnLoaded(const std::string&) {
    WebViewUI().Show();
    // Only the first load shows the view; later pages of the same sign-in don't call Show again.
    WebViewUI().onLoaded.Remove(this, &ZendryAuthWebviewController::OnLoaded);
}

void ZendryAuthWebviewController::OnError(const std::string& error) {
    // An error doesn't end the sign-in, which goes on waiting for data.
    engine::WriteLog(engine::LogLevel::Warning, "Error from web view: " + error);
}

void ZendryAuthWebviewController::OnData(const std::string& data) {
    if (m_auth) m_auth->OnWebViewData(data);
}

}  // namespace promo_play
