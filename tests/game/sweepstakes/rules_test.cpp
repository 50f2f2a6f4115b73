#include <gmock/gmock.h>

#include "game/sweepstakes/prizes/prize_delivery_popups.h"
#include "game/sweepstakes/shop/sweep_stake_iap_data_manager.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "log_lines.h"

namespace sweepstakes::rules_test {

static PromotionalBundles Bundles() { return {{"small", {{3, "SE"}, {50, "other"}}}, {"large", {{10, "SE"}, {8, "SE"}}}}; }

static std::string Names(const PromotionalBundles& bundles) {
    std::string names;
    for (const promo_play::PromotionalBundle& bundle : bundles) names += bundle.bundleId + " ";
    return names;
}

TEST(SweepstakesRules, ABundleIsOnSaleWhileAllItsTicketsFitTheLimit) {
    const std::pair<int, const char*> cases[] = {{2, "small large "}, {3, "small "}, {17, "small "}, {18, ""}};
    for (const auto& [granted, names] : cases)
        EXPECT_EQ(Names(SweepStakesIAPRestrictionsUtils::FilterBundles({.grantedTotal = granted, .limit = 20}, Bundles())), names)
            << granted;
}

TEST(SweepstakesRules, TheConfigurationMayPickOneBundle) {
    const LogLines log;
    const std::pair<std::optional<int>, const char*> cases[] = {
        {{}, "small large "}, {1, "large "}, {2, "small large "}, {-1, "small large "}};
    for (const auto& [index, names] : cases)
        EXPECT_EQ(Names(SweepStakeIAPDataManager::FilterBundlesByPromoPlayIAPConfiguration(index, Bundles())), names);
}

TEST(SweepstakesRules, AnAddressHasAnAtAndADotAndIsSentAsItWasTyped) {
    for (const char* address : {"anna@example.com", "a.b@c"}) EXPECT_TRUE(IsValidEmail(address)) << address;
    for (const char* address : {"", "anna.example.com", "anna@example", "zoë@example.com", "anna@example.com\n"})
        EXPECT_FALSE(IsValidEmail(address)) << address;
}

TEST(SweepstakesRules, APlaceInTheListOfPrizesNamesAFrameAndTheFrameItsAsset) {
    const SweepStakeEventComponentView::DataModel data{engine::Value::Object{{"prizeEntryFrameOneRel", "prizeEntryFrameTwoImage"},
                                                                             {"prizeEntryFrameTwoRel", "silver"},
                                                                             {"prizeEntryFrameTwoImageRel", "silver"}}};
    EXPECT_EQ(SweepStakeEventComponentViewDataUtils::TryGetPrizeEntryFrameImage(data, 0), "silver");
    for (const int place : {1, 2, 8, -1})
        EXPECT_EQ(SweepStakeEventComponentViewDataUtils::TryGetPrizeEntryFrameImage(data, place), "") << place;
}

}  // namespace sweepstakes::rules_test
