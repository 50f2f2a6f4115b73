#include <fstream>
#include <gmock/gmock.h>
#include <map>

#include "fake_clock.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "log_lines.h"
#include "temp_folder.h"

namespace foundation {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The game's own tables, and those that a test adds.
class Resources : public IResourceLoader {
public:
    std::map<std::string, std::string, std::less<>> added;
    std::string missing;

    std::optional<std::string> LoadText(std::string_view path) const override {
        if (path == missing) return std::nullopt;
        if (const auto found = added.find(path); found != added.end()) return found->second;
        std::ifstream file("assets/" + std::string(path) + ".json");
        if (!file) return std::nullopt;
        return std::string(std::istreambuf_iterator<char>(file), {});
    }

    // Adds a language with all tables that a complete one has.
    void AddLanguage(const std::string& code, std::string texts = "{}") {
        added["Database/mtf_" + code] = std::move(texts);
        added["Database/TimeLocalisation/mtf_time_" + code] = "{}";
    }
};

class Locales : public IDeviceLocaleProvider {
public:
    std::vector<DeviceLocaleRepresentation> locales{{"en", "US", {}}};
    std::vector<DeviceLocaleRepresentation> GetPreferredLocales() const override { return locales; }
};

class Texts : public testing::Test {
protected:
    std::unique_ptr<LocalisationManager> Start() {
        return std::make_unique<LocalisationManager>(std::make_unique<BuiltInLanguagesProvider>(resources), device, files, encrypted,
                                                     clock);
    }

