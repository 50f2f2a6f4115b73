#pragma once

#include "engine/base/listeners.h"
#include "engine/scene/component.h"

namespace promo_play {

// Hosts the partner's sign-in page on a widget, and tells how the sign-in ended.
class ZendryAuthWebviewController : public engine::Component {
public:
    using AuthenticationResult = engine::Callback<bool>;

    // In place of an earlier one.
    void SetAuthenticationResultCallback(const AuthenticationResult& callback) { m_onAuthenticationResult = callback; }
    void ClearAuthenticationResultCallback() { m_onAuthenticationResult = {}; }

    void AuthenticationDone(bool success) const { m_onAuthenticationResult(success); }

private:
    AuthenticationResult m_onAuthenticationResult;
};

}  // namespace promo_play
