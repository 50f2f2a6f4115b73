#pragma once

#include <string_view>

#include "kit/foundation/texts/language_codes.h"

namespace foundation {

// Knows the languages that are written from right to left. Their texts are kept in reading order: labels join and order the letters.
class RTLUtils {
public:
    static bool IsRTLLanguage(std::string_view code) {
        using Codes = LanguageCodes;
        for (const char* language : {Codes::LanguageCode_Arabic, Codes::LanguageCode_Hebrew, Codes::LanguageCode_Persian,
                                     Codes::LanguageCode_Urdu, Codes::LanguageCode_Sindhi}) {
            if (code == language) return true;
        }
        return false;
    }
};

}  // namespace foundation
