#include "kit/foundation/texts/text_localisation_manager.h"

#include <charconv>

#include "kit/foundation/debug.h"
#include "kit/foundation/texts/culture_info.h"

namespace foundation {

namespace {

const auto s_textsDebug = DebugManager::GetDebug<TextLocalisationManager>();

const char* RankSuffixOf(int rank) {
    const int lastTwo = rank % 100;
    if ((rank >= 11 && rank <= 18) || (lastTwo >= 11 && lastTwo <= 18)) return "rank.suffix.th";
    switch (rank % 10) {
        case 1: return "rank.suffix.st";
        case 2: return "rank.suffix.nd";
        case 3: return "rank.suffix.rd";
        default: return "rank.suffix.th";
    }
}

}  // namespace

void TextLocalisationManager::LoadAssets(LanguagePtr currentLanguage, const LanguagePtr& baseLanguage) {
    m_currentLanguage = std::move(currentLanguage);
    m_baseStrings = baseLanguage ? baseLanguage->GetLocalisationStrings().value_or(LocalisationTable()) : LocalisationTable();
    m_localisationStrings =
        m_currentLanguage ? m_currentLanguage->GetLocalisationStrings().value_or(LocalisationTable()) : LocalisationTable();
}

std::string TextLocalisationManager::LookupString(std::string_view key, const TextParameters& parameters) const {
    if (!key.data()) {
        s_textsDebug.Error("Tried to look up null string");
        return "NULL";
    }
    if (QABuild && OutputBlank) return m_localisationStrings.Contains(key) ? "" : "<color=red> ERROR </color>";
    if (m_localisationStrings.Contains(key)) return FormatFromDictionary(m_localisationStrings, key, parameters);
    if (!QABuild && m_baseStrings.Contains(key)) return FormatFromDictionary(m_baseStrings, key, parameters);
    return LogMissingKeyAndReturn(key);
}

std::string TextLocalisationManager::FormatFromDictionary(const LocalisationTable& table, std::string_view key,
                                                          const TextParameters& parameters) {
    const std::string& text = table.At(key);
    if (parameters.empty()) return text;
    try {
        return FillTemplate(text, parameters);
    } catch (const engine::Error& error) {
        s_textsDebug.ErrorFormat("The indexes of a format string do not match the number or arguments for key {} ex was {}", key,
                                 error.what());
        return std::string(key);
    }
}

std::string TextLocalisationManager::LogMissingKeyAndReturn(std::string_view key) const {
    std::string missing(key);
    OnMissingKey(missing, m_currentLanguage ? m_currentLanguage->LanguageCode() : std::string());
    return missing;
}

std::string TextLocalisationManager::FormatRelativePosition(std::string_view text) const {
    std::string position(text);
    const bool isEnglish = m_currentLanguage && m_currentLanguage->CultureInfo()->IetfLanguageTag().starts_with("en");
    int rank = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rank);
    if (!isEnglish || error != std::errc() || end != text.data() + text.size()) return position;
    return position + LookupString(RankSuffixOf(rank));
}

}  // namespace foundation
