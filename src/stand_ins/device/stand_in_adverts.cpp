/*
 * Plays adverts as sheets and reports each step through the callback that the advert was created
 * with. Load runs Fetch, which fills in the advert's details and sets its ready flag; Show runs
 * Play, which uses that flag up, so each showing needs a load before it. The adverts refer back to
 * the SDK, which must outlive them, and share its outcome and load counter.
 */
#include "stand_ins/device/stand_in_adverts.h"

#include <algorithm>

#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

using adverts::AdCallback;

class StandInAdverts::Ad : public engine::Living, public adverts::IMediatedAd {
public:
    Ad(StandInAdverts& sdk, const std::string& adUnitId, bool isRewarded, Callback callback)
        : m_sdk(sdk), m_isRewarded(isRewarded), m_callback(std::move(callback)) {
        m_info = {.adUnitId = adUnitId,
                  .adUnitName = "Unit " + adUnitId,
                  .adFormat = isRewarded ? "rewarded" : "interstitial",
                  .creativeId = "sheet",
                  .country = "GB",
                  .ab = "A",
                  .segmentName = "testers",
                  .adNetwork = "stand-in",
                  .instanceName = "Default",
                  .instanceId = "stand-in-1",
                  .precision = "estimate",
                  .encryptedCpm = "c3RhbmQtaW4"};
    }

    // The outcome is copied as the load begins, so a choice made during the wait counts from the
    // next load. Play reads the SDK's current outcome instead.
    void Load() override { Fetch(m_sdk.outcome); }
    bool IsReady() const override { return m_isReady; }
    void Show(const std::string& placementName) override { Play(placementName); }

private:
    engine::Task<> Fetch(Outcome outcome) {
        if (outcome == Outcome::NoAnswer) co_return;
        co_await engine::GameSeconds(outcome == Outcome::SlowLoad ? 3 : 0.3f);
        // The SDK counts for all its adverts together, so two of them don't get the same ids.
        const int number = ++m_sdk.m_loadCount;
        m_info.adId = "ad-" + std::to_string(number);
        m_info.auctionId = "auction-" + std::to_string(number);
        // Loads without a fill use up numbers too: 1 and 3 carry 0.012 and 2 carries nothing,
        // whether or not 1 was filled.
        m_info.revenue = number % 2 == 1 ? std::optional(0.012) : std::nullopt;
        // Without an app key no load succeeds, so Initialise has to come first. A failed load also
        // takes the readiness from an advert that was loaded before.
        m_isReady = outcome != Outcome::NoFill && !m_sdk.appKey.empty();
        Tell(m_isReady ? AdCallback::Loaded : AdCallback::LoadFailed);
    }

    engine::Task<> Play(std::string placementName) {
        m_info.placementName = placementName;
        // The flag is cleared before the outcome is looked at, so a display failure uses the
        // advert up as well.
        if (!std::exchange(m_isReady, false) || m_sdk.outcome == Outcome::DisplayFailure) co_return Tell(AdCallback::DisplayFailed);
        if (m_sdk.outcome == Outcome::NoAnswer) co_return;
        Tell(AdCallback::Displayed);
        const TestSheets::Sheet sheet{
            "Advert", "Here a real phone plays a short film.", "Nothing is advertised", {"Watch", "Click", "Leave early"}};
        // A click leaves the advert open. Click, Click, Watch on a rewarded advert reports
        // Displayed, Clicked twice, Rewarded and Closed.
        std::string choice;
        while ((choice = co_await m_sdk.m_sheets.Show(sheet)) == "Click") Tell(AdCallback::Clicked);
        // Read again, since the outcome may have changed while the sheet was open.
        if (m_sdk.outcome == Outcome::NoAnswer) co_return;
        if (choice == "Watch" && m_isRewarded) Tell(AdCallback::Rewarded);
        Tell(AdCallback::Closed);
    }

    void Tell(AdCallback what) const { m_callback(what, m_info); }

    StandInAdverts& m_sdk;
    const bool m_isRewarded;
    const Callback m_callback;
    adverts::AdInfo m_info;
    bool m_isReady = false;
};

std::unique_ptr<adverts::IMediatedAd> StandInAdverts::CreateRewardedAd(const std::string& adUnitId,
                                                                       adverts::IMediatedAd::Callback callback) {
    return std::make_unique<Ad>(*this, adUnitId, true, std::move(callback));
}

std::unique_ptr<adverts::IMediatedAd> StandInAdverts::CreateInterstitialAd(const std::string& adUnitId,
                                                                           adverts::IMediatedAd::Callback callback) {
    return std::make_unique<Ad>(*this, adUnitId, false, std::move(callback));
}

void StandInAdverts::ValidateIntegration() {
    if (appKey.empty() || !m_hasTestSuite) throw engine::Error("The advert SDK has no app key, or its test suite is off");
}

engine::Task<> StandInAdverts::AskForOutcome() {
    const TestSheets::Sheet sheet{"Adverts",
                                  "How shall the next ones go?",
                                  "One that is loaded stays loaded",
                                  {"Fill", "No fill", "Display failure", "Slow load", "No answer"}};
    const std::string choice = co_await m_sheets.Show(sheet);
    // The label's position becomes the enum's value, so the labels must keep the order of Outcome:
    // "Slow load" stands at 3, as SlowLoad does.
    outcome = static_cast<Outcome>(std::ranges::find(sheet.outcomes, choice) - sheet.outcomes.begin());
}

bool StandInAdverts::RequestIdentifier(adverts::OnAdvertisingIdReceived onReceived) {
    AnswerWithIdentifier(std::move(onReceived));
    return true;
}

engine::Task<> StandInAdverts::AnswerWithIdentifier(adverts::OnAdvertisingIdReceived onReceived) {
    // The wait lets RequestIdentifier return before the callback runs.
    co_await engine::NextFrame();
    if (onReceived) onReceived(GetAdvertisingId(), IsAdTrackingEnabled(), "");
}

}  // namespace stand_ins
