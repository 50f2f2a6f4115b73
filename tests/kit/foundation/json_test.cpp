/*
 * Tests how records become JSON and come back, through Json, JsonUtils, the converters and the
 * reader for hand-written parsing. A type lists its members in Describe, and that one list serves
 * both directions. Many tests compare whole texts, so the order of members in Describe matters.
 * Two kinds of failure are kept apart: SyntaxError for text that is no JSON, and DataError for
 * JSON that doesn't fit the type. ParseJson is strict, while ParseForeignJson replaces single bad
 * values and keeps the rest.
 */
#include <gmock/gmock.h>

#include "engine/base/colour.h"
#include "engine/base/date_time.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/hyphenated_naming_strategy.h"
#include "kit/foundation/json_converters.h"
#include "kit/foundation/json_reader.h"
#include "kit/foundation/json_utils.h"
#include "log_lines.h"

namespace foundation {
namespace {

enum class Rarity { Common, Rare };

// The initial values differ from zero, so that a member left alone can be told from one that was
// set to zero.
struct Prize {
    int coins = 5;
    Rarity rarity = Rarity::Rare;
    std::optional<std::string> title;
    void Describe(engine::Fields& f) { f("Coins", coins)("Rarity", rarity)("Title", title); }
};

struct Chest : engine::Described {
    Prize best;
    engine::List<Prize> prizes;
    void Describe(engine::Fields& f) override { f("Best", best)("Prizes", prizes); }
};
// The test that makes a Chest from its typeid relies on this registration.
const engine::Registered<Chest> s_chest;

struct Message {
    std::string gameCode, sizeZ;
    void Describe(engine::Fields& f) {
        // Stands between the record and its fields and changes the names on the way, for reading
        // as well as writing. "gameCode" becomes "game-code", but the capital that ends "sizeZ"
        // stays as it is.
        HyphenatedNamingStrategy names(f);
        names("gameCode", gameCode)("sizeZ", sizeZ);
    }
};

// A type that can't be written as JSON.
struct Broken {};

}  // namespace
}  // namespace foundation

// Has to stand outside the namespace foundation, since a template can only be specialised from a
// namespace that encloses its own. That is why the namespaces close above and open again below.
template <>
struct engine::DataForm<foundation::Broken> {
    static void Read(foundation::Broken&, const Value&, DataReader&) {}
    static Value Write(const foundation::Broken&, FieldStyle) { throw Error("broken"); }
};

