#include "kit/foundation/texts/numbers_localisation_manager.h"

#include "kit/foundation/texts/text_localisation_manager.h"

namespace foundation {

std::string NumbersLocalisationManager::FormatDoubleToString(double value) const {
    return Abbreviate ? FormatNumber(value, *CurrentCultureInfo) : CurrentCultureInfo->FormatNumber(value, Format);
}

std::string NumbersLocalisationManager::FormatNumber(double value, const CultureInfo& culture) const {
    const struct {
        double from;
        const char* key;
    } k_steps[] = {
        {1e9, "number.abbreviations.billions"},
        {1e6, "number.abbreviations.millions"},
        {1e3, "number.abbreviations.thousands"},
    };
    for (const auto& [from, key] : k_steps) {
        if (value >= from) return m_texts.LookupString(key, {culture.FormatNumber(value / from, Format)});
    }
    return culture.FormatNumber(value, Format);
}

}  // namespace foundation
