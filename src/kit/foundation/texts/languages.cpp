/*
 * Builds a definition, a code with its culture, for each built-in language and picks the one that
 * suits the device. The provider's constructor makes the definitions without reading any table;
 * IsValid reads both tables when a language is first asked for and remembers the outcome.
 * AllLanguages, FindLanguage and GetRecommendedLanguage offer a language only after that check.
 * Definitions are shared and immutable, so one that a caller holds stays usable when
 * GetRecommendedLanguage puts another English in its place.
 */
#include "kit/foundation/texts/languages.h"

#include "kit/foundation/debug.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/foundation/texts/language_codes.h"
#include "kit/foundation/texts/localisation_manager.h"

namespace foundation {

namespace {

const auto s_languagesDebug = DebugManager::GetDebug<LocalisationManager>();

using Languages = std::vector<LanguagePtr>;
using Codes = LanguageCodes;

struct BuiltIn {
    const char* code;
    std::vector<const char*> cultures;  // the first one that ICU knows is used
};

// GetDefinition uses the value of BuiltInLanguage as the index, so the rows must keep the order of
// that enum: German is 3 and has the fourth row.
const BuiltIn k_builtIn[] = {
    {Codes::LanguageCode_English, {"en-US"}},
    {Codes::LanguageCode_French, {"fr-FR"}},
    {Codes::LanguageCode_Italian, {"it-IT"}},
    {Codes::LanguageCode_German, {"de-DE"}},
    {Codes::LanguageCode_Spanish, {"es-ES"}},
    {Codes::LanguageCode_LatinAmericanSpanish, {"es-419", "es-MX", "es"}},
    {Codes::LanguageCode_PortugueseBrazilian, {"pt-BR"}},
    {Codes::LanguageCode_Russian, {"ru-RU"}},
    {Codes::LanguageCode_Korean, {"ko-KR"}},
    {Codes::LanguageCode_Japanese, {"ja-JP"}},
    {Codes::LanguageCode_ChineseSimplified, {"zh-Hans"}},
    {Codes::LanguageCode_ChineseTraditional, {"zh-Hant"}},
    {Codes::LanguageCode_Arabic, {"ar"}},
};

std::string ToCase(std::string text, int (*convert)(int)) {
    // The C functions take the value of an unsigned char; a negative char would be undefined
    // behaviour.
    for (char& c : text) c = static_cast<char>(convert(static_cast<unsigned char>(c)));
    return text;
}

std::shared_ptr<const CultureInfo> FirstCulture(const std::vector<const char*>& names) {
    // Stops before the last name, which is tried outside the try block so that its error reaches
    // the caller. Of "es-419", "es-MX" and "es" only the first two may fail unnoticed. The list
    // must not be empty.
    for (std::size_t i = 0; i + 1 < names.size(); ++i) {
        try {
            return std::make_shared<const CultureInfo>(names[i]);
        } catch (const engine::Error&) {
            // A culture name that ICU doesn't know; the next one in the list is tried.
        }
    }
    return std::make_shared<const CultureInfo>(names.back());
}

// Keeps a failure to the one language: it is logged, and the caller goes on with the others.
void ReportErrors(BuiltInLanguagesProvider::BuiltInLanguage language, const std::function<void()>& load) {
    try {
        load();
    } catch (const std::exception& error) {
        s_languagesDebug.ErrorFormat("Could not load {} language. Exception: {}", engine::EnumName(language), error.what());
    }
}

LanguagePtr FindCode(const Languages& languages, std::string_view code) {
    const auto found =
        std::find_if(languages.begin(), languages.end(), [&](const auto& language) { return language->LanguageCode() == code; });
    return found == languages.end() ? nullptr : *found;
}

// The code among the candidates for a locale's language that suits its country and script.
std::string_view PreferredCode(const DeviceLocaleRepresentation& locale) {
    const std::string country = ToCase(locale.CountryCode, std::tolower);
    if (locale.LanguageCode == "es") {
        const bool isAmerican = country == "us" || country == "mx" || country == "419";
        return isAmerican ? Codes::LanguageCode_LatinAmericanSpanish : Codes::LanguageCode_Spanish;
    }
    if (locale.LanguageCode == "zh") {
        // The script may also stand in the country's place. Either is enough: "zh" with "TW" and
        // no script is traditional, and so is "zh" with the script "Hant" and any country.
        const bool isTraditional = country == "tw" || country == "hant" || ToCase(locale.ScriptCode.value_or(""), std::tolower) == "hant";
        return isTraditional ? Codes::LanguageCode_ChineseTraditional : Codes::LanguageCode_ChineseSimplified;
    }
    // Matches no language's code, so GetRecommendedLanguage takes its first candidate.
    return {};
}

}  // namespace

// Keeps a reference to the resources, which must outlive the definition. The culture may be made
// from m_code because that member is declared, and so initialised, before m_culture.
BaseLanguageDefinition::BaseLanguageDefinition(const IResourceLoader& resources, std::string code,
                                               std::shared_ptr<const foundation::CultureInfo> culture)
    : m_resources(resources),
      m_code(std::move(code)),
      m_culture(culture ? std::move(culture) : std::make_shared<const foundation::CultureInfo>(m_code)) {}

std::optional<LocalisationTable> BaseLanguageDefinition::GetLocalisationStrings() const { return LoadStrings("Database/mtf_" + m_code); }

std::optional<LocalisationTable> BaseLanguageDefinition::GetTimeSpanFormatStrings() const {
    return LoadStrings("Database/TimeLocalisation/mtf_time_" + m_code);
}

// An empty text or malformed data gives no table; exceptions of other types go on to the caller.
// The table is returned right after ReadText, so this relies on read being called before ReadText
// returns.
std::optional<LocalisationTable> BaseLanguageDefinition::LoadStrings(const std::string& filePath) const {
    std::optional<LocalisationTable> table;
    std::string text;
    const auto read = [&](const std::string& next) {
        // Kept outside the callback so that the handlers below can log the data that failed.
        text = next;
        if (!text.empty()) table = Json::Deserialize<LocalisationTable>(text);
    };
    try {
        m_resources.ReadText(filePath, read);
    } catch (const engine::SyntaxError& error) {
        s_languagesDebug.ErrorFormat("[LocalisationManager] Deserialisation failed! Malformed data! Error: '{}' - Data: {}", error.what(),
                                     text);
    } catch (const engine::DataError& error) {
        s_languagesDebug.ErrorFormat("[LocalisationManager] Data validation failedd! Malformed data! Error: '{}' - Data: {}", error.what(),
                                     text);
    }
    return table;
}

// The factory holds the resources by reference and is used again after construction, so they must
// outlive the provider.
BuiltInLanguagesProvider::BuiltInLanguagesProvider(const IResourceLoader& resources)
    : BuiltInLanguagesProvider([&resources](const std::string& code, std::shared_ptr<const CultureInfo> culture) {
          return std::make_shared<const BaseLanguageDefinition>(resources, code, std::move(culture));
      }) {}

BuiltInLanguagesProvider::BuiltInLanguagesProvider(LanguageDefinitionFactory factory) : m_languageDefinitionFactory(std::move(factory)) {
    for (const BuiltInLanguage lang : engine::EnumValues<BuiltInLanguage>()) {
        ReportErrors(lang, [&] {
            // Uses the member, as the parameter has been moved from.
            LanguagePtr definition = GetDefinition(lang, m_languageDefinitionFactory);
            // A null definition or one without a culture is kept out, because FindLanguage and
            // GetRecommendedLanguage use both without a check.
            if (definition && definition->CultureInfo()) m_languages.push_back({lang, std::move(definition), {}});
        });
    }
}

bool BuiltInLanguagesProvider::IsValid(const Language& language) {
    if (!language.isValid) {
        // Set before the check, so that a language whose check throws counts as incomplete and
        // isn't read again at each call.
        language.isValid = false;
        ReportErrors(language.name, [&] { language.isValid = IsDefinitionValid(language.definition); });
    }
    return *language.isValid;
}

Languages BuiltInLanguagesProvider::AllLanguages() const {
    Languages languages;
    for (const Language& language : m_languages) {
        if (IsValid(language)) languages.push_back(language.definition);
    }
    return languages;
}

LanguagePtr BuiltInLanguagesProvider::FindLanguage(std::string_view code) const {
    for (const Language& language : m_languages) {
        if (language.definition->LanguageCode() == code) return IsValid(language) ? language.definition : nullptr;
    }
    return nullptr;
}

LanguagePtr BuiltInLanguagesProvider::GetDefinition(BuiltInLanguage lang, const LanguageDefinitionFactory& factory) {
    const auto index = static_cast<std::size_t>(lang);
    // Catches a language that was added to the enum without a row in the table.
    if (index >= std::size(k_builtIn)) throw engine::Error("lang is out of range: " + engine::EnumName(lang));
    return factory(k_builtIn[index].code, FirstCulture(k_builtIn[index].cultures));
}

bool BuiltInLanguagesProvider::IsDefinitionValid(const LanguagePtr& definition) {
    // The tables are read just to see that they are there, and then dropped. A missing first one
    // spares reading the second.
    return definition && definition->CultureInfo() && definition->GetLocalisationStrings() && definition->GetTimeSpanFormatStrings();
}

// The device's order decides: the first locale with a complete language wins. For "zh" with "TW"
// both Chinese forms are candidates and the traditional one is preferred; if its tables are
// missing, the simplified one is returned. "pt" with "PT" gets the Brazilian form.
LanguagePtr BuiltInLanguagesProvider::GetRecommendedLanguage(const std::vector<DeviceLocaleRepresentation>& locales) {
    // Comes first, as the candidates below are copies of the definitions and would otherwise hold
    // the former English.
    ReplaceEnLocaleIfNeeded(locales);
    for (const DeviceLocaleRepresentation& locale : locales) {
        Languages candidates;
        for (const Language& language : m_languages) {
            const std::string spoken = ToCase(language.definition->CultureInfo()->TwoLetterISOLanguageName(), std::tolower);
            // The language is compared first, so that tables are read only for languages the
            // player speaks. The locale's code has to be in lower case.
            if (spoken == locale.LanguageCode && IsValid(language)) candidates.push_back(language.definition);
        }
        if (candidates.empty()) continue;
        // The language in another script or country's form is better than a language that the player doesn't speak.
        const LanguagePtr preferred = FindCode(candidates, PreferredCode(locale));
        return preferred ? preferred : candidates.front();
    }
    return BaseLanguage();
}

void BuiltInLanguagesProvider::ReplaceEnLocaleIfNeeded(const std::vector<DeviceLocaleRepresentation>& locales) {
    const auto english = std::ranges::find(m_languages, BuiltInLanguage::English, &Language::name);
    if (english == m_languages.end()) return;
    for (const DeviceLocaleRepresentation& locale : locales) {
        if (locale.LanguageCode != BaseLanguageCode) continue;
        try {
            // "en" with "gb" becomes "en-GB". If this throws, the definition is still the former
            // one.
            auto culture = std::make_shared<const CultureInfo>("en-" + ToCase(locale.CountryCode, std::toupper));
            // The code stays "en", and a BaseLanguageDefinition finds its tables by the code
            // alone, so the remembered isValid still holds.
            english->definition = m_languageDefinitionFactory(BaseLanguageCode, std::move(culture));
            return;
        } catch (const engine::Error&) {
            // ICU may not know the English of this country; the device's next locale may name another one.
        }
    }
}

}  // namespace foundation
