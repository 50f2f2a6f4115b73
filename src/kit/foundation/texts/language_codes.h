/*
 * Gives the codes of languages as string constants. In languages.cpp they become the ends of table
 * paths and are compared character by character, so changing a hyphen or an underscore changes
 * which file is read.
 */
#pragma once

namespace foundation {

// Codes of languages, as tables and fonts are named after them. The last five are written from right to left.
struct LanguageCodes {
    static constexpr const char* LanguageCode_English = "en";
    static constexpr const char* LanguageCode_French = "fr";
    static constexpr const char* LanguageCode_Italian = "it";
    static constexpr const char* LanguageCode_German = "de";
    static constexpr const char* LanguageCode_Spanish = "es";
    // PreferredCode picks this one for Spanish with the country "us", "mx" or "419".
    static constexpr const char* LanguageCode_LatinAmericanSpanish = "es-419";
    // Not the same as the culture's tag: the table is "Database/mtf_pt_BR", the culture "pt-BR".
    static constexpr const char* LanguageCode_PortugueseBrazilian = "pt_BR";
    static constexpr const char* LanguageCode_Russian = "ru";
    static constexpr const char* LanguageCode_Korean = "ko";
    static constexpr const char* LanguageCode_Japanese = "ja";
    static constexpr const char* LanguageCode_ChineseSimplified = "zh_Hans";
    static constexpr const char* LanguageCode_ChineseTraditional = "zh_Hant";
    static constexpr const char* LanguageCode_Hebrew = "he";
    static constexpr const char* LanguageCode_Persian = "fa";
    static constexpr const char* LanguageCode_Urdu = "ur";
    static constexpr const char* LanguageCode_Sindhi = "sd-Arab";
    static constexpr const char* LanguageCode_Arabic = "ar";
};

}  // namespace foundation
