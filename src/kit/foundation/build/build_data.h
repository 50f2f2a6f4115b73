#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"

namespace engine {
class Assets;
}

namespace foundation {

enum class GameManagerEnvironment { Disabled, Development, Integration, Staging, Production };
enum class StoreVendor { Undefined, Apple, GooglePlay, Amazon, BrowserZENDRY, BrowserGeneric };
enum class Platform { Undefined, IOS, Android, TvOs, MacOS, WebGL };

// What kind of build this is: the backend it talks to, the store that sells it, its versions. Written when the app is
// built, as the asset "BuildData".
class BuildData : public engine::Asset {
public:
    GameManagerEnvironment GMEnvironment() const { return m_gmEnvironment; }
    foundation::StoreVendor StoreVendor() const { return m_storeVendor; }
    foundation::Platform Platform() const { return foundation::Platform::Android; }
    const std::string& ApplicationIdentifier() const { return m_applicationIdentifier; }
    // The version shown to players.
    const std::string& ApplicationVersion() const { return m_applicationVersion; }
    // How the app introduces itself to servers; gateways often turn away who doesn't.
    std::string UserAgent() const { return m_applicationIdentifier + "/" + m_applicationVersion; }
    int AndroidBundleVersionCode() const { return m_androidBundleVersionCode; }
    // Six digits that open the report on hitches; empty in a build without it.
    const std::string& HitchReportCode() const { return m_hitchReportCode; }

    void Describe(engine::Fields& f) override;

private:
    GameManagerEnvironment m_gmEnvironment{};
    foundation::StoreVendor m_storeVendor{};
    std::string m_applicationIdentifier;
    std::string m_applicationVersion;
    int m_androidBundleVersionCode = 0;
    std::string m_hitchReportCode;
};

// The one way to the build's record. The composition root holds it for the whole run and hands it to services by reference; components ask
// here and get the same one.
class Build {
public:
    // The record; throws for a build without one.
    static std::shared_ptr<const BuildData> Data(engine::Assets& assets);
};

}  // namespace foundation
