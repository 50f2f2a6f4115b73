/*
 * Keeps the device's web view aligned with a widget's rectangle and loads pages into it. The first
 * load creates the view through the registered WebViewService; after that OnUpdate measures the
 * widget again and sends the margins on only when they differ. Local pages are first copied to the
 * cache folder and then opened by LoadURL like other addresses.
 */
#include "services/web_view/web_view_ui.h"

#include <filesystem>
#include <limits>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/app/screen.h"
#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/scene/scene_object.h"

namespace web_view {

static const engine::Registered<WebViewUI> s_webViewUI;

void WebViewUI::Describe(engine::Fields& f) {
    f("Canvas", m_canvas)("Transparent", m_options.transparent)("AllowZoom", m_options.allowZoom);
    f("RoundedCornerRadius", m_options.roundedCornerRadius)("CustomUserAgent", m_options.customUserAgent);
}

void WebViewUI::CreateWebViewIfNecessary() {
    const auto service = foundation::ServiceManager::Get<WebViewService>();
    if (m_webView || !service) return;
    // The component itself is the set of events. The view is its member and is destroyed before
    // its base classes, so the events outlive it as CreateWebView demands.
    m_webView = service->platform.CreateWebView(m_options, *this);
    m_margins = MeasureMargins();
    m_webView->SetMargins(m_margins);
    m_webView->SetTextZoom(100);
}

void WebViewUI::LoadURL(const std::string& url, bool clearCookies) {
    CreateWebViewIfNecessary();
    if (!m_webView) return onError("This device has no web view");
    if (clearCookies) m_webView->ClearCookies();
    m_webView->LoadURL(url);
}

// A web view can't read the game's package, so it gets copies.
void WebViewUI::LoadLocalFile(const std::string& parentDirectoryName, const std::string& url) {
    namespace fs = std::filesystem;
    const fs::path cache = GetEngine().GetFolders().Cache();
    fs::create_directories(cache);
    // Subfolders are not entered, and the copies lie directly in the cache folder, where files of
    // the same name are replaced.
    for (const auto& file : fs::directory_iterator(fs::path(GetEngine().Options().assetFolder) / parentDirectoryName)) {
        if (!file.is_regular_file() || file.path().extension() == ".meta") continue;
        fs::copy_file(file.path(), cache / file.path().filename(), fs::copy_options::overwrite_existing);
    }
    std::string address;
    for (const char c : "file://" + cache.string() + "/" + url) address += c == ' ' ? "%20" : std::string(1, c);
    LoadURL(address);
}

void WebViewUI::EvaluateJS(const std::string& js) {
    if (m_webView) m_webView->EvaluateJS(js);
}

void WebViewUI::SetVisibility(bool visible) {
    if (m_webView) m_webView->SetVisibility(visible);
}

void WebViewUI::OnUpdate() {
    if (!m_webView) return;
    if (const WebViewMargins margins = MeasureMargins(); std::exchange(m_margins, margins) != margins) m_webView->SetMargins(margins);
}

WebViewMargins WebViewUI::MeasureMargins() const {
    const engine::Canvas& canvas = m_canvas ? *m_canvas : *Object().FindInParents<engine::Canvas>();
    const engine::Rect rect = Object().LocalRect();
    glm::ivec2 min(std::numeric_limits<int>::max()), max(std::numeric_limits<int>::min());
    // All four corners are measured, as a turned widget can have its extremes at any of them.
    for (const glm::vec2 corner : {rect.min, rect.max, glm::vec2(rect.min.x, rect.max.y), glm::vec2(rect.max.x, rect.min.y)}) {
        const glm::vec2 point = canvas.WorldToScreen(Object().ToWorld(glm::vec3(corner, 0)));
        const glm::ivec2 pixel(engine::ToInt(engine::RoundHalfEven(point.x)), engine::ToInt(engine::RoundHalfEven(point.y)));
        min = glm::min(min, pixel);
        max = glm::max(max, pixel);
    }
    const glm::ivec2 screen = GetEngine().GetScreen().Size();
    // Screen points count up from the bottom. On a screen of 1080 by 1920, corners from (100, 200)
    // to (980, 1700) give left 100, top 220, right 100 and bottom 200.
    return {.left = min.x, .top = screen.y - max.y, .right = screen.x - max.x, .bottom = min.y};
}

}  // namespace web_view
