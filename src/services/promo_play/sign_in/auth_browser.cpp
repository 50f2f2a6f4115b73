/*
 * Gets the link that ends a sign-in, by one of three routes. A resumed attempt takes the link
 * already held by the input; otherwise the tab is used if supported and not overruled, and the
 * system browser if not. The last route waits until OnDeepLink completes m_deepLink.
 */
#include "services/promo_play/sign_in/auth_browser.h"

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace promo_play {

static void LogBrowser(const char* text) { engine::WriteLog(engine::LogLevel::Info, std::string("[QuorvelAndroidAuthBrowser] - ") + text); }

QuorvelAndroidAuthBrowser::~QuorvelAndroidAuthBrowser() {
    // Comes first because request_stop runs the token's callbacks at once, and they should find
    // this object already marked dead.
    MarkDead();
    m_ended.request_stop();
}

engine::Task<std::optional<std::string>> QuorvelAndroidAuthBrowser::StartAsync(std::string loginUrl) {
    if (m_useCachedAuthentication) co_return m_context.input.DeepLink();

    if (!m_forceExternalBrowserLogin && m_context.authBrowser && m_context.authBrowser->IsAuthBrowserSupported()) {
        LogBrowser("Using openAuthBrowser");
        const std::string& callback = m_context.configuration.authCallbackUrl;
        const auto redirect =
            co_await m_context.authBrowser->OpenAuthBrowser(loginUrl, callback.substr(0, callback.find(':')), m_ended.get_token());
        LogBrowser(redirect ? "OnAuthBrowserSuccess: " : "OnAuthBrowserFailed");
        co_return redirect;
    }

    LogBrowser("Using the system browser");
    // Subscribed before the page opens, so that a quick answer isn't missed.
    m_context.input.DeepLinkOpened().Add(this, &QuorvelAndroidAuthBrowser::OnDeepLink);
    if (!m_context.systemBrowser.OpenPage(loginUrl)) co_return std::nullopt;
    co_return co_await m_deepLink.GetTask();
}

// Takes the link if it comes from the sign-in page. Any other link may open the game meanwhile, too, such as one in a friend's
// message.
void QuorvelAndroidAuthBrowser::OnDeepLink(const std::string& link) {
    const bool isOfPage = link.starts_with(m_context.configuration.authCallbackUrl);
    // The first matching link wins; a result can be set only once.
    if (isOfPage && !m_deepLink.IsCompleted()) m_deepLink.SetResult(link);
}

bool EngineSystemBrowser::OpenPage(const std::string& url) { return m_screen.OpenPage(url); }

}  // namespace promo_play
