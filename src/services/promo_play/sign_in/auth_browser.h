#pragma once

#include <optional>
#include <stop_token>
#include <string>

#include "engine/base/task.h"
#include "services/promo_play/sign_in/sign_in_platform.h"

namespace engine {
class Screen;
}

namespace promo_play {

struct ZendrySignInContext;

// Shows the sign-in page for one attempt: in the phone's tab over the game where there is one, else in the player's browser.
class QuorvelAndroidAuthBrowser : public engine::Living {
public:
    // A resumed attempt shows nothing: its answer is the link that opened the game.
    QuorvelAndroidAuthBrowser(const ZendrySignInContext& context, bool useCachedAuthentication, bool forceExternalBrowserLogin)
        : m_context(context), m_useCachedAuthentication(useCachedAuthentication), m_forceExternalBrowserLogin(forceExternalBrowserLogin) {}
    // Closes the tab if it is still open.
    ~QuorvelAndroidAuthBrowser() override;

    // Where the page led to; none when the browser failed or was closed. It may never end: whoever waits sets the limit.
    engine::Task<std::optional<std::string>> StartAsync(std::string loginUrl);

private:
    void OnDeepLink(const std::string& link);

    const ZendrySignInContext& m_context;
    const bool m_useCachedAuthentication, m_forceExternalBrowserLogin;
    engine::TaskSource<std::string> m_deepLink;
    std::stop_source m_ended;
};

// This machine's own browser.
class EngineSystemBrowser : public ISystemBrowser {
public:
    explicit EngineSystemBrowser(const engine::Screen& screen) : m_screen(screen) {}

    bool OpenPage(const std::string& url) override;

private:
    const engine::Screen& m_screen;
};

}  // namespace promo_play
