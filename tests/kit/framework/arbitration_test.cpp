/*
 * Checks how competing bids settle on one value, first in a single arbitrator and then in a
 * manager that keeps a value per enum element. Both fixtures subscribe to change events and append
 * them to a string, which the tests read and empty between steps. The arbitrator's reports are
 * there as soon as a bid comes or goes, while the manager's are read after an Update, which sums
 * up the bids made before it.
 */
#include <gmock/gmock.h>

#include "kit/framework/arbitration/arbitration_manager.h"

using namespace framework;
using testing::ElementsAre;

namespace {

using Arbitrator = SortedListArbitrator<int, int>;

class ArbitratorTest : public testing::Test, public engine::Living {
protected:
    ArbitratorTest() {
        arbitrator.OnWinningContestantChangedEvent.Add(this, &ArbitratorTest::OnWinner);
        arbitrator.OnValueChangedEvent.Add(this, &ArbitratorTest::OnValue);
    }

    Arbitrator::ContestantPtr Add(const char* name, int bid, int value) {
        auto added = std::make_shared<ArbitrationContestant<int, int>>(bid, value, name);
        EXPECT_TRUE(arbitrator.AddContestant(added));
        return added;
    }
    std::string Reports() { return std::exchange(m_reports, {}); }

    Arbitrator arbitrator{true, 0};

private:
    void OnWinner(const Arbitrator::ContestantPtr& winner) { m_reports += (winner ? winner->Name() : "none") + " "; }
    void OnValue(const int& value) { m_reports += "=" + std::to_string(value) + " "; }

    std::string m_reports;
};

TEST_F(ArbitratorTest, ReportsAChangeOfWinnerThenOfValue) {
    const auto a = Add("a", 1, 0);
    EXPECT_EQ(Reports(), "a ");  // no change is reported, because the contestant wants the value that holds already
    EXPECT_FALSE(arbitrator.AddContestant(a));
    const auto b = Add("b", 5, 7);
    EXPECT_EQ(Reports(), "b =7 ");
    // A bid of 2 stays below b's 5, so nothing is reported until b goes. Then c beats a's bid of 1
    // and the value moves from 7 to 3.
    Add("c", 2, 3);
    EXPECT_EQ(Reports(), "");
    arbitrator.RemoveContestant(b);
    EXPECT_EQ(Reports(), "c =3 ");
    // Without a winner the value is 0 again, yet no value is reported. Listeners last heard 3, so
    // d's 3 below brings a report of the winner alone.
    arbitrator.RemoveAllContestants();
    EXPECT_EQ(Reports(), "none ");
    EXPECT_EQ(arbitrator.CurrentValue(), 0);
    Add("d", 1, 3);
    EXPECT_EQ(Reports(), "d ");
}

TEST_F(ArbitratorTest, LatestOfEqualBidsWinsButForALowestThirdOne) {
    Add("a", 5, 1);
    Add("b", 5, 2);
    EXPECT_EQ(arbitrator.CurrentWinner()->Name(), "b");
    // A bid of 3 can't win against two of 5, but its arrival hands the win from b to a. The next
    // bid of 5 takes it as the latest.
    Add("c", 3, 3);
    EXPECT_EQ(arbitrator.CurrentWinner()->Name(), "a");
    Add("d", 5, 4);
    EXPECT_EQ(arbitrator.CurrentWinner()->Name(), "d");
}

enum class Hud { Currency, Lives, BottomBar };
using HudManager = EnumArbitrationManager<Hud, int, bool>;

class HudArbitrationTest : public testing::Test, public engine::Living {
protected:
    HudArbitrationTest() {
        manager.ArbitratorChanged.Add(this, &HudArbitrationTest::OnChanged);
        manager.Init();
    }
    std::string Update() {
        manager.Update();
        return std::exchange(m_changes, {});
    }

    HudManager manager{true};

private:
    void OnChanged(Hud element, const bool& isShown) { m_changes += engine::EnumName(element) + (isShown ? "+ " : "- "); }

    std::string m_changes;
};

TEST_F(HudArbitrationTest, TellsOfEachElementOnceAFrame) {
    manager.AddContestants({{Hud::Lives, 1, false}, {Hud::Currency, 1, false}});
    manager.AddContestant({Hud::Lives, 2, true});
    EXPECT_EQ(Update(), "Lives+ Currency- ");
    EXPECT_EQ(Update(), "");
}

TEST_F(HudArbitrationTest, TwoScreensWithTheSameWishLeaveOneByOne) {
    const HudManager::PreferencesList wish = {{Hud::BottomBar, 1, false}};
    manager.AddContestant({Hud::BottomBar, 0, true});
    manager.AddContestants(wish);
    manager.AddContestants(wish);
    EXPECT_EQ(Update(), "BottomBar- ");
    // Equal bids are held separately: one removal leaves a bid of 1 for false, which still beats 0
    // for true. The third removal finds none and changes nothing.
    manager.RemoveContestants(wish);
    EXPECT_EQ(Update(), "");
    manager.RemoveContestants(wish);
    EXPECT_EQ(Update(), "BottomBar+ ");
    manager.RemoveContestants(wish);
    EXPECT_EQ(Update(), "");
}

TEST(HudPreferencesTest, AdditionTakesTheElementsPlaceWhenItBidsMore) {
    // The result follows the order of the enum, with a bid of 1 for false as the default. The
    // equal bid for Lives doesn't replace it, the 2 for BottomBar does.
    const auto all = HudManager::All(1, false, {{Hud::Lives, 1, true, "even"}, {Hud::BottomBar, 2, true, "more"}});
    ASSERT_EQ(all.size(), 3u);
    EXPECT_FALSE(all[1].val);
    EXPECT_EQ(all[2].name, "more");
    EXPECT_THAT(all[0].name, testing::HasSubstr("arbitration_test"));
}

TEST_F(HudArbitrationTest, APartyWithdrawsItsOwnBidAndNotAnEqualOne) {
    const auto first = manager.AddBids({{Hud::Lives, 5, true}});
    manager.AddBids({{Hud::Lives, 5, false}});
    manager.AddBids({{Hud::Lives, 5, true}});
    // What remains is false and then true, both at 5, and the latest wins. Had the equal third bid
    // been taken instead, the value would be false.
    manager.RemoveBids(first);
    EXPECT_TRUE(manager.CurrentValue(Hud::Lives));
}

TEST_F(HudArbitrationTest, WhoWithdrawsByValueLeavesAnothersEqualBid) {
    manager.AddContestant({Hud::Lives, 5, true});
    const auto others = manager.AddBids({{Hud::Lives, 5, true}});
    manager.RemoveContestant({Hud::Lives, 5, true});
    EXPECT_TRUE(manager.CurrentValue(Hud::Lives));
    manager.RemoveBids(others);
    EXPECT_FALSE(manager.CurrentValue(Hud::Lives));
}

}  // namespace
