/*
 * Answers the game's rating calls with test sheets whose one button is "Leave". The text that
 * RequestReviewFlow yields a frame later is what LaunchReviewFlow expects and writes on its sheet.
 */
#pragma once

#include "services/support/rate_us_platform.h"
#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

// Stands in for the game's page in the store, and for the store's own question.
class StoreRatings : public engine::Living, public support::IRateUsPlatform {
public:
    explicit StoreRatings(TestSheets& sheets) : m_sheets(sheets) {}

    // While this is true, RequestReviewFlow yields no value, so a caller's path for a missing
    // review can be tried.
    bool failsReviews = false;

    void OpenStorePage(foundation::StoreVendor, const std::string& applicationIdentifier) override {
        m_sheets.Show({"Store page", applicationIdentifier, "No rating is sent", {"Leave"}});
    }
    engine::Task<std::optional<std::string>> RequestReviewFlow() override {
        co_await engine::NextFrame();
        co_return failsReviews ? std::nullopt : std::optional<std::string>("How many stars?");
    }
    void LaunchReviewFlow(const std::string& reviewInfo) override { m_sheets.Show({"Review", reviewInfo, "No rating is sent", {"Leave"}}); }

private:
    TestSheets& m_sheets;
};

}  // namespace stand_ins
