// The small parts that the puzzle engine is put together from.
#include <fmt/core.h>
#include <gtest/gtest.h>

#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/conditions.h"
#include "match3/core/basics/flags.h"
#include "match3/core/basics/rng.h"
#include "match3/core/entities/contact_tracker.h"
#include "match3/core/entities/movement_curves.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/core/grid/grid_format.h"

namespace match3 {
namespace {

class Heard : public engine::Living {
public:
    void OnBool(bool value) { values.push_back(value); }
    std::vector<bool> values;
};

TEST(Match3Numbers, GraphIsLevelBeyondItsEndsAndNeverDividesByZero) {
    const NumberGraph graph({{0, 0}, {1, 10}, {1, 20}, {2, 10}});
    const std::pair<Number, Number> cases[] = {{-1, 0}, {0.5f, 5}, {1, 20}, {1.5f, 15}, {7, 10}};
    for (const auto& [x, y] : cases) EXPECT_FLOAT_EQ(graph.GetValue(x), y) << x;
    EXPECT_EQ(NumberGraph().GetValue(3), 0);
    EXPECT_EQ(Clamp(5, 3, 1), 1);
}

TEST(Match3Rng, KeepsToItsRangesAndRepeatsItself) {
    RNG a(-5);
    RNG b(-5);
    for (int i = 0; i < 1000; ++i) {
        const int drawn = a.NextInt(-2, 3);
        EXPECT_EQ(drawn, b.NextInt(-2, 3));
        EXPECT_TRUE(drawn >= -2 && drawn < 3);
    }
    EXPECT_EQ(a.NextInt(5, 6), 5);
    EXPECT_EQ(a.NextInt(0, 0), 0);
    EXPECT_THROW(a.NextInt(1, 0), engine::Error);
}

TEST(Match3Conditions, TellChangesOnly) {
    ObservableBool flag;
    ObservableValueCondition<bool> isOff(flag, false);
    AndLogicConditionListBase all(true);
    Heard heard;
    all.ConditionChanged.Add(&heard, &Heard::OnBool);
    EXPECT_FALSE(all.CurrentState());  // never evaluated
    all.AddCondition(isOff);
    flag.SetValue(false);
    flag.SetValue(true);
    flag.SetValue(true);
    flag.SetValue(false);
    EXPECT_EQ(heard.values, (std::vector<bool>{true, false, true}));
    all.RemoveCondition(isOff);
    flag.SetValue(true);
    EXPECT_TRUE(all.CurrentState());
}

TEST(Match3Conditions, AnEmptyListIsTrueOnceEvaluated) {
    AndLogicConditionListBase all(true);
    OrLogicConditionListBase any(true);
    EXPECT_TRUE(all.Evaluate());
    EXPECT_FALSE(any.Evaluate());
    EXPECT_TRUE(all.CurrentState());
}

TEST(Match3CallbackList, CallsThoseThatWereThereWhenItBegan) {
    struct Listener : ICallbackListener<int&> {
        void ReceiveCallback(int& calls) override {
            ++calls;
            list->RemoveListener(*this);
            if (next) list->AddListener(*next);
        }
        CallbackList<int&>* list = nullptr;
        Listener* next = nullptr;
    };
    CallbackList<int&> list;
    Listener second;
    Listener first;
    first.list = second.list = &list;
    first.next = &second;
    EXPECT_TRUE(list.AddListener(first));
    EXPECT_FALSE(list.AddListener(first));
    int calls = 0;
    list.InvokeCallback(calls);
    EXPECT_EQ(calls, 1);
    list.InvokeCallback(calls);
    EXPECT_EQ(calls, 2);
}

TEST(Match3ContactTracker, AContactLastsUntilItsLastSourceIsGone) {
    using enum ContactTrackerReturnEnum;
    ContactTracker<int, char> tracker;
    int a = 0, b = 0, c = 0;
    char s1 = 0, s2 = 0;
    EXPECT_EQ(tracker.TryAddSource(a, s1), OK_StatusChange);
    EXPECT_EQ(tracker.TryAddSource(a, s1), Error);
    EXPECT_EQ(tracker.TryAddSource(a, s2), OK_NoStatusChange);
    EXPECT_EQ(tracker.TryGetSingle().Get(), &a);
    EXPECT_EQ(tracker.TryAddSource(b, s1), OK_StatusChange);
    EXPECT_EQ(tracker.TryAddSource(c, s1), OK_NoStatusChange);
    EXPECT_EQ(tracker.TryRemoveAllSources(b), OK_NoStatusChange);
    EXPECT_EQ(tracker.Contacts(), (std::vector{&a, &c}));
    EXPECT_EQ(tracker.TryRemoveSource(a, s1), OK_NoStatusChange);
    EXPECT_EQ(tracker.TryRemoveSource(a, s2), OK_StatusChange);
    EXPECT_TRUE(tracker.Status.IsEqual(ContactTrackerStatusEnum::Single));
    EXPECT_EQ(tracker.TryRemoveAll(), OK_StatusChange);
    EXPECT_EQ(tracker.TryRemoveAll(), OK_NoStatusChange);
}

TEST(Match3Containers, OneOrMoreKeepsItsOrder) {
    int a = 0, b = 0;
    OneOrMore<int*> items;
    items.Add(&a);
    EXPECT_FALSE(items.TryAddUnique(&a));
    items.Add(&b);
    EXPECT_EQ(std::vector(items.begin(), items.end()), (std::vector{&a, &b}));
    EXPECT_TRUE(items.Remove(&a));
    EXPECT_EQ(items.First(), &b);
    EXPECT_TRUE(items.Remove(&b));
    EXPECT_FALSE(items.Any());
    items.Add(&a);
    EXPECT_EQ(items.First(), &a);
    EXPECT_EQ(items.Count(), 1);
}

// A filter that groups words by their length.
class ByLength : public GroupFilterBase<std::string, int> {
public:
    using GroupFilterBase::GroupFilterBase;

private:
    std::optional<int> TryDetermineFilter(const std::string& word) const override {
        return word.empty() ? std::nullopt : std::optional(static_cast<int>(word.size()));
    }
};

TEST(Match3Containers, AFilterSortsEntriesIntoGroups) {
    ByLength filter(true);
    EXPECT_EQ(filter.TryAdd("row", false), 3);
    EXPECT_EQ(filter.TryAdd("row", false), std::nullopt);
    EXPECT_EQ(filter.TryAdd("", false), std::nullopt);
    EXPECT_TRUE(filter.GetGroup(3)->Contains("row"));
    EXPECT_TRUE(filter.TryRemove("row"));
    EXPECT_FALSE(filter.TryRemove("row"));
}

TEST(Match3Flags, OverlayTouchesSharedPagesOnly) {
    FlagArray flags;
    FlagArray other;
    EXPECT_TRUE(other.TrySetFlag(70));
    EXPECT_FALSE(other.TrySetFlag(256));
    EXPECT_FALSE(flags.Overlay(other, false));
    flags.TrySetFlag(130);
    EXPECT_TRUE(flags.Overlay(other, false));
    EXPECT_TRUE(flags.GetFlag(70));
    EXPECT_TRUE(flags.Overlay(other, true));
    EXPECT_FALSE(flags.GetFlag(70));
    EXPECT_TRUE(flags.GetFlag(130));
    EXPECT_FALSE(flags.GetFlag(255));

    FlagTranslator names;
    EXPECT_EQ(names.TryGetFlagIndex("a", false), std::nullopt);
    EXPECT_EQ(names.TryGetFlagIndex("a", true), 0);
    EXPECT_EQ(names.TryGetFlagIndex("b", true), 1);
    EXPECT_EQ(names.TryGetFlagIndex("a", false), 0);
}

TEST(Match3GridFormat, TurnsAndOffsets) {
    const OrthogonalGridFormat format;
    EXPECT_EQ(format.GetInverseDirection(Direction::UpRight), Direction::DownLeft);
    EXPECT_EQ(format.GetPerpendicularDirection(Direction::Left), Direction::Up);
    EXPECT_EQ(format.GetCascadeDirection(Direction::Down, EntityCascadePolarityEnum::Positive), Direction::DownLeft);
    EXPECT_EQ(format.GetCascadeDirection(Direction::Up, EntityCascadePolarityEnum::Negative), Direction::UpLeft);
    EXPECT_EQ(format.TryGetOffsetDirection({0, -1}), Direction::Down);
    EXPECT_EQ(format.TryGetOffsetDirection({0, 2}), std::nullopt);
    EXPECT_EQ(format.GetCoordinatesFromPosition({2.9f, 0.99f}), (GridCoordinates{2, 0}));
    EXPECT_EQ((GridCoordinates{-1, 0}).ToText(), "(-1,0)");
}

TEST(Match3GridBounds, GrowByTheReadingTheyKeep) {
    const GridBounds bounds{{0, 0}, {0, 0}};
    EXPECT_EQ(bounds.ExpandToContain({2, 3}), (GridBounds{{0, 0}, {2, 3}}));
    EXPECT_EQ(bounds.ExpandToContainInclusive({2, 3}), (GridBounds{{0, 0}, {3, 4}}));
    EXPECT_EQ(bounds.ExpandToContain({-1, 5}).min, (GridCoordinates{-1, 0}));
    const GridBounds area{{0, 0}, {3, 2}};
    EXPECT_FALSE(area.Contains({3, 1}));
    EXPECT_TRUE(area.ContainsInclusive({3, 1}));
}

TEST(MovementCurves, BendAsTheyAreAskedTo) {
    const NumberVector2 start{0, 0};
    const NumberVector2 end{3, 0};
    const auto toText = [](EntityMovementUtils::ControlPoints points) {
        return fmt::format("({:.1f}, {:.1f}) ({:.1f}, {:.1f})", points.first.x, points.first.y, points.second.x, points.second.y);
    };
    EXPECT_EQ(toText(EntityMovementUtils::CreateCurveControlPoints(start, end)), "(1.9, 0.9) (2.3, 0.3)");
    EXPECT_EQ(toText(EntityMovementUtils::CreateCurveControlPointsWithPerpendicularDirection(false, start, end)),
              "(1.0, -0.9) (2.0, -0.6)");
    EXPECT_EQ(toText(EntityMovementUtils::CreateCurveControlPointsWithPerpendicularDirection(true, start, end)), "(1.0, 0.9) (2.0, 0.6)");
    EXPECT_EQ(toText(EntityMovementUtils::CreateCurveControlPoints(end, end)), "(3.0, 0.0) (3.0, 0.0)");

    SpeedCurveLineTraversal traversal(engine::Curve::Constant(0.9f), 10, 20);
    float position = 0;
    EXPECT_TRUE(traversal.TryCalculateNextPosition(0.1f, position));
    EXPECT_FLOAT_EQ(position, 11);
    EXPECT_FALSE(traversal.TryCalculateNextPosition(1, position));
    EXPECT_FLOAT_EQ(position, 20);
}

}  // namespace
}  // namespace match3
