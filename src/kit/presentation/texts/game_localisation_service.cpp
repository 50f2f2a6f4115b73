/*
 * Builds the managers of languages and fonts, keeps the fonts in step with the locale and turns
 * keys into finished texts. The constructor applies the current locale once, then listens for
 * changes and offers both managers through the ServiceManager until the destructor takes them
 * back. Lookups go to the text manager; the methods with parameters then replace the braces that
 * FindPlaceholder finds.
 */
#include "kit/presentation/texts/game_localisation_service.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/draw/drawing.h"
#include "engine/draw/text/text_painter.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/service_manager.h"
#include "kit/foundation/texts/localised_text_font_group.h"
#include "kit/foundation/texts/localised_text_font_manager.h"
#include "kit/foundation/texts/text_gap.h"
#include "kit/presentation/texts/time_localisation_helper.h"

namespace presentation {

namespace {

constexpr const char* k_fontGroupLibraryPath = "Fonts/FontGroupLibrary";
constexpr const char* k_usualFontKey = "Main";

// Finds the next placeholder from that index on: braces with something between them. None when there is no further one.
struct Placeholder {
    std::size_t start, length;
};
std::optional<Placeholder> FindPlaceholder(std::string_view text, std::size_t from) {
    const std::size_t open = text.find('{', from);
    // Starting at open + 2 makes sure that at least one character lies between the braces. In
    // "Level {0}" open is 6 and close is 8, which gives start 6 and length 3.
    const std::size_t close = open == text.npos ? text.npos : text.find('}', open + 2);
    if (close == text.npos) return {};
    return Placeholder{open, close + 1 - open};
}

void Fill(std::string& text, Placeholder place, std::string_view param) {
    foundation::ReportGap(text, param);
    text.replace(place.start, place.length, param);
}

// Whether the text is what the text manager answers for a key without a text.
bool IsMissing(std::string_view text, std::string_view key) {
    // The last two tests look anywhere in the text and heed case, so a text that merely contains
    // one of these words in capitals counts as missing too.
    return text.empty() || text == key || text.find("NULL") != text.npos || text.find("ERROR") != text.npos;
}

}  // namespace

// Members are initialised in the order of the header: m_resources has to stay ahead of
// m_localisationManager, whose languages provider is built from it.
GameLocalisationService::GameLocalisationService(engine::Engine& engine, foundation::IBrisaFileSystems& fileSystems,
                                                 const foundation::IDeviceLocaleProvider& deviceLocales)
    : m_engine(engine),
      m_resources(engine.GetAssets()),
      m_localisationManager(std::make_unique<foundation::LocalisationManager>(
          std::make_unique<foundation::BuiltInLanguagesProvider>(m_resources), deviceLocales, fileSystems.Unencrypted(),
          fileSystems.Encrypted(), engine.Clock())),
      m_fontGroupLibrary(engine.GetAssets().Load<foundation::LocalisedTextFontGroupLibrary>(k_fontGroupLibraryPath)) {
    const TimeLocalisationHelper wordings(m_localisationManager->TextLocalisationManager());
    // The lambda takes a copy of the helper, because the local one ends with the constructor.
    m_localisationManager->TimeLocalisationManager().CustomTimeSpanDel = [wordings](engine::TimeSpan span) {
        return wordings.CustomTimeSpanSingleUnits(span);
    };
    // Thrown before anything is added to the ServiceManager: after a failed constructor the
    // destructor, which removes the managers again, doesn't run.
    if (!m_fontGroupLibrary) throw engine::Error("There is no font group library");
    m_fontManager = std::make_unique<foundation::LocalisedTextFontManager>(
        *m_fontGroupLibrary, std::make_unique<foundation::ResourcesCachingFontProvider>(engine.GetAssets()));
    // Uses m_fontManager, so it can't come before that is made.
    OnLocaleChanged();
    m_localisationManager->LocaleChanged.Add(this, &GameLocalisationService::OnLocaleChanged);
    foundation::ServiceManager::Add(*m_localisationManager);
    foundation::ServiceManager::Add(*m_fontManager);
}

// This body runs before the members are destroyed, so the ServiceManager stops offering the
// managers while they still exist.
GameLocalisationService::~GameLocalisationService() {
    foundation::ServiceManager::Remove<foundation::LocalisationManager>();
    foundation::ServiceManager::Remove<foundation::LocalisedTextFontManager>();
}

void GameLocalisationService::OnLocaleChanged() {
    if (const auto& language = m_localisationManager->CurrentLanguage()) m_fontManager->OnLocaleChanged(language->LanguageCode());
    // When the locale has no font for this key, the usual font stays as it was.
    if (auto font = m_fontManager->TryGetFontForActiveLocale(k_usualFontKey)) m_engine.GetDrawing().GetText().SetUsualFont(std::move(font));
}

std::string GameLocalisationService::GetLocalisedTextFromKey(std::string_view key) const {
    return m_localisationManager->TextLocalisationManager().LookupString(key);
}

std::string GameLocalisationService::GetLocalisedTextFromKey(std::string_view key, std::string_view fallbackKey) const {
    const std::string text = GetLocalisedTextFromKey(key);
    // The other key's text is returned as it is, without a check whether that one is missing too.
    return IsMissing(text, key) ? GetLocalisedTextFromKey(fallbackKey) : text;
}

std::string GameLocalisationService::GetLocalisedTextWithSingleParamFromKey(std::string_view key, std::string_view param) const {
    return GetLocalisedTextWithSingleParamFromText(GetLocalisedTextFromKey(key), param);
}

std::string GameLocalisationService::GetLocalisedTextWithSingleParamFromText(std::string text, std::string_view param) {
    std::size_t from = 0;
    while (const auto place = FindPlaceholder(text, from)) {
        Fill(text, *place, param);
        // Goes on behind the inserted parameter, so braces inside it aren't filled again, which
        // might never end. With "Level {0} of {0}" and "12" the first place starts at 6, the
        // search resumes at 8 and finds the next one at 12.
        from = place->start + param.size();
    }
    return text;
}

std::string GameLocalisationService::GetLocalisedTextWithParamsFromKey(std::string_view key, const std::vector<std::string>& params) const {
    std::string text = GetLocalisedTextFromKey(key);
    for (const std::string& param : params) {
        // The order in the text decides, not what the braces contain: "{1}/{0}" with "3" and "5"
        // becomes "3/5". Parameters without a place are dropped, and places without a parameter
        // keep their braces. Each search starts at 0, so braces inside one parameter would be
        // filled by the next.
        if (const auto place = FindPlaceholder(text, 0)) Fill(text, *place, param);
    }
    return text;
}

std::string GameLocalisationService::LocaliseTimeSpan(engine::TimeSpan span, GameTimeFormatType format, engine::TimeSpan minimum) const {
    // With the default minimum, a negative span is written as zero.
    return m_localisationManager->TimeLocalisationManager().LocaliseTimeSpan(std::max(span, minimum), format);
}

}  // namespace presentation
