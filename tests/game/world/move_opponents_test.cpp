#include "game/world/startup/move_opponents.h"

#include "board_journey.h"
#include "game/world/startup/world_startup_feature_junction.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace {

struct SlowOpponents : world::IMovingOpponents {
    bool IsActive() const override { return isActive; }
    match_scene::MatchOutcome LastMatchOutcome() const override { return outcome; }
    void BeginMoveOpponents(engine::Listener<> onOpponentsMoved) override { arrive = onOpponentsMoved; }

    bool isActive = true;
    match_scene::MatchOutcome outcome = match_scene::MatchOutcome::Won;
    std::optional<engine::Listener<>> arrive;
};

class OpponentsJourney : public BoardJourney {
protected:
    void Push(framework::FlowState& state) {
        world::WorldSceneMono::Instance()->GetFlowStack().Push(state);
        Wait(2);
    }

    SlowOpponents opponents;
};

TEST_F(OpponentsJourney, TheySetOffAfterAWonLevelOnlyAndTheStartDoesNotWaitForThem) {
    using enum match_scene::MatchOutcome;
    const struct {
        bool isActive;
        match_scene::MatchOutcome outcome;
        bool setOff;
    } k_cases[] = {{true, Won, true}, {true, Lost, false}, {false, Won, false}};
    StartOnBoard();
    World().movingOpponents = opponents;
    for (const auto& [isActive, outcome, setOff] : k_cases) {
        opponents.isActive = isActive;
        opponents.outcome = outcome;
        opponents.arrive.reset();
        Push(world::WorldStartupFeatureJunction::Create(World(), std::make_shared<framework::PopFlowFeature>(0)));
        EXPECT_EQ(Screen(), k_idle);
        EXPECT_EQ(opponents.arrive.has_value(), setOff);
    }
}

TEST_F(OpponentsJourney, AFlowThatIsToWaitStaysUntilTheyHaveArrived) {
    StartOnBoard();
    World().movingOpponents = opponents;
    Push(World().life->New<world::FSMischiefSocialFeatureMoveOpponents>(World(), true));
    EXPECT_EQ(Screen(), "FSMischiefSocialFeatureMoveOpponents");
    opponents.arrive.value()();
    EXPECT_TRUE(WaitFor(k_idle));
}

}  // namespace
