/*
 * Copies the platform's preferred locales in their order, taking over language and country and
 * leaving the script unset.
 */
#include "kit/foundation/texts/device_locale_provider.h"

#include "engine/platform/locales.h"

namespace foundation {

std::vector<DeviceLocaleRepresentation> DeviceLocaleProvider::GetPreferredLocales() const {
    std::vector<DeviceLocaleRepresentation> locales;
    for (const engine::DeviceLocale& locale : engine::PreferredLocales()) locales.push_back({locale.language, locale.country, {}});
    return locales;
}

}  // namespace foundation
