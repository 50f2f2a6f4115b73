#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "kit/foundation/texts/device_locale_provider.h"

namespace foundation {

class CultureInfo;
class IResourceLoader;

// A language's texts by their keys.
using LocalisationTable = engine::OrderedMap<std::string, std::string>;

// A language that the game is translated into, with the tables "Database/mtf_en" and "Database/TimeLocalisation/mtf_time_en".
class BaseLanguageDefinition {
public:
    // Without a culture, the language has the one that its code names.
    BaseLanguageDefinition(const IResourceLoader& resources, std::string code, std::shared_ptr<const foundation::CultureInfo> culture = {});

    const std::string& LanguageCode() const { return m_code; }
    const std::shared_ptr<const foundation::CultureInfo>& CultureInfo() const { return m_culture; }
    // The language's texts, and its forms of durations. Each call reads the file anew; none when it is missing or can't be read.
    std::optional<LocalisationTable> GetLocalisationStrings() const;
    std::optional<LocalisationTable> GetTimeSpanFormatStrings() const;

private:
    std::optional<LocalisationTable> LoadStrings(const std::string& filePath) const;

    const IResourceLoader& m_resources;
    const std::string m_code;
    const std::shared_ptr<const foundation::CultureInfo> m_culture;
};

using LanguagePtr = std::shared_ptr<const BaseLanguageDefinition>;
using LanguageDefinitionFactory = std::function<LanguagePtr(const std::string& code, std::shared_ptr<const CultureInfo> culture)>;

// Offers those of the thirteen languages that come with both tables. Whether one does is known when its tables have been read, so it is
// looked at when somebody asks for it.
class BuiltInLanguagesProvider {
public:
    static constexpr const char* BaseLanguageCode = "en";

    enum class BuiltInLanguage {
        English,
        French,
        Italian,
        German,
        Spanish,
        LatinAmericanSpanish,
        PortugueseBrazilian,
        Russian,
        Korean,
        Japanese,
        ChineseSimplified,
        ChineseTraditional,
        Arabic
    };

    explicit BuiltInLanguagesProvider(const IResourceLoader& resources);
    explicit BuiltInLanguagesProvider(LanguageDefinitionFactory factory);

    std::vector<LanguagePtr> AllLanguages() const;
    // The language of that code; none when there is no such one.
    LanguagePtr FindLanguage(std::string_view code) const;
    // The language that stands in for texts that another one lacks; none when even that is missing.
    LanguagePtr BaseLanguage() const { return FindLanguage(BaseLanguageCode); }
    // The language that suits the device best. English then also follows the device's country in its numbers and dates.
    LanguagePtr GetRecommendedLanguage(const std::vector<DeviceLocaleRepresentation>& locales);

    static LanguagePtr GetDefinition(BuiltInLanguage lang, const LanguageDefinitionFactory& factory);
    static bool IsDefinitionValid(const LanguagePtr& definition);

private:
    struct Language {
        BuiltInLanguage name;
        LanguagePtr definition;
        mutable std::optional<bool> isValid;  // whether the language is complete; none until somebody has asked
    };

    static bool IsValid(const Language& language);
    void ReplaceEnLocaleIfNeeded(const std::vector<DeviceLocaleRepresentation>& locales);

    const LanguageDefinitionFactory m_languageDefinitionFactory;
    std::vector<Language> m_languages;
};

}  // namespace foundation
