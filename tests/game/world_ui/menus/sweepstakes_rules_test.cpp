#include "game/sweepstakes/sweepstakes_fixture.h"

namespace sweepstakes {

using SettingsDuringSweepstakes = SweepstakesFixture;

TEST_F(SettingsDuringSweepstakes, TheyOfferItsRulesAndNameItsEvent) {
    StartAsPlayerWhoKnowsIt();
    SignIn();
    ASSERT_TRUE(TapThrough({"Settings"}, [&] { return Screen() == "FSWorldSettingsScreen"; }));
    ASSERT_TRUE(Until([&] { return CanTap("PromoPlayTermsAndConditions"); }));
    EXPECT_TRUE(Sees("Lucky Streets rules") && Sees(k_event));
    Wait(0.5f);
    SavePicture("SettingsDuringSweepstakes");
}

}  // namespace sweepstakes
