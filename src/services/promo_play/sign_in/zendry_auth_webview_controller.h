#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
}

namespace web_view {
class WebViewUI;
}

namespace promo_play {

class ZendryAuthenticator;

// Hosts the partner's sign-in page in the web view of its object, and tells how the sign-in ended. Destroying it ends a
// sign-in that still waits.
class ZendryAuthWebviewController : public engine::Component {
public:
    using AuthenticationResult = engine::Callback<bool>;

    // Sets who hears what the page says.
    void SetAuth(ZendryAuthenticator& auth);
    // Opens a page as a stranger would, without cookies. The view shows once the page is there.
    void OpenURL(const std::string& url);
    void ConnectDataCallbacks();
    void DisconnectDataCallbacks();

    web_view::WebViewUI& WebViewUI() const;
    void SetWebViewVisibility(bool visible);
    void SetCanvas(engine::Canvas& canvas);

    // Sets who hears the result, in place of an earlier one.
    void SetAuthenticationResultCallback(const AuthenticationResult& callback) { m_onAuthenticationResult = callback; }
    void ClearAuthenticationResultCallback() { m_onAuthenticationResult = {}; }
    void AuthenticationDone(bool success) const { m_onAuthenticationResult(success); }

protected:
    void OnEnabled() override { ConnectDataCallbacks(); }
    void OnDisabled() override { DisconnectDataCallbacks(); }
    void OnDestroyed() override;

private:
    void OnLoaded(const std::string& url);
    void OnError(const std::string& error);
    void OnData(const std::string& data);

    engine::Ref<ZendryAuthenticator> m_auth;
    AuthenticationResult m_onAuthenticationResult;
};

}  // namespace promo_play