namespace foundation {
namespace {

// Returns the message of the expected exception, or "no error" if nothing was thrown. An exception
// of another type isn't caught and fails the test.
template <class Error, class Call>
std::string ErrorOf(Call call) {
    try {
        call();
    } catch (const Error& error) {
        return error.what();
    }
    return "no error";
}

TEST(JsonTest, SettingsHoldForNestedRecords) {
    Chest chest;
    chest.prizes.emplace_back().coins = 0;
    EXPECT_EQ(Json::Serialize(chest), R"({"Best":{"Coins":5,"Rarity":1,"Title":null},"Prizes":[{"Coins":0,"Rarity":1,"Title":null}]})");
    // The default that is left out is the type's own, not the member's initial value: coins of 0
    // vanish, while coins of 5 are written although Prize starts with 5.
    EXPECT_EQ(Json::Serialize(chest, false, {engine::FieldStyle::OmitDefault | engine::FieldStyle::ByName}),
              R"({"Best":{"Coins":5,"Rarity":"Rare"},"Prizes":[{"Rarity":"Rare"}]})");
}

TEST(JsonTest, FillsWhatTheTextHas) {
    Chest chest;
    chest.best.title = "kept";
    // A member that the text lacks keeps its value, and an unknown one is skipped with all it
    // holds.
    Json::Populate(R"({"Best": {"Coins": 7, "Unknown": [1]}})", chest);
    EXPECT_EQ(chest.best.coins, 7);
    EXPECT_EQ(chest.best.title, "kept");
    Json::Populate(R"({"Best": {"Coins": 1, "Title": "new", "Coins": 2}})", chest);
    EXPECT_EQ(chest.best.coins, 2) << "of a repeated member the last counts";
    // Null for a whole record sets it back to its initial values, hence five coins and not zero.
    Json::Populate(R"({"Best": null})", chest);
    EXPECT_EQ(chest.best.coins, 5);

    const auto made = JsonUtils::DeserializeObject(typeid(Chest), R"({"Prizes": [{}]})");
    EXPECT_EQ(dynamic_cast<Chest&>(*made).prizes.size(), 1u);
}

TEST(JsonTest, ErrorsTellWhatIsWrong) {
    EXPECT_THROW(Json::Deserialize<Prize>("{"), engine::SyntaxError);
    using engine::DataError;
    // The message starts with the path to the bad value, counted from zero: "[1]" is the second
    // element.
    EXPECT_EQ(ErrorOf<DataError>([] { Json::Deserialize<engine::List<int>>("[1, \"x\"]"); }), "[1]: expected a whole number, found a text");
    EXPECT_EQ(ErrorOf<DataError>([] { Json::Deserialize<Chest>(R"({"Best": {"New": 1}})", {.failOnUnknownMembers = true}); }),
              "Best: there is no member \"New\"");
}

TEST(JsonUtilsTest, AFailedConversionIsLoggedAndThrown) {
    LogLines lines;
    // The error is logged under the name of the JsonUtils method and then still reaches the
    // caller.
    EXPECT_THROW(JsonUtils::ConvertToString(Broken()), engine::Error);
    EXPECT_THAT(lines.errors, testing::ElementsAre("foundation.JsonUtils::ConvertToString - broken"));
}

TEST(HyphenatedNamingStrategyTest, NamesMembers) {
    EXPECT_EQ(Json::Serialize(Message{"a", "b"}), R"({"game-code":"a","sizeZ":"b"})");
    EXPECT_EQ(Json::Deserialize<Message>(R"({"game-code": "a"})").gameCode, "a");
    EXPECT_EQ(HyphenatedNamingStrategy::ResolvePropertyName("ContentType"), "-content-type");
}

// ReadProperty is called for each member of the outer object. It may return without reading the
// value, as it does for "Version" and "End", and the reader still finds the next member.
// ReadCollection does the same for every object in the array.
class PrizeReader : public BaseCustomJsonReader<engine::List<Prize>> {
    void ReadProperty(JsonReader& reader, std::string_view name, engine::List<Prize>& target) override {
        if (name != "Prizes") return;
        ReadCollection(reader, target, [](JsonReader& from, std::string_view member, Prize& prize) {
            if (member == "Coins") prize.coins = from.ReadInteger();
            if (member == "Title") prize.title = from.ReadString();
        });
    }
};

TEST(JsonReaderTest, FillsObjectsByHand) {
    // The number 3 is no object and is skipped, so two prizes remain. The coins are the largest
    // value that an int of 32 bits holds; one more has to throw, as checked below.
    const auto prizes = PrizeReader().Read(R"({"Version": 1, /* now */ "Prizes": [3, {"Coins": 2147483647}, {"Title": "T"}], "End": 0})");
    ASSERT_EQ(prizes.size(), 2u);
    EXPECT_EQ(prizes[0].coins, 2147483647);
    EXPECT_EQ(prizes[1].title, "T");
    EXPECT_TRUE(PrizeReader().Read("null").empty());
    EXPECT_EQ(ErrorOf<engine::DataError>([] { PrizeReader().Read(R"({"Prizes": [{"Coins": "1"}]})"); }), "Expected Integer");
    EXPECT_THROW(PrizeReader().Read(R"({"Prizes": [{"Coins": 2147483648}]})"), engine::DataError);
}

struct Camera {
    glm::vec2 offset{1.5f, 2};
    glm::vec3 focus{0.1f, -2, 1e-7f};
    engine::List<glm::vec2> path{{1.5f, 2}};
    engine::Colour tint{1, 0.5f, 0, 1};
    engine::TimeSpan wait = engine::TimeSpan::Minutes(90);
    void Describe(engine::Fields& f) {
        // Each converter belongs to the one member it is passed with, so the same kind of vector
        // is written differently in "Offset" and in "Path": "(1.5, 2)" against "(1.50, 2.00)".
        f("Offset", offset, Vector2Converter())("Focus", focus, Vector3Converter())("Path", path, Vector2ArrayConverter());
        f("Tint", tint, ColorConverter())("Wait", wait, TimeSpanConverter());
    }
};

TEST(JsonConvertersTest, ValuesStandAsText) {
    const std::string text = Json::Serialize(Camera());
    EXPECT_EQ(
        text,
        R"x({"Offset":"(1.5, 2)","Focus":"(0.1, -2, 1e-07)","Path":["(1.50, 2.00)"],"Tint":"RGBA(1, 0.5, 0, 1)","Wait":"01:30:00"})x");
    // The braces replace the initial values of Camera. With those in place the comparison below
    // would hold even if nothing were read.
    Camera read{{}, {}, {}, {}, {}};
    Json::Populate(text, read);
    EXPECT_EQ(Json::Serialize(read), text);
}

TEST(JsonConvertersTest, ReadsLooseForms) {
    // Square brackets, uneven spaces and a third number are accepted for a vector of two. The
    // parts of the time span add up whatever their order: 1 hour and 2 days are 49 hours.
    const auto camera = Json::Deserialize<Camera>(R"({"Offset": "[3,4, 5]", "Path": null, "Wait": {"Hours": 1, "Days": 2}})");
    EXPECT_EQ(camera.offset, glm::vec2(3, 4));
    EXPECT_TRUE(camera.path.empty());
    EXPECT_EQ(camera.wait, engine::TimeSpan::Hours(49));

    // In turn: too few numbers, something that is no number, an empty text, an unknown part of a
    // time span, and a bare number in its place.
    for (const char* bad :
         {R"x({"Offset": "(1)"})x", R"x({"Offset": "(1, x)"})x", R"({"Offset": ""})", R"({"Wait": {"Weeks": 1}})", R"({"Wait": 5})"}) {
        EXPECT_THROW(Json::Deserialize<Camera>(bad), engine::DataError) << bad;
    }
}

TEST(JsonTest, AMembersOwnStyleEndsAtTheRecordThatItHolds) {
    struct Sparse {
        Prize best{.coins = 0};
        // The style holds for the field "Best" alone. Inside the prize the caller's style counts
        // again, so the zero, the null and the number for the rarity are all written.
        void Describe(engine::Fields& f) { f("Best", best, engine::FieldStyle::OmitDefault | engine::FieldStyle::ByName); }
    };
    EXPECT_EQ(Json::Serialize(Sparse()), R"({"Best":{"Coins":0,"Rarity":1,"Title":null}})");
}

// "Name" must be there and have a value. "Config" must be there too, but may be null.
struct Command {
    std::optional<std::string> name, config;
    void Describe(engine::Fields& f) {
        f("Name", name, engine::FieldStyle::Required)("Config", config, engine::FieldStyle::RequiredOrNull);
    }
};

TEST(JsonTest, RequiredMembersMustBeThere) {
    const std::pair<const char*, const char*> cases[] = {
        {R"([{"Name": "a", "Config": null}])", "no error"},
        {R"([{"name": "a", "CONFIG": "b"}])", "no error"},
        {R"([{"Config": "b"}])", "[0].Name: this required member is missing"},
        {R"([{"Name": null, "Config": "b"}])", "[0].Name: this required member is null"},
        {R"([{"Name": "a"}])", "[0].Config: this required member is missing"},
    };
    for (const auto& [text, error] : cases) {
        EXPECT_EQ(ErrorOf<engine::DataError>([&] { Json::Deserialize<engine::List<Command>>(text); }), error) << text;
    }
    // The rule holds for writing as well: a missing name throws, while a missing config is written
    // as null.
    EXPECT_THROW(Json::Serialize(Command()), engine::DataError);
    EXPECT_EQ(Json::Serialize(Command{.name = "a"}), R"({"Name":"a","Config":null})");
}

TEST(JsonTest, ANumberFlagOrDateThatIsNullCountsAsMissing) {
    // None of the initial values is zero, so a null that was read as zero or false would change
    // the text compared below.
    struct Rank {
        int place = 7;
        double share = 0.5;
        bool isOwn = true;
        engine::DateTime since = engine::DateTime::FromUnixSeconds(60);
        void Describe(engine::Fields& f) { f("Place", place)("Share", share)("IsOwn", isOwn)("Since", since); }
    };
    EXPECT_EQ(Json::Serialize(Json::Deserialize<Rank>(R"({"Place": null, "share": null, "IsOwn": null, "Since": null})")),
              Json::Serialize(Rank()));
}

TEST(JsonTest, HalfACharacterFromOutsideCostsOnlyItself) {
    // Half a surrogate pair becomes U+FFFD. In the second case two stray halves come before a
    // whole pair, which must stay one character. In the third the backslashes pair up among
    // themselves, so the first "ud83d" is plain text. The last ends with the first byte of a
    // two-byte UTF-8 character.
    const std::pair<std::string, std::string> k_cases[] = {
        {R"("Zoe \ud83d")", "Zoe \uFFFD"},
        {R"("\uDE00\ud83d\uD83D\ude00")", "\uFFFD\uFFFD\U0001F600"},
        {R"("\\\\ud83d \ud83d")", R"(\\ud83d )"
                                  "\uFFFD"},
        {"\"a\xC3\"", "a\uFFFD"},
    };
    for (const auto& [written, read] : k_cases) {
        EXPECT_THROW(engine::ParseJson(written), engine::SyntaxError) << written;
        EXPECT_EQ(engine::ParseForeignJson(written).AsText(), read) << written;
    }
    // The repair doesn't excuse other errors: an array that never closes is still refused.
    EXPECT_THROW(engine::ParseForeignJson("[\"\\ud83d\", "), engine::SyntaxError);
}

TEST(JsonTest, WhatIsNestedTooDeeplyFromOutsideCostsOnlyItself) {
    std::string deep = R"({"a": [1, {"b": 2}], "a": 3})";
    // Wraps the value 1100 times, in arrays and objects by turns, so that both kinds of nesting
    // count towards the limit.
    for (int i = 0; i < 1100; ++i) deep = i % 2 == 0 ? "[" + deep + ", 4]" : R"({"x": )" + deep + "}";
    const std::string written = "[" + deep + R"(, {"Name": "Zoe"}])";
    EXPECT_THROW(engine::ParseJson(written), engine::SyntaxError);
    const engine::Value read = engine::ParseForeignJson(written);
    ASSERT_EQ(read.AsArray().size(), 2);
    EXPECT_EQ(read.AsArray()[1].Find("Name")->AsText(), "Zoe");
    // Brackets that never close are no single bad value, so this is an error for the whole text.
    EXPECT_THROW(engine::ParseForeignJson(std::string(1000000, '[')), engine::SyntaxError);
}

// One player's profile stands in the same answer as those of all others on his leaderboard.
TEST(JsonTest, ANumberFromOutsideThatIsTooLargeCostsOnlyItself) {
    for (const std::string number : {"1e999", "-1.5E+400", "NaN", "-Infinity"}) {
        // The text "1e999 \" NaN" only looks like bad numbers and must come through unchanged.
        // Finding its end means heeding the escaped quote, and the string after it ends right
        // behind an escaped backslash.
        const std::string others = R"([1500.0,true,-7,"1e999 \" NaN","\\"],)", written = "[" + others + R"({"a":)" + number + "}]";
        EXPECT_THROW(engine::ParseJson(written), engine::SyntaxError) << number;
        EXPECT_EQ(engine::WriteJson(engine::ParseForeignJson(written)), "[" + others + R"({"a":null}])") << number;
    }
    // Each text breaks off or goes wrong after the number that is too large, and must be refused
    // although that number alone would be forgiven.
    for (const char* broken : {"[1e999", "[1e999, \"", "[1e999, \"\\", "[1e999, nothing]"}) {
        EXPECT_THROW(engine::ParseForeignJson(broken), engine::SyntaxError) << broken;
    }
}

