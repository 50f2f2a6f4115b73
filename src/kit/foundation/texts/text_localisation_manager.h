#pragma once

#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "kit/foundation/texts/languages.h"
#include "kit/foundation/texts/text_template.h"

namespace foundation {

// The game's texts in the current language, by their keys: "Button[Play]".
class TextLocalisationManager {
public:
    // Switches for testers: QABuild shows which texts a language lacks, and with OutputBlank nothing but those.
    static inline bool QABuild = false;
    static inline bool OutputBlank = false;

    // Raised with the key and the code of the language that lacks it.
    engine::Listeners<const std::string&, const std::string&> OnMissingKey;

    // The key's text with the parameters in their places; in English when the language lacks it; the key when English lacks it, too.
    std::string LookupString(std::string_view key, const TextParameters& parameters = {}) const;

    // An English rank with its ending: "1st"; in any other language the text as it is.
    std::string FormatRelativePosition(std::string_view text) const;

    void LoadAssets(LanguagePtr currentLanguage, const LanguagePtr& baseLanguage);

private:
    static std::string FormatFromDictionary(const LocalisationTable& table, std::string_view key, const TextParameters& parameters);
    std::string LogMissingKeyAndReturn(std::string_view key) const;

    LanguagePtr m_currentLanguage;
    LocalisationTable m_localisationStrings;
    LocalisationTable m_baseStrings;
};

}  // namespace foundation
