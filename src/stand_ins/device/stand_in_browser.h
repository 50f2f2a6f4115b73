#pragma once

#include "services/backend/transport/curl_transport.h"
#include "services/promo_play/sign_in/sign_in_platform.h"
#include "services/web_view/web_view_platform.h"
#include "stand_ins/device/test_sheets.h"

namespace engine {
class Input;
}

namespace stand_ins {

// A phone's browser in its three forms: the tab over the game, the app of its own and the web view. It fetches the page and
// shows it as a sheet, with a button for each link and one to close it.
class StandInBrowser : public engine::Living,
                       public promo_play::IAuthBrowserPlugin,
                       public promo_play::ISystemBrowser,
                       public web_view::IWebViewPlatform {
public:
    StandInBrowser(TestSheets& sheets, engine::Input& input) : m_sheets(sheets), m_input(input) {}

    // Fetches pages from this network in place of the real one.
    void UseNetwork(backend::IHttpTransport& network) { m_network = &network; }
    engine::Task<backend::HttpResponse> Send(backend::HttpRequest request) { return m_network->Send(std::move(request), nullptr); }

    // Where the links of the last page lead, by their labels. A game that is started with one goes on from there.
    const engine::OrderedMap<std::string, std::string>& Links() const { return m_links; }
    bool hasTabs = true;

    bool IsAuthBrowserSupported() const override { return hasTabs; }
    engine::Task<std::optional<std::string>> OpenAuthBrowser(std::string url, std::string redirectScheme, std::stop_token stop) override;
    bool OpenPage(const std::string& url) override;
    std::unique_ptr<web_view::IWebView> CreateWebView(const web_view::WebViewOptions&, const web_view::WebViewEvents& events) override;

private:
    class WebView;

    engine::Task<backend::HttpResponse> Fetch(std::string url);
    // The link that the tester follows; none when he closes the page.
    engine::Task<std::optional<std::string>> Show(backend::HttpResponse page, std::stop_token stop);
    engine::Task<> Browse(std::string url);

    TestSheets& m_sheets;
    engine::Input& m_input;
    backend::CurlTransport m_realNetwork{"Browser/1.0"};
    backend::IHttpTransport* m_network = &m_realNetwork;
    engine::OrderedMap<std::string, std::string> m_links;
};

// The social network's app, in which the tester is one of the partner's accounts. The login lasts for the run.
class StandInFacebook : public engine::Living, public promo_play::IFacebookSdk {
public:
    StandInFacebook(TestSheets& sheets, StandInBrowser& browser) : m_sheets(sheets), m_browser(browser) {}

    bool IsInitialised() const override { return m_isInitialised; }
    engine::Task<> Initialise() override;
    bool IsLoggedIn() const override { return m_token.has_value(); }
    engine::Task<LoginResult> LogInWithReadPermissions(engine::List<std::string> permissions) override;
    std::optional<std::string> CurrentAccessToken() const override { return m_token; }
    void LogOut() override { m_token.reset(); }

private:
    TestSheets& m_sheets;
    StandInBrowser& m_browser;
    bool m_isInitialised = false;
    std::optional<std::string> m_token;
};

}  // namespace stand_ins
