// How much the colours of new pieces lean towards matches for a player who has a hard time.
#include "game/match_scene/levels/distribution_disposition.h"

#include <gtest/gtest.h>

#include "rules/account/player_device.h"
#include "rules/analytics/sessions/session_model.h"

namespace match_scene {
namespace {

using engine::TimeSpan;

// Plays won and lost levels on a device with its own clock and reads how much help two rules give:
// one looks at failed attempts, the other at recent wins. Help is a strength of zero or below, and
// the further below zero, the more help.
class HelpOfThePlayer : public testing::Test {
protected:
    void Play(int times, MatchOutcome outcome) {
        for (int i = 0; i < times; ++i) {
            run.EnterLevel();
            run.EndLevel(outcome);
        }
    }
    void StartedPlaying(TimeSpan ago) {
        run.Account().Facet<analytics::GameAccountSessionModel>().SetFirstStart(device.clock.UtcNow() - ago);
    }

    // Declared before the run, which is built from it.
    PlayerDevice device;
    GameRun run{device};
    MatchGameDistributionDispositionSpecification specification;
};

TEST_F(HelpOfThePlayer, GrowsWithTheAttempts) {
    specification.FailedAttemptsEffectStartFromIndex = 2;
    specification.FailedAttemptsStrengthDeltaPerAffectedIndex = -0.25F;
    specification.FailedAttemptsStrengthMinDelta = -0.5F;
    // Each value is read before the next loss, so the list covers 0 to 5 losses. Up to index 2
    // there is no help, 3 losses give -0.25 and 4 give -0.5. A fifth would make -0.75, but the
    // minimum holds it at -0.5.
    for (const float strength : {0.F, 0.F, 0.F, -0.25F, -0.5F, -0.5F}) {
        EXPECT_EQ(MGRIFailedAttempts(run.Account(), specification).GetValue(), strength);
        Play(1, MatchOutcome::Lost);
    }
}

TEST_F(HelpOfThePlayer, IsForThoseWhoHaveWonLittleLately) {
    const engine::List<WinFrequencyEntry> entries{{.Days = 1, .MaxWins = 1, .StrengthDelta = -0.5F},
                                                  {.Hours = 1, .MaxWins = 2, .StrengthDelta = -0.25F}};
    const auto help = [&] { return MGRIWinFrequency(run.Account(), entries).ToText(); };

    // After 59 minutes the player is too new for either window. One full hour is enough for the
    // hourly entry, but not yet for the daily one.
    StartedPlaying(TimeSpan::Minutes(59));
    EXPECT_EQ(help(), "Active Condition: none Value: 0");
    StartedPlaying(TimeSpan::Hours(1));
    EXPECT_EQ(help(), "Active Condition: 0 wins in last 01:00:00 <= 2 Value: -0.25");
    StartedPlaying(TimeSpan::Days(2));
    Play(1, MatchOutcome::Won);
    // One win satisfies both entries, and the daily one is reported. The second win exceeds its
    // limit of 1 and leaves the hourly entry, whose limit of 2 includes 2. The third exceeds both.
    EXPECT_EQ(help(), "Active Condition: 1 wins in last 1.00:00:00 <= 1 Value: -0.5");
    Play(1, MatchOutcome::Won);
    EXPECT_EQ(help(), "Active Condition: 2 wins in last 01:00:00 <= 2 Value: -0.25");
    Play(1, MatchOutcome::Won);
    EXPECT_EQ(help(), "Active Condition: none Value: 0");
}

// The game may load another account while a level is played.
TEST_F(HelpOfThePlayer, StaysWhenTheAccountIsReplaced) {
    specification.FailedAttemptsStrengthDeltaPerAffectedIndex = -0.25F;
    specification.FailedAttemptsStrengthMinDelta = -1;
    Play(3, MatchOutcome::Lost);
    // Made before the account is replaced and asked again afterwards, so its answer must not
    // follow the run to the new account.
    const MGRIFailedAttempts help(run.Account(), specification);
    const std::string text = help.ToText();
    run.accounts.CreateNewAccount();
    EXPECT_EQ(help.ToText(), text);
}

}  // namespace
}  // namespace match_scene