    TempFolder folder;
    FakeClock clock;
    UnencryptedFileSystem files{folder.Path()};
    EncryptedFileSystem encrypted{folder.Path(), "pass phrase", clock};
    Resources resources;
    Locales device;
    LogLines log;
};

TEST_F(Texts, TheDeviceChoosesTheLanguage) {
    for (const char* code : {"fr", "it", "de", "es", "es-419", "pt_BR", "ru", "ko", "ja", "zh_Hans", "zh_Hant"})
        resources.AddLanguage(code);
    BuiltInLanguagesProvider languages(resources);
    EXPECT_EQ(languages.AllLanguages().size(), 13u);
    const struct {
        std::vector<DeviceLocaleRepresentation> locales;
        const char *code, *englishCulture;
    } k_cases[] = {
        {{{"fr", "CA", {}}, {"en", "", {}}, {"en", "GB", {}}}, "fr", "en-GB"},
        {{{"en", "US", {}}}, "en", "en-US"},
        {{{"es", "MX", {}}}, "es-419", "en-US"},
        {{{"es", "419", {}}}, "es-419", "en-US"},
        {{{"es", "AR", {}}}, "es", "en-US"},
        {{{"zh", "TW", {}}}, "zh_Hant", "en-US"},
        {{{"zh", "HK", "Hant"}}, "zh_Hant", "en-US"},
        {{{"zh", "HK", {}}}, "zh_Hans", "en-US"},
        {{{"pt", "PT", {}}}, "pt_BR", "en-US"},
        {{{"nl", "NL", {}}, {"de", "DE", {}}}, "de", "en-US"},
        {{{"nl", "NL", {}}}, "en", "en-US"},
        {{}, "en", "en-US"},
    };
    for (const auto& [locales, code, englishCulture] : k_cases) {
        EXPECT_EQ(languages.GetRecommendedLanguage(locales)->LanguageCode(), code);
        EXPECT_EQ(languages.BaseLanguage()->CultureInfo()->IetfLanguageTag(), englishCulture);
    }
    EXPECT_THAT(log.errors, ElementsAre());
}

TEST_F(Texts, LanguagesWithoutWholeTablesAreLeftOut) {
    resources.AddLanguage("fr", "{\"a\": ");
    resources.AddLanguage("de", "[1]");
    resources.missing = "Database/TimeLocalisation/mtf_time_it";
    const BuiltInLanguagesProvider languages(resources);
    std::vector<std::string> codes;
    for (const auto& language : languages.AllLanguages()) codes.push_back(language->LanguageCode());
    EXPECT_THAT(codes, ElementsAre("en", "es", "es-419", "pt_BR", "ru", "ko", "ja", "zh_Hans", "zh_Hant", "ar"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Deserialisation failed!"), HasSubstr("Data validation failedd!")));
}

class Screen : public engine::Living {
public:
    void Refresh() { ++refreshes; }
    int refreshes = 0;
};

TEST_F(Texts, TheChosenLanguageOutlivesTheRun) {
    auto game = Start();
    Screen screen;
    game->LocaleChanged.Add(&screen, &Screen::Refresh);
    game->SetCurrentLanguage(game->GetLanguageWithCode("ar"));
    game->SetCurrentLanguage(game->GetLanguageWithCode("ar"));
    EXPECT_EQ(screen.refreshes, 1);
    EXPECT_EQ(Start()->CurrentLanguage()->LanguageCode(), "en");
    game->SavePersistedLanguage();
    EXPECT_EQ(Start()->CurrentLanguage()->LanguageCode(), "ar");
    game->DeletePersistedLanguage();
    EXPECT_EQ(Start()->CurrentLanguage()->LanguageCode(), "en");
}

TEST_F(Texts, LookupFallsBackToEnglishAndThenToTheKey) {
    resources.added["Database/mtf_en"] = R"({"Title[A]": "A {0}", "Title[B]": "B {0} and {1:00}", "Title[C]": "{{{0}}}"})";
    resources.AddLanguage("ko", R"({"Title[A]": "에이 {0}"})");
    device.locales = {{"ko", "KR", {}}};
    const auto game = Start();
    const auto& texts = game->TextLocalisationManager();
    const struct {
        const char* key;
        TextParameters parameters;
        const char* text;
    } k_cases[] = {
        {"Title[A]", {}, "에이 {0}"},         {"Title[A]", {7}, "에이 7"},
        {"Title[B]", {"x", 7}, "B x and 07"}, {"Title[B]", {1.5, "7"}, "B 1.5 and 7"},
        {"Title[B]", {"x"}, "Title[B]"},      {"Title[C]", {1}, "{1}"},
        {"Title[D]", {1}, "Title[D]"},
    };
    for (const auto& [key, parameters, text] : k_cases) EXPECT_EQ(texts.LookupString(key, parameters), text) << key;
    EXPECT_EQ(texts.LookupString({}), "NULL");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("for key Title[B]"), "Tried to look up null string"));

    TextLocalisationManager::QABuild = true;
    EXPECT_EQ(texts.LookupString("Title[B]", {1, 2}), "Title[B]");
    TextLocalisationManager::OutputBlank = true;
    EXPECT_EQ(texts.LookupString("Title[A]"), "");
    EXPECT_EQ(texts.LookupString("Title[B]"), "<color=red> ERROR </color>");
    TextLocalisationManager::QABuild = TextLocalisationManager::OutputBlank = false;
}

TEST_F(Texts, Durations) {
    using Format = TimeLocalisationManager::TimeFormatType;
    const auto game = Start();
    auto& times = game->TimeLocalisationManager();
    const struct {
        double seconds;
        Format format;
        const char* text;
    } k_cases[] = {
        {93'780, Format::Default, "1d 2h 3m"},
        {7'240, Format::LongVariable, "2h"},
        {7'500, Format::LongVariable, "2h 05m"},
        {45, Format::LongVariable, "45s"},
        {180, Format::LongVariable, "3m"},
        {187, Format::LongVariable, "3m 07s"},
        {-90, Format::LongVariable, "-30s"},
        {86'400, Format::ShortVariable, "1d 0h"},
        {7'500, Format::ShortVariable, "2h 5m"},
        {59.9, Format::ShortVariable, "59s"},
        {60, Format::ShortVariable, "1m 0s"},
        {5'400, Format::CompactVariable, "1:30:00"},
        {184, Format::CompactVariable, "03:04"},
        {7'384, Format::CompactMinuteSecond, "123:04"},
        {93'784, Format::LongHourMinuteSecond, "26:03:04"},
        {7'384, Format::LongMinuteSecond, "123m 04s"},
    };
    for (const auto& [seconds, format, text] : k_cases) {
        EXPECT_EQ(times.LocaliseTimeSpan(engine::TimeSpan::Seconds(seconds), format), text) << seconds << " " << engine::EnumName(format);
    }
    EXPECT_EQ(times.LocaliseTimeSpanLongVariable(engine::TimeSpan::Hours(30), false), "30h");
    EXPECT_THROW(times.LocaliseTimeSpan({}, Format::Custom), engine::Error);

    // Every language has every text.
    for (const auto& language : game->LanguagesProvider().AllLanguages()) {
        game->SetCurrentLanguage(language);
        for (const auto& test : k_cases) EXPECT_NO_THROW(times.LocaliseTimeSpan(engine::TimeSpan::Seconds(test.seconds), test.format));
    }
}

TEST_F(Texts, NumbersDatesAndRanks) {
    const auto game = Start();
    auto& numbers = game->NumbersLocalisationManager();
    EXPECT_EQ(numbers.FormatDoubleToString(1'234'567.5), "1,234,568");
    EXPECT_EQ(numbers.FormatDoubleToString(2.5), "3");
    EXPECT_EQ(numbers.FormatDoubleToString(-0.2), "0");
    numbers.Abbreviate = true;
    const std::pair<double, const char*> k_amounts[] = {{999, "999"}, {1'500, "2K"}, {999'999, "1,000K"},
                                                        {2e6, "2M"},  {3e9, "3B"},   {-5'000, "-5,000"}};
    for (const auto& [amount, text] : k_amounts) EXPECT_EQ(numbers.FormatDoubleToString(amount), text);

    const auto& texts = game->TextLocalisationManager();
    for (const char* rank : {"1st", "2nd", "3rd", "4th", "11th", "12th", "13th", "20th", "21st", "111th", "112th", "1003rd"}) {
        const std::string number(rank, std::strlen(rank) - 2);
        EXPECT_EQ(texts.FormatRelativePosition(number), rank);
    }
    EXPECT_EQ(texts.FormatRelativePosition("first"), "first");

    auto& dates = game->DateLocalisationManager();
    const auto date = engine::DateTime::Utc(2026, 3, 14, 15, 9, 26);
    EXPECT_EQ(dates.LocaliseDateTime(date), "3/14/26, 3:09:26\u202fPM");
    dates.Format = "d MMMM yyyy";
    const std::pair<const char*, const char*> k_cultures[] = {
        {"de-DE", "14 März 2026|1.234,50"}, {"ar", "14 مارس 2026|1,234.50"}, {"en-IN", "14 March 2026|1,234.50"}};
    for (const auto& [name, text] : k_cultures) {
        const CultureInfo culture(name);
        EXPECT_EQ(culture.FormatDateTime(date, "d MMMM yyyy") + "|" + culture.FormatNumber(1234.5, "N2"), text);
    }
    EXPECT_EQ(CultureInfo::InvariantCulture()->FormatDateTime({}, "yyyy-MM-dd HH:mm"), "0001-01-01 00:00");
    for (const char* unknown : {"en-", "en-XQ", "qq", "not a tag"}) EXPECT_THROW(CultureInfo{unknown}, engine::Error) << unknown;

    game->SetCurrentLanguage(game->GetLanguageWithCode("ar"));
    EXPECT_EQ(texts.FormatRelativePosition("1"), "1");
}

}  // namespace
}  // namespace foundation
