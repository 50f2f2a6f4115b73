/*
 * Turns web pages into sheets, and the button that the tester presses into a link. The auth
 * browser, the system browser and the web view all get the page from Fetch and show it with Show;
 * they differ in where the link goes: back to the caller if its scheme fits, to the game's input
 * as a deep link, or to the web view's events. The social network's login has a sheet of its own,
 * and borrows the browser's network to fetch a token for the chosen account.
 */
#include "stand_ins/device/stand_in_browser.h"

#include "engine/base/main_loop.h"
#include "engine/base/text.h"
#include "engine/data/value.h"
#include "engine/input/input.h"
#include "engine/platform/files.h"
#include "kit/foundation/codecs/url.h"
#include "stand_ins/server/hosts.h"

namespace stand_ins {

namespace {

constexpr const char* k_closePage = "Close";
constexpr const char* k_noRealAccount = "No real account is used";

// Takes the text between the next two marks, and moves `text` on behind them. The stand-in's pages need no more of a parser.
std::optional<std::string> TakeBetween(std::string_view& text, std::string_view before, std::string_view after) {
    const std::size_t mark = text.find(before);
    // A missing first mark is carried on as npos, so the next line catches either mark's absence,
    // and the text stays where it was.
    const std::size_t end = mark == text.npos ? mark : text.find(after, mark + before.size());
    if (end == text.npos) return std::nullopt;
    std::string found(text.substr(mark + before.size(), end - mark - before.size()));
    // The closing mark itself stays in the text. After the address in <a href="x:1">Go</a> the
    // rest begins with the quote, and the label's search still finds its ">".
    text.remove_prefix(end);
    return found;
}

}  // namespace

class StandInBrowser::WebView : public engine::Living, public web_view::IWebView {
public:
    WebView(StandInBrowser& browser, const web_view::WebViewEvents& events) : m_browser(browser), m_events(events) {}
    ~WebView() override {
        // A stop request runs its callbacks at once on this thread, so the view is marked dead
        // before any of them.
        MarkDead();
        m_shown.request_stop();
    }

    void LoadURL(const std::string& url) override { Load(url); }
    bool IsVisible() const override { return m_isVisible; }
    void SetVisibility(bool visible) override {
        if (std::exchange(m_isVisible, visible) == visible) return;
        // A stopped source can't be used again. The fresh one gives the next Present a token that
        // isn't stopped yet, while the old one calls off the sheet that was open.
        std::exchange(m_shown, {}).request_stop();
        if (visible) Present();
    }

    // Settings of a real web view, which a sheet has no use for.
    void SetMargins(web_view::WebViewMargins) override {}
    void SetTextZoom(int) override {}
    void ClearCookies() override {}
    void EvaluateJS(const std::string&) override {}

private:
    engine::Task<> Load(std::string url) {
        m_events.onStarted(url);
        m_page = co_await m_browser.Fetch(url);
        if (!m_page.NetworkSuccess()) co_return m_events.onError(m_page.ErrorResultString);
        // An HTTP error still counts as a loaded page, so onLoaded follows it. Only a network
        // failure ends without onLoaded.
        if (!m_page.Success()) m_events.onHttpError(std::to_string(m_page.ResultCode));
        m_events.onLoaded(url);
    }

    // Shows the page, and tells the game which link was chosen, without the link's scheme, or "closed".
    engine::Task<> Present() {
        const std::optional<std::string> link = co_await m_browser.Show(m_page, m_shown.get_token());
        m_isVisible = false;  // any answer closes the sheet
        // "game:play" arrives as "play". For a link without a colon, npos + 1 wraps round to 0 and
        // the whole link is passed on.
        m_events.onData(link ? link->substr(link->find(':') + 1) : "closed");
    }

