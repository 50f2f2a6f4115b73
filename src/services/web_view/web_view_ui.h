#pragma once

#include "engine/scene/component.h"
#include "services/web_view/web_view_platform.h"

namespace engine {
class Canvas;
}

namespace web_view {

// Lays a web view over its widget's rectangle. The view is made by the first load; until then the other operations do nothing.
class WebViewUI : public engine::Component, public engine::IUpdated, public WebViewEvents {
public:
    // Opens an address. A device without web views answers with onError.
    void LoadURL(const std::string& url, bool clearCookies = false);
    // Opens a page that the game brings along, with the other files of its folder.
    void LoadLocalFile(const std::string& parentDirectoryName, const std::string& url);
    void EvaluateJS(const std::string& js);

    void Show() { SetVisibility(true); }
    void Hide() { SetVisibility(false); }
    void SetVisibility(bool visible);
    bool IsVisible() const { return m_webView && m_webView->IsVisible(); }

    // Names the canvas that the view lies on. Without one it is the nearest above.
    void SetCanvas(engine::Ref<engine::Canvas> canvas) { m_canvas = std::move(canvas); }
    void DestroyWebView() { m_webView.reset(); }

    void Describe(engine::Fields& f) override;

protected:
    void OnUpdate() override;
    void OnDestroyed() override { DestroyWebView(); }

private:
    void CreateWebViewIfNecessary();
    WebViewMargins MeasureMargins() const;

    engine::Ref<engine::Canvas> m_canvas;
    WebViewOptions m_options;
    std::unique_ptr<IWebView> m_webView;
    WebViewMargins m_margins;
};

}  // namespace web_view
