// What analytics hears of a level.
#include <gmock/gmock.h>

#include "game_on_device.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/analytics/signals/match_game_signals.h"

namespace match_scene {
namespace {

using testing::ElementsAre;

class Analyst : public engine::Living {
public:
    explicit Analyst(framework::SignalService& signals) {
        signals.Subscribe<analytics::LevelStartSignal>(this, &Analyst::OnStart);
        signals.Subscribe<analytics::FTUEM3Signal>(this, &Analyst::OnProgress);
        signals.Subscribe<analytics::LevelAccountSignal>(this, &Analyst::OnAccount);
        signals.Subscribe<analytics::PlaySignal>(this, &Analyst::OnPlay);
    }
    std::vector<std::string> heard;

private:
    void OnStart(const analytics::LevelStartSignal& signal) { heard.push_back("start " + std::to_string(signal.LevelId)); }
    void OnProgress(const analytics::FTUEM3Signal& signal) { heard.push_back("progress " + std::to_string(signal.MovesMade)); }
    void OnAccount(const analytics::LevelAccountSignal& signal) { heard.push_back("account " + signal.LevelAccountMode); }
    void OnPlay(const analytics::PlaySignal& signal) { heard.push_back("play " + signal.Outcome); }
};

TEST(MatchAnalytics, FollowsALevelFromItsFirstMoveToItsEnd) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    Analyst analyst(*game.Level().signalProvider);
    match3::MatchGameSession& session = game.Level().sessionService->Session();
    const int moves = session.Moves();
    for (const int made : {1, 4, 5, 6}) session.SetMoves(moves - made);
    session.SetMoves(moves - 5);  // the moves left go up again, as when the player buys some
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
    EXPECT_THAT(analyst.heard, ElementsAre("start 1", "progress 5", "account main_progression", "play Won"));
}

}  // namespace
}  // namespace match_scene
