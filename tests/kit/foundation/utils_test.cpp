#include <gmock/gmock.h>
#include <set>

#include "engine/base/main_loop.h"
#include "fake_clock.h"
#include "kit/foundation/build/plugin_manager.h"
#include "kit/foundation/json.h"
#include "kit/foundation/utils/cache_bank.h"
#include "kit/foundation/utils/currency_utils.h"
#include "kit/foundation/utils/date_time_utils.h"
#include "kit/foundation/utils/dictionary_utils.h"
#include "kit/foundation/utils/general_pool.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/foundation/utils/range.h"
#include "kit/foundation/utils/serialisable_dictionary.h"
#include "kit/foundation/utils/text_utils.h"
#include "kit/foundation/utils/value_reference.h"
#include "kit/foundation/utils/weighted_item_collection.h"
#include "kit/foundation/utils/yield_alarm_clock.h"
#include "log_lines.h"

namespace foundation {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(ListUtilsTest, ASeedAlwaysGivesTheSameOrder) {
    std::vector<int> first{1, 2, 3, 4, 5, 6, 7, 8}, second = first;
    ListUtils::SeededShuffle(first, 42);
    ListUtils::SeededShuffle(second, 42);
    EXPECT_EQ(first, second);
    EXPECT_THAT(first, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
    EXPECT_NE(first, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
}

TEST(ListUtilsTest, FindsAndPicks) {
    engine::Random random(7);
    engine::List<int> numbers{1, 2, 3, 4};
    const auto isEven = [](int number) { return number % 2 == 0; };
    *ListUtils::Find(numbers, isEven) = 6;
    EXPECT_THAT(numbers, ElementsAre(1, 6, 3, 4));
    EXPECT_FALSE(ListUtils::Find(numbers, [](int number) { return number > 6; }));

    std::set<int> picked;
    for (int i = 0; i < 50; ++i) picked.insert(*ListUtils::PickRandomWithPredicate(numbers, isEven, random));
    EXPECT_THAT(picked, ElementsAre(4, 6));
    EXPECT_FALSE(ListUtils::PickRandomWithPredicate(numbers, [](int) { return false; }, random));

    for (const int outside : {-1, 4}) {
        EXPECT_FALSE(ListUtils::TryGetElement(numbers, outside));
        EXPECT_FALSE(ListUtils::TryRemove(numbers, outside));
    }
    EXPECT_EQ(ListUtils::TryRemove(numbers, 3), 4);
    EXPECT_EQ(*ListUtils::TryGetElement(numbers, 2), 3);

    const engine::List<std::string> words{"bee", "ape", "bear", "cat", "ant"};
    EXPECT_THAT(ListUtils::DistinctBy(words, [](const std::string& word) { return word[0]; }), ElementsAre("bee", "ape", "cat"));
}

TEST(ListUtilsTest, KeepsSortedListsSorted) {
    struct {
        std::vector<int> list, taken, left;
    } const cases[] = {
        {{1, 2, 2, 3, 5}, {2, 4, 5}, {1, 2, 3}},
        {{2, 2, 2}, {2, 2}, {2}},
        {{1, 2}, {}, {1, 2}},
        {{}, {1}, {}},
    };
    for (auto [list, taken, left] : cases) {
        ListUtils::RemoveSortedElementsFromSortedList(list, taken);
        EXPECT_EQ(list, left);
    }

    engine::List<int> rising{1, 3, 5}, falling{5, 3, 1};
    EXPECT_EQ(ListUtils::InsertSorted(rising, 4), 2);
    EXPECT_EQ(ListUtils::InsertSorted(falling, 0, std::greater<>()), 3);
    EXPECT_THAT(rising, ElementsAre(1, 3, 4, 5));

    ListUtils::TryAddToHistory(rising, 9, 4);
    ListUtils::TryAddToHistory(rising, 8, 5);
    EXPECT_THAT(rising, ElementsAre(3, 4, 5, 9, 8));
}

TEST(DictionaryUtilsTest, MergesAndComparesWhateverTheOrder) {
    using Map = engine::OrderedMap<std::string, int>;
    const Map merged = DictionaryUtils::MergeLeft(Map{{"a", 1}}, Map{{"a", 2}}, Map{{"b", 3}});
    EXPECT_THAT(merged, ElementsAre(Pair("a", 2), Pair("b", 3)));
    EXPECT_TRUE(DictionaryUtils::CompareDictionaryContent(merged, Map{{"b", 3}, {"a", 2}}));
    for (const Map& other : {Map{}, Map{{"a", 2}}, Map{{"a", 2}, {"b", 4}}, Map{{"a", 2}, {"c", 3}}})
        EXPECT_FALSE(DictionaryUtils::CompareDictionaryContent(merged, other));
}

TEST(TextUtilsTest, CutsBetweenCharacters) {
    struct {
        const char* text;
        std::size_t length;
        const char* cut;
    } const cases[] = {{"abc", 3, "abc..."}, {"ab", 3, "ab"},     {"abcd", 2, "ab..."}, {"abc", 0, ""},
                       {"", 0, ""},          {"äöü", 2, "äö..."}, {"äö", 3, "äö"}};
    for (const auto& [text, length, cut] : cases) EXPECT_EQ(Truncate(text, length, "..."), cut) << text << " " << length;
}

TEST(TextUtilsTest, HashesAreTheSameEverywhere) {
    EXPECT_EQ(GetStableHashCode("abc"), 0x889BB4A3u);
    EXPECT_EQ(GetStableHashCode(""), 0u);
    EXPECT_EQ(StripControlChars("a\tb\nÄ~\x7F"), "ab~\x7F");
}

TEST(TextUtilsTest, ReadsParameters) {
    EXPECT_THAT(ParamStringUtils::CreateDictionaryFromParamString(" a = 1 ;;b=2;c=;=d;e", ';', '='),
                ElementsAre(Pair("a", "1"), Pair("b", "2")));
    EXPECT_THROW(ParamStringUtils::CreateDictionaryFromParamString("a=1;a=2", ';', '='), engine::Error);
}

TEST(RangeTest, HoldsItsEnds) {
    const Range<int> small{1, 3}, none{3, 1};
    EXPECT_TRUE(small.ContainsValue(1) && small.ContainsValue(3) && !small.ContainsValue(4) && !none.ContainsValue(2));
    EXPECT_TRUE(small.IsInsideRange(small));
    EXPECT_FALSE(none.IsInsideRange(small) || small.ContainsRange(none));
    const FloatRange bands[] = {{0, 10}, {10, 20}};
    EXPECT_EQ(RangeUtils::FindCorrectRange(bands, 10.f), 0);
    EXPECT_EQ(RangeUtils::FindCorrectRange(bands, 20.f), 1);
    EXPECT_EQ(RangeUtils::FindCorrectRange(bands, 20.5f), std::nullopt);
}

TEST(WeightedItemCollectionTest, PicksByWeight) {
    using Cards = WeightedItemCollection<BaseWeightedItem<std::string>>;
    const auto cards = Json::Deserialize<Cards>(
        R"([{"Item": "a", "Weight": 1}, {"Item": "b", "Weight": 2}, {"Item": "none", "Weight": 0}, {"Item": "c", "Weight": 3}])");
    const std::string picks[] = {"a", "b", "b", "c", "c", "c", "c"};
    for (int value = 0; value < 7; ++value) EXPECT_EQ(cards.TryGetItem(value)->Item(), picks[value]) << value;
    EXPECT_EQ(cards.TryGetItem(-1)->Item(), "a");
    EXPECT_EQ(cards.IndexOf(*cards.TryGetItem(5)), 3);

    engine::Random random(1);
    EXPECT_FALSE(Cards().TryGetRandomItem(random));
    Cards weightless;
    weightless.AddItem({"first", 0});
    weightless.AddItem({"second", 0});
    EXPECT_EQ(weightless.TryGetRandomItem(random)->Item(), "first");
}

class Watcher : public engine::Living {
public:
    void Note(const int& value) { values.push_back(value); }
    std::vector<int> values;
};

TEST(ValueReferenceTest, TellsOfNewValuesOnly) {
    IntReference coins(5);
    Watcher watcher;
    coins.ValueChanged.Add(&watcher, &Watcher::Note);
    coins.SetValue(5);
    Json::Populate("7", coins);
    EXPECT_THAT(watcher.values, ElementsAre(7));
    EXPECT_EQ(Json::Serialize(coins), "7");
}

TEST(SerialisableDictionaryTest, StandsAsKeysAndValues) {
    using Map = SerialisableDictionary<int, std::string>;
    constexpr const char* k_stored = R"({"m_keys":[2,1],"m_values":["b","a"]})";
    const Map map = Json::Deserialize<Map>(k_stored);
    EXPECT_THAT(map, ElementsAre(Pair(2, "b"), Pair(1, "a")));
    EXPECT_EQ(Json::Serialize(map), k_stored);
    EXPECT_THROW(Json::Deserialize<Map>(R"({"m_keys":[1,2],"m_values":["b"]})"), engine::DataError);
    EXPECT_THROW(Json::Deserialize<Map>(R"({"m_keys":[1,1],"m_values":["b","c"]})"), engine::DataError);
}

TEST(YieldAlarmClockTest, EachSliceLastsItsBudget) {
    engine::MainLoop loop;
    FakeClock clock;
    std::vector<std::string> lines;
    YieldAlarmClock alarm(clock, 200, true, "Packs", [&](const std::string& line) { lines.push_back(line); });
    clock.Advance(engine::TimeSpan::Milliseconds(199));
    EXPECT_TRUE(alarm.YieldIfDue().IsCompleted());
    clock.Advance(engine::TimeSpan::Milliseconds(1));
    const auto yield = alarm.YieldIfDue();
    EXPECT_FALSE(yield.IsCompleted());
    EXPECT_TRUE(alarm.YieldNow().IsCompleted());

    clock.Advance(engine::TimeSpan::Milliseconds(50));
    loop.Pass();
    EXPECT_FALSE(alarm.ShouldYield(false));
    clock.Advance(engine::TimeSpan::Milliseconds(200));
    EXPECT_TRUE(alarm.ShouldYield(false));
    alarm.AcknowledgeYield();
    EXPECT_FALSE(alarm.ShouldYield(false));
    EXPECT_THAT(lines,
                ElementsAre("Packs should yield because current time 200 ms > scheduled yield time 200 ms.", "Packs yielding at 200 ms.",
                            "Packs already yielding at 200.", "Packs resuming after 50 ms.", "Packs acknowledging yield at 450 ms."));
}

TEST(CacheBankTest, KeepsWhatSomebodyHolds) {
    int loads = 0;
    const auto load = [&](std::string_view path) { return path == "missing" ? nullptr : std::make_shared<int>(++loads); };
    CacheBank<int> bank;
    auto first = bank.Load("coin", load);
    EXPECT_EQ(bank.Load("coin", load), first);
    EXPECT_EQ(bank.CacheObject("coin", std::make_shared<int>(9)), first);
    first = nullptr;
    EXPECT_EQ(bank.TryGetObject("coin"), nullptr);
    EXPECT_EQ(*bank.Load("coin", load), 2);
    EXPECT_EQ(bank.Load("missing", load), nullptr);
}

class Coin : public GeneralPoolItem {
public:
    int resets = 0;

protected:
    void DerivedOnPooledItemReset() override { ++resets; }
};

TEST(GeneralPoolTest, LendsWhatWasReturnedLast) {
    GeneralPool<Coin> pool(3), small(0);
    EXPECT_EQ(small.NumberFreeItems(), 1);
    Coin& a = *pool.GetItem();
    Coin& b = *pool.GetItem();
    pool.GetItem();
    EXPECT_FALSE(pool.GetItem());
    small.ReturnToPool(a);
    EXPECT_FALSE(a.IsFree());
    a.ReturnToPool();
    b.ReturnToPool();
    b.ReturnToPool();
    EXPECT_EQ(pool.NumberFreeItems(), 2);
    EXPECT_EQ(pool.GetItem().Get(), &b);
    EXPECT_EQ(b.resets, 2);
    pool.ReturnAllToPool();
    EXPECT_EQ(pool.NumberFreeItems(), 3);
}

struct BrokenPlugin : PluginDefinition {
    static constexpr const char* k_typeName = "Quorvel.Plugins.BrokenPlugin";
    BrokenPlugin() : PluginDefinition("Broken", PluginCategory::Other) {}
    void Initialise() override { throw engine::Error("no key"); }
};
struct WorkingPlugin : PluginDefinition {
    static constexpr const char* k_typeName = "Quorvel.Plugins.WorkingPlugin";
    WorkingPlugin() : PluginDefinition("Working", PluginCategory::Other, "1.2") {}
};
const engine::Registered<BrokenPlugin> s_broken;
const engine::Registered<WorkingPlugin> s_working;

TEST(PluginManagerTest, SetsUpEachPluginOnce) {
    LogLines lines;
    const FakeClock clock;
    PluginManager manager(clock);
    manager.Initialise(PluginCategory::Other);
    EXPECT_THAT(lines.warnings, ElementsAre("[PluginManager] Failed to initialize plugin: Broken because of exception 'no key'"));
    manager.Initialise(PluginCategory::Other);
    EXPECT_THAT(lines.warnings.back(), testing::EndsWith("'Working' which is already in the state 'Initialized'"));
    EXPECT_EQ(WorkingPlugin().ToString(), "Plugin Other.Working v.1.2");
}

TEST(CurrencyUtilsTest, KnowsSymbols) {
    EXPECT_EQ(CurrencyUtils::AmountText("USD", 50), "$50");
    EXPECT_EQ(CurrencyUtils::Currencies("AED"), "\u062F.\u0625.\u200F");
    EXPECT_EQ(CurrencyUtils::Currencies("ZWL"), "Z$");
    EXPECT_EQ(CurrencyUtils::AmountText("CNH", 50), "50");
}

TEST(DateTimeUtilsTest, FindsTheNextDayOfTheWeek) {
    using engine::DateTime;
    const auto saturday = DateTime::Utc(2026, 3, 14, 15), sunday = DateTime::Utc(2026, 3, 15);
    const auto next = [](DateTime from, int weeks) {
        return DateTimeUtils::GetDayOfWeekOnOrAfterWithWeekOffset(from, DayOfWeek::Saturday, weeks);
    };
    EXPECT_EQ(next(saturday, 0), DateTime::Utc(2026, 3, 14));
    EXPECT_EQ(next(sunday, 0), DateTime::Utc(2026, 3, 21));
    EXPECT_EQ(next(saturday, 1), DateTime::Utc(2026, 3, 21));
}

}  // namespace
}  // namespace foundation
