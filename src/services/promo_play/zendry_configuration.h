#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "kit/foundation/build/build_data.h"

namespace promo_play {

// Where the partner's servers are for one of the backend's environments, and who the game is to them.
struct ZendryConfiguration {
    foundation::GameManagerEnvironment environment{};
    std::string baseAuthUrl;      // the sign-in server's address, without a "/" at its end, as for apiBaseUrl
    std::string authCallbackUrl;  // the address to which the browser returns after the sign-in
    std::string apiBaseUrl;
    std::string iosClientId, androidClientId, editorClientId;

    const std::string& ClientId(const foundation::BuildData& build) const {
        return build.Platform() == foundation::Platform::IOS ? iosClientId : androidClientId;
    }

    void Describe(engine::Fields& f);
};

class ZendrySettings : public engine::Asset {
public:
    static constexpr const char* k_settingsFilePath = "QuorvelPlugins/ZendrySettingsConfig";

    engine::List<ZendryConfiguration> Configurations;

    // The first configuration for the build's environment; an empty one when there is none.
    ZendryConfiguration Configuration(const foundation::BuildData& build) const;

    void Describe(engine::Fields& f) override;
};

}  // namespace promo_play