    StandInBrowser& m_browser;
    // Held by reference, so the events must outlive the view.
    const web_view::WebViewEvents& m_events;
    backend::HttpResponse m_page;
    std::stop_source m_shown;
    bool m_isVisible = false;
};

engine::Task<backend::HttpResponse> StandInBrowser::Fetch(std::string url) {
    constexpr std::string_view k_onThisDevice = "file://";
    if (url.starts_with(k_onThisDevice)) {
        const auto page = engine::ReadFile(foundation::PercentDecode(std::string_view(url).substr(k_onThisDevice.size())));
        co_return page ? backend::HttpResponse::Answer(200, {}, *page) : backend::HttpResponse::ConnectionError("There is no such file");
    }
    co_return co_await Send(backend::HttpRequestBuilder().Get().WithUrl(url).WithTimeoutSeconds(10).Build());
}

engine::Task<std::optional<std::string>> StandInBrowser::Show(backend::HttpResponse page, std::stop_token stop) {
    // The view points into the page, which this coroutine holds as its own copy until it ends. A
    // failed page reads as empty, which leaves the default texts and the close button.
    std::string_view html = page.Success() ? std::string_view(page.Body) : std::string_view();
    // Braces evaluate from left to right, so the paragraph is looked for behind the heading, and
    // the links behind both.
    TestSheets::Sheet sheet{TakeBetween(html, "<h1>", "</h1>").value_or("Browser"),
                            TakeBetween(html, "<p>", "</p>").value_or("The page can't be shown."), k_noRealAccount};
    engine::OrderedMap<std::string, std::string> links;
    while (const std::optional<std::string> address = TakeBetween(html, "<a href=\"", "\"")) {
        sheet.outcomes.push_back(TakeBetween(html, ">", "</a>").value_or("Link"));
        // The sheet answers with a label, so the labels on a page must differ for each link to be
        // reachable.
        links.Set(sheet.outcomes.back(), *address);
    }
    sheet.outcomes.push_back(k_closePage);
    // Set before the sheet is shown, so the links can be read while it is open. The lookup below
    // uses the local map, which another page can't replace.
    m_links = links;
    const std::string* const link = links.Find(co_await m_sheets.Show(sheet, stop));
    co_return link ? std::optional(*link) : std::nullopt;
}

engine::Task<std::optional<std::string>> StandInBrowser::OpenAuthBrowser(std::string url, std::string redirectScheme,
                                                                         std::stop_token stop) {
    const std::optional<std::string> link = co_await Show(co_await Fetch(url), stop);
    // The colon keeps the scheme "game" from matching "gamer:x". A link of another scheme counts
    // as a closed page.
    co_return link && link->starts_with(redirectScheme + ":") ? link : std::nullopt;
}

bool StandInBrowser::OpenPage(const std::string& url) {
    // The browsing goes on after the return, so true doesn't mean that the page was found.
    Browse(url);
    return true;
}

engine::Task<> StandInBrowser::Browse(std::string url) {
    if (const auto link = co_await Show(co_await Fetch(url), {})) m_input.Send({.kind = engine::InputKind::DeepLink, .text = *link});
}

std::unique_ptr<web_view::IWebView> StandInBrowser::CreateWebView(const web_view::WebViewOptions&, const web_view::WebViewEvents& events) {
    return std::make_unique<WebView>(*this, events);
}

engine::Task<> StandInFacebook::Initialise() {
    co_await engine::NextFrame();
    m_isInitialised = true;
}

// The permissions only appear in the question; the request for the token doesn't carry them. Until
// a token arrives, an earlier login stays as it was.
engine::Task<StandInFacebook::LoginResult> StandInFacebook::LogInWithReadPermissions(engine::List<std::string> permissions) {
    const TestSheets::Sheet question{"Social network",
                                     "Who lets the game read " + engine::Join(permissions, ", ") + "?",
                                     k_noRealAccount,
                                     {"Anna", "Ben", "Refuse", k_closePage}};
    const std::string choice = co_await m_sheets.Show(question);
    // Closing the sheet is a cancellation, while refusing is an error, so the game can tell the
    // two apart.
    if (choice == k_closePage) co_return {.cancelled = true};
    if (choice == "Refuse") co_return {.error = "The permissions were declined"};

    const engine::Value claims = engine::Value::Object{{"sub", engine::ToLower(choice)}, {"use", "facebook"}};
    backend::HttpRequestBuilder request;
    request.Post(engine::WriteJson(claims)).WithUrl(std::string(hosts::k_api) + "/stand-in/tokens").WithTimeoutSeconds(10);
    const backend::HttpResponse response = co_await m_browser.Send(request.Build());
    if (!response.Success()) co_return {.error = "The network can't be reached"};
    m_token = engine::ParseJson(response.Body).Find("token")->AsText();
    co_return {.accessToken = m_token};
}

}  // namespace stand_ins
