#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace promo_play {
class ZendryAuthWebviewController;
}

namespace promo_play {

// A testers' popup round the partner's sign-in page. It closes when the sign-in has ended, well or not.
class ZendryAuthDebugPopupController : public engine::Component {
public:
    void OnClosePressed();
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void OnAuthenticationResult(bool) { OnClosePressed(); }

    engine::Ref<ZendryAuthWebviewController> m_webviewController;
};

}  // namespace promo_play
