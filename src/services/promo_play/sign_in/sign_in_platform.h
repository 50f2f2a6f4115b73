#pragma once

#include <optional>
#include <stop_token>
#include <string>

#include "engine/base/list.h"
#include "engine/base/task.h"

// What a phone offers for signing in.
namespace promo_play {

// A browser's tab that lies over the game and closes itself when a page leads to the game's own scheme.
class IAuthBrowserPlugin {
public:
    virtual ~IAuthBrowserPlugin() = default;

    virtual bool IsAuthBrowserSupported() const = 0;
    // Opens a page in the tab. The result is the address that the page led to; none when the tab was closed before. Stopping closes
    // the tab.
    virtual engine::Task<std::optional<std::string>> OpenAuthBrowser(std::string url, std::string redirectScheme, std::stop_token stop) = 0;
};

// The player's own browser. It comes back to the game with a deep link, if ever.
class ISystemBrowser {
public:
    virtual ~ISystemBrowser() = default;
    // Opens a page; false when there is no browser.
    virtual bool OpenPage(const std::string& url) = 0;
};

// The social network's own login, in its app.
class IFacebookSdk {
public:
    struct LoginResult {
        std::string error;
        bool cancelled = false;
        std::optional<std::string> accessToken;
    };

    virtual ~IFacebookSdk() = default;

    virtual bool IsInitialised() const = 0;
    virtual engine::Task<> Initialise() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual engine::Task<LoginResult> LogInWithReadPermissions(engine::List<std::string> permissions) = 0;
    virtual std::optional<std::string> CurrentAccessToken() const = 0;
    virtual void LogOut() = 0;
};

}  // namespace promo_play
