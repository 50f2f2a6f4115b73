/*
 * Checks the widget that shows a web page within the game, using a platform view that merely
 * writes down what it is told. The fixture is itself the platform: the service asks it for a view,
 * and it hands out a RecordingView that writes into the fixture's one record. The tests drive the
 * widget and then read that record.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "engine/app/folders.h"
#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "engine/scene/stage.h"
#include "services/web_view/web_view_ui.h"
#include "test_engine.h"

namespace web_view::test {

struct Seen {
    WebViewMargins margins;
    std::string calls;
};

struct RecordingView : IWebView {
    explicit RecordingView(Seen& record) : seen(record) {}

    void SetMargins(WebViewMargins margins) override { seen.margins = margins; }
    void SetTextZoom(int) override {}
    void SetVisibility(bool visible) override { isVisible = visible; }
    bool IsVisible() const override { return isVisible; }
    void ClearCookies() override { seen.calls += "clear "; }
    void LoadURL(const std::string& url) override { seen.calls += url; }
    void EvaluateJS(const std::string& script) override { seen.calls += script; }

    Seen& seen;
    bool isVisible = false;
};

class WebViewOnAWidget : public testing::Test, public IWebViewPlatform {
protected:
    void SetUp() override {
        foundation::ServiceManager::Add(service);
        engine::SceneObject& root = engine->GetStage().Create("Canvas");
        root.SetPlacement({});
        root.Add<engine::Canvas>();
        engine::SceneObject& widget = engine->GetStage().Create("Page", &root);
        // Covers the right three quarters and the lower half of the canvas, as y grows upwards
        // here.
        widget.SetPlacement({.anchorMin = {0.25f, 0}, .anchorMax = {1, 0.5f}, .sizeDelta = {0, 0}});
        page = widget.Add<WebViewUI>();
        engine->RunFrame(0.02f);
    }
    void TearDown() override { foundation::ServiceManager::Remove<WebViewService>(); }

    std::unique_ptr<IWebView> CreateWebView(const WebViewOptions&, const WebViewEvents&) override {
        return std::make_unique<RecordingView>(seen);
    }

    // The record and the service are declared before the engine, so they are still there while the
    // engine is destroyed.
    Seen seen;
    WebViewService service{*this};
    TestEngine engine;
    engine::Maybe<WebViewUI> page;
};

TEST_F(WebViewOnAWidget, ItComesWithTheFirstLoadAndFollowsItsRectangle) {
    // There is no view before the first load, so this Show and the early script are both dropped.
    // The record starts with the clearing of the cookies, and the page is still hidden after
    // loading.
    page->Show();
    page->EvaluateJS("early()");
    page->LoadURL("https://a.invalid", /*clearCookies*/ true);
    EXPECT_EQ(seen.calls, "clear https://a.invalid");
    EXPECT_FALSE(page->IsVisible());
    const glm::ivec2 screen = engine->GetScreen().Size();
    // Margins are distances from the screen's edges: a quarter of the width stays free on the left
    // and half of the height at the top.
    EXPECT_EQ(seen.margins, (WebViewMargins{.left = screen.x / 4, .top = screen.y / 2}));

    page->Object().SetPlacement({.anchorMin = {0, 0.5f}, .anchorMax = {0.5f, 1}, .sizeDelta = {0, 0}});
    // The view follows a moved widget in the next frame, not at once.
    engine->RunFrame(0.02f);
    EXPECT_EQ(seen.margins, (WebViewMargins{.right = screen.x / 2, .bottom = screen.y / 2}));
}

TEST_F(WebViewOnAWidget, APageOfTheGamesOwnIsOpenedFromACopy) {
    const TempFolder pages;
    std::ofstream(pages.Path() + "/my page.html") << "page";
    std::ofstream(pages.Path() + "/my page.html.meta") << "no part of it";
    // In the address the space must be written as %20, while the copied file keeps its real name.
    // The .meta file next to it stays behind.
    page->LoadLocalFile(pages.Path(), "my page.html");
    const std::string cache = engine->GetFolders().Cache();
    EXPECT_EQ(seen.calls, "file://" + cache + "/my%20page.html");
    EXPECT_TRUE(std::filesystem::exists(cache + "/my page.html"));
    EXPECT_FALSE(std::filesystem::exists(cache + "/my page.html.meta"));
}

}  // namespace web_view::test
