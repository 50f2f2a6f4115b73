#pragma once

#include <string>

#include "engine/assets/asset.h"

namespace foundation {

enum class GameManagerEnvironment { Disabled, Development, Integration, Staging, Production };
enum class StoreVendor { Undefined, Apple, GooglePlay, Amazon, BrowserZENDRY, BrowserGeneric };
enum class Platform { Undefined, IOS, Android, TvOs, MacOS, WebGL };

// What kind of build this is: the backend it talks to, the store that sells it, its versions. Written when the app is
// built, as the asset "BuildData"; whoever needs it gets it from the composition root.
class BuildData : public engine::Asset {
public:
    static constexpr const char* k_path = "BuildData";

    GameManagerEnvironment GMEnvironment() const { return m_gmEnvironment; }
    foundation::StoreVendor StoreVendor() const { return m_storeVendor; }
    foundation::Platform Platform() const { return foundation::Platform::Android; }
    const std::string& ApplicationIdentifier() const { return m_applicationIdentifier; }
    // The version shown to players.
    const std::string& ApplicationVersion() const { return m_applicationVersion; }
    int AndroidBundleVersionCode() const { return m_androidBundleVersionCode; }

    void Describe(engine::Fields& f) override;

private:
    GameManagerEnvironment m_gmEnvironment{};
    foundation::StoreVendor m_storeVendor{};
    std::string m_applicationIdentifier;
    std::string m_applicationVersion;
    int m_androidBundleVersionCode = 0;
};

}  // namespace foundation