TEST(JsonTest, TheExactNameCountsBeforeAnotherCase) {
    EXPECT_EQ(Json::Deserialize<Prize>(R"({"coins": 1})").coins, 1);
    // The exact name stands between the two others, so neither the first nor the last member wins
    // by its place.
    EXPECT_EQ(Json::Deserialize<Prize>(R"({"coins": 1, "Coins": 2, "COINS": 3})").coins, 2);
}

TEST(JsonTest, NoRecordDiffersFromUnreadable) {
    // Empty text, blanks and null all mean that there is no record, whereas "{}" is a record with
    // its initial values and "nul" is an error.
    for (const char* text : {"", " \n", "null"}) EXPECT_FALSE(Json::DeserializeOrNone<Prize>(text)) << text;
    EXPECT_TRUE(Json::DeserializeOrNone<Prize>("{}"));
    EXPECT_THROW(Json::DeserializeOrNone<Prize>("nul"), engine::SyntaxError);
}

enum class Paper { Terms, Rules };
// The parameter has no name because only its type matters: it picks the overload for Paper. With
// these texts the values are written as text without the ByName style that Rarity needs, and a
// text not in the list is refused.
constexpr auto WireTexts(Paper) {
    return std::to_array<engine::WireText<Paper>>({{Paper::Terms, "terms-of-use"}, {Paper::Rules, "RULES_2"}});
}

TEST(JsonTest, EnumerationsUseTheirWireTexts) {
    EXPECT_EQ(Json::Serialize(std::vector{Paper::Rules, Paper::Terms}), R"(["RULES_2","terms-of-use"])");
    EXPECT_EQ(Json::Deserialize<Paper>(R"("RULES_2")"), Paper::Rules);
    EXPECT_THROW(Json::Deserialize<Paper>(R"("privacy")"), engine::DataError);
}

}  // namespace
}  // namespace foundation
