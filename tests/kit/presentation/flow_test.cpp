/*
 * Drives a stack of flow states by hand and reads the name of the state on top after its updates.
 * States are made through the fixture's life and given to the stack, whose Update moves the flow
 * on. A waiting state hands over once its time has run out, while a junction offers screens by
 * priority and then takes itself off the stack.
 */
#include <gmock/gmock.h>

#include "engine/base/life.h"
#include "kit/presentation/flow/feature_schedule.h"
#include "kit/presentation/flow/fs_wait_duration.h"

using framework::FlowState;

namespace presentation {
namespace {

class Screen : public framework::FSBase {
public:
    explicit Screen(std::string name) : m_name(std::move(name)) {}
    std::string Name() const override { return m_name; }

private:
    const std::string m_name;
};

class PresentationFlowTest : public testing::Test {
protected:
    // An empty stack reads as "none", so that a test can compare names without looking for null
    // first.
    std::string Top() { return stack.Top() ? stack.Top()->Name() : "none"; }

    engine::Life life;
    framework::FlowStack stack;
};

TEST_F(PresentationFlowTest, AWaitGivesItsPlaceToTheNextState) {
    engine::FrameTime time;
    stack.Push(life.New<FSWaitDuration>(time, [this]() -> FlowState& { return life.New<Screen>("Next"); }, 0.15f));
    // Two steps of 0.05 come to 0.1, which is short of the 0.15 to wait.
    for (int i = 0; i < 2; ++i) {
        time.Step(0.05f);
        stack.Update();
        EXPECT_NE(Top(), "Next");
    }
    // The third step lands on about 0.15, where rounding could decide either way, so the name is
    // read after the fourth, at 0.2.
    for (int i = 0; i < 2; ++i) {
        time.Step(0.05f);
        stack.Update();
    }
    EXPECT_EQ(Top(), "Next");
}

TEST_F(PresentationFlowTest, AJunctionShowsWhatIsThereByPriorityAndLeaves) {
    using Schedular = GeneralFlowStateFeatureSchedular;
    const auto show = [this](const char* name, int priority) {
        return std::make_shared<Schedular>([this, name] { return engine::Maybe<FlowState>(life.New<Screen>(name)); }, priority);
    };
    // Both schedulars of priority 9 rank before News, but one returns an empty Maybe and the other
    // has no function. Neither may hold up the screens that rank behind them.
    const auto nothing = std::make_shared<Schedular>([] { return engine::Maybe<FlowState>(); }, 9);
    GenericFeatureJunction junction({show("Gift", 1), show("News", 5), nothing, std::make_shared<Schedular>(nullptr, 9)});
    stack.Push(life.New<Screen>("World"));
    stack.Push(life.New<framework::FSFeatureJunction>(junction));
    std::string seen;
    for (int i = 0; i < 8; ++i) {
        stack.Update();
        if (Top() == "News" || Top() == "Gift") {
            seen += Top() + " ";
            // Popping the screen lets the junction below it offer the next one.
            stack.Pop();
        }
    }
    EXPECT_EQ(seen, "News Gift ");
    EXPECT_EQ(Top(), "World");
}

// The offer was due when the screens were lined up, but no longer is when its turn comes.
TEST_F(PresentationFlowTest, AJunctionPassesOverWhatIsNoLongerDueWhenItsTurnComes) {
    using Schedular = GeneralFlowStateFeatureSchedular;
    bool isOfferSold = false;
    const auto offer = std::make_shared<Schedular>(
        [&] { return isOfferSold ? engine::Maybe<FlowState>() : engine::Maybe<FlowState>(life.New<Screen>("Offer")); }, 5);
    const auto shop = std::make_shared<Schedular>([&] { return engine::Maybe<FlowState>(life.New<Screen>("Shop")); }, 9);
    GenericFeatureJunction junction({offer, shop});
    stack.Push(life.New<Screen>("World"));
    stack.Push(life.New<framework::FSFeatureJunction>(junction));
    std::set<std::string> seen;
    for (int i = 0; i < 8; ++i) {
        stack.Update();
        seen.insert(Top());
        if (Top() != "Shop") continue;
        // The sale happens while Shop is still on top, so the offer's function returns an empty
        // Maybe by the time the junction comes to it.
        isOfferSold = true;
        stack.Pop();
    }
    EXPECT_TRUE(seen.contains("Shop"));
    EXPECT_FALSE(seen.contains("Offer"));
    EXPECT_EQ(Top(), "World");
}

}  // namespace
}  // namespace presentation
