#pragma once

#include "engine/base/task.h"
#include "services/adverts/advertising_id.h"
#include "services/adverts/mediation/mediation_sdk.h"

namespace stand_ins {

class TestSheets;

// An advert SDK whose adverts are sheets. Its test suite lets the tester choose how the next ones load. Every other advert
// brings no revenue.
class StandInAdverts : public engine::Living, public adverts::IMediationSdk, public adverts::IAdvertisingIdPlatform {
public:
    enum class Outcome { Fill, NoFill, DisplayFailure, SlowLoad, NoAnswer };

    explicit StandInAdverts(TestSheets& sheets) : m_sheets(sheets) {}

    Outcome outcome = Outcome::Fill;

    // What the game has told the SDK.
    std::string appKey, userId;
    std::optional<bool> consent;

    void SetMetaData(const std::string& key, const std::string& value) override {
        m_hasTestSuite |= key == "is_test_suite" && value == "enable";
    }
    void Initialise(const std::string& key) override { appKey = key; }
    void SetDynamicUserId(const std::string& id) override { userId = id; }
    void SetAdaptersDebug(bool) override {}  // the stand-in has no advert networks, and so no adapters
    void SetConsent(bool isGiven) override { consent = isGiven; }
    void ValidateIntegration() override;
    void LaunchTestSuite() override { AskForOutcome(); }
    std::unique_ptr<adverts::IMediatedAd> CreateRewardedAd(const std::string& adUnitId, adverts::IMediatedAd::Callback callback) override;
    std::unique_ptr<adverts::IMediatedAd> CreateInterstitialAd(const std::string& adUnitId,
                                                               adverts::IMediatedAd::Callback callback) override;

    bool RequestIdentifier(adverts::OnAdvertisingIdReceived onReceived) override;
    bool IsSupported() const override { return true; }
    bool IsAdTrackingEnabled() const override { return consent.value_or(false); }
    std::string GetAdvertisingId() const override { return "00000000-57a9-4d10-8000-000000000001"; }

private:
    class Ad;

    engine::Task<> AskForOutcome();
    engine::Task<> AnswerWithIdentifier(adverts::OnAdvertisingIdReceived onReceived);

    TestSheets& m_sheets;
    bool m_hasTestSuite = false;
    int m_loadCount = 0;
};

}  // namespace stand_ins
