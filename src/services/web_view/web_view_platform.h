#pragma once

#include <memory>
#include <string>

#include "engine/base/listeners.h"
#include "kit/foundation/service_manager.h"

namespace web_view {

// Margins in pixels from each edge of the screen.
struct WebViewMargins {
    int left = 0, top = 0, right = 0, bottom = 0;

    bool operator==(const WebViewMargins&) const = default;
};

struct WebViewOptions {
    bool transparent = false;
    bool allowZoom = false;
    int roundedCornerRadius = 0;
    std::string customUserAgent;
};

// What the game hears of a page in the web view. Each event comes with a text.
struct WebViewEvents {
    engine::Listeners<const std::string&> onData;  // a message of the page's
    engine::Listeners<const std::string&> onError, onHttpError;
    engine::Listeners<const std::string&> onStarted, onLoaded;
};

// The phone's browser within the game's window. It is hidden at first.
class IWebView {
public:
    virtual ~IWebView() = default;

    virtual void SetMargins(WebViewMargins margins) = 0;
    virtual void SetTextZoom(int percent) = 0;
    virtual void SetVisibility(bool visible) = 0;
    virtual bool IsVisible() const = 0;

    virtual void ClearCookies() = 0;
    virtual void LoadURL(const std::string& url) = 0;
    virtual void EvaluateJS(const std::string& script) = 0;
};

class IWebViewPlatform {
public:
    virtual ~IWebViewPlatform() = default;

    // Makes a web view; `events` must outlive it.
    virtual std::unique_ptr<IWebView> CreateWebView(const WebViewOptions& options, const WebViewEvents& events) = 0;
};

// Gives access to the device's web views. Only a device that has them registers it in the static registry.
struct WebViewService : foundation::IService {
    explicit WebViewService(IWebViewPlatform& platform) : platform(platform) {}

    IWebViewPlatform& platform;
};

}  // namespace web_view
