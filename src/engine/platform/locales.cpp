/*
 * Copies SDL's list of preferred languages into the engine's own strings, as SDL's array is freed
 * on return.
 */
#include "engine/platform/locales.h"

#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_stdinc.h>

namespace engine {

std::vector<DeviceLocale> PreferredLocales() {
    std::vector<DeviceLocale> locales;
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> found(SDL_GetPreferredLocales(), &SDL_free);
    // An entry without a language ends the array; a null array gives an empty list.
    for (const SDL_Locale* locale = found.get(); locale && locale->language; ++locale) {
        locales.push_back({locale->language, locale->country ? locale->country : ""});
    }
    return locales;
}

}  // namespace engine
