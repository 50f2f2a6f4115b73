/*
 * Finds the sign-in and API settings for the environment of the running build. Configurations is
 * searched in order, so the first entry for an environment wins.
 */
#include "services/promo_play/zendry_configuration.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace promo_play {

static const engine::Registered<ZendrySettings> s_zendrySettings;

void ZendryConfiguration::Describe(engine::Fields& f) {
    f("environment", environment)("baseAuthUrl", baseAuthUrl)("authCallbackUrl", authCallbackUrl)("apiBaseUrl", apiBaseUrl);
    f("iosClientId", iosClientId)("androidClientId", androidClientId)("editorClientId", editorClientId);
}

ZendryConfiguration ZendrySettings::Configuration(const foundation::BuildData& build) const {
    for (const ZendryConfiguration& configuration : Configurations) {
        if (configuration.environment == build.GMEnvironment()) return configuration;
    }
    // Without a matching entry the caller gets the environment alone, with the other fields at
    // their defaults.
    return {.environment = build.GMEnvironment()};
}

void ZendrySettings::Describe(engine::Fields& f) { f("Configurations", Configurations); }

}  // namespace promo_play
