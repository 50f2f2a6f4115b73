/*
 * Checks advert mediation against a scripted SDK, then which advert id each store gets and how the
 * advertising id is fetched. In the mediation tests, callbacks are told to the adverts that the
 * provider created, and a call to Update lets the provider settle what a frame has brought. The
 * outcome comes back through the provider's completion and failure signals, which the fixture
 * collects. The two later tests need no mediation: each passes its own small implementation of an
 * interface and compares the answers.
 */
#include <gmock/gmock.h>
#include <map>

#include "log_lines.h"
#include "services/adverts/advertising_id.h"
#include "services/adverts/mediation/mediation_ad_provider.h"
#include "services/settings/iremote_settings_service.h"

namespace adverts {
namespace {

using foundation::StoreVendor;
using testing::ElementsAre;

// An SDK for adverts whose answers are the test's.
struct PuppetSdk : IMediationSdk {
    // Readiness follows the last callback told, not Load or Show, so a test decides by itself when
    // an advert counts as loaded.
    struct Ad : IMediatedAd {
        const PuppetSdk* sdk = nullptr;
        Callback callback;
        bool isReady = false;
        int shows = 0;

        void Load() override { sdk->ThrowIfBroken(); }
        bool IsReady() const override { return isReady; }
        void Show(const std::string&) override {
            sdk->ThrowIfBroken();
            ++shows;
        }
        // Sets the flag before it calls back, so a provider that asks IsReady inside the callback
        // sees the new state. Loaded makes the advert ready; any other callback, such as
        // Displayed, makes it not ready.
        void Tell(AdCallback what) {
            isReady = what == AdCallback::Loaded;
            callback(what, {});
        }
    };
    // Holds plain pointers to adverts that belong to whoever asked for them, so an entry may be
    // used only as long as the provider keeps that advert. A second advert for the same unit
    // replaces the entry of the first.
    std::map<std::string, Ad*> ads;
    bool isBroken = false;

    void ThrowIfBroken() const {
        if (isBroken) throw engine::Error("The SDK has hung up");
    }
    std::unique_ptr<IMediatedAd> CreateRewardedAd(const std::string& unit, IMediatedAd::Callback callback) override {
        auto ad = std::make_unique<Ad>();
        ad->sdk = this;
        ad->callback = std::move(callback);
        ads[unit] = ad.get();
        return ad;
    }
    // Shares the map with rewarded adverts, so units must differ between the two kinds for a test
    // to reach both.
    std::unique_ptr<IMediatedAd> CreateInterstitialAd(const std::string& unit, IMediatedAd::Callback callback) override {
        return CreateRewardedAd(unit, std::move(callback));
    }
    void SetMetaData(const std::string&, const std::string&) override {}
    void Initialise(const std::string&) override {}
    void SetDynamicUserId(const std::string&) override {}
    void SetAdaptersDebug(bool) override {}
    void SetConsent(bool) override { ThrowIfBroken(); }
    void ValidateIntegration() override {}
    void LaunchTestSuite() override {}
};

// The placements, the SDK and the build data are declared before the provider, because the
// provider is built from them and must be destroyed first.
class Mediation : public testing::Test, public engine::Living {
protected:
    Mediation() {
        // Creates the adverts of both units. Without it, sdk.ads["a"] would give a null pointer,
        // and the tests would crash on Tell.
        provider.Initialise({a, b}, {});
        provider.onCompletion.Add(this, &Mediation::OnCompletion);
        provider.onShowFailure.Add(this, &Mediation::OnShowFailure);
    }
    void OnCompletion(const MaybePlacement&, bool rewarded) { completions.push_back(rewarded); }
    void OnShowFailure(const MaybePlacement&, AdFailure) { ++failures; }

    const TypedAdPlacement a{PlacementType::Rewarded, "a"}, b{PlacementType::Rewarded, "b"};
    PuppetSdk sdk;
    const foundation::BuildData build;
    MediationAdProvider provider{sdk, {}, build};
    std::vector<bool> completions;
    int failures = 0;
};

TEST_F(Mediation, ARewardCountsInAnyOrderWithinTheFrameOfTheEndButNotAfterIt) {
    using enum AdCallback;
    using Frames = std::vector<std::vector<AdCallback>>;
    // Each inner list is one frame, closed by Update. A Rewarded after Closed still counts in the
    // same frame, but not one frame later: the third case has already completed with false by
    // then. The fourth case also shows that this late reward is not carried over to the next
    // advert.
    for (const Frames& frames : {Frames{{Closed, Rewarded, Displayed}}, Frames{{Displayed}, {Rewarded}, {Closed}},
                                 Frames{{Displayed}, {Closed}, {Rewarded}}, Frames{{Displayed, Closed}}}) {
        for (const auto& frame : frames) {
            for (const AdCallback what : frame) sdk.ads["a"]->Tell(what);
            provider.Update(0);
        }
    }
    EXPECT_THAT(completions, ElementsAre(true, true, false, false));
}

TEST_F(Mediation, AWaitingShowHearsOnlyItsOwnLoad) {
    provider.RequestAndShowRewardedAd(a);
    // Neither a failure nor a load of b may end or start the show that waits for a.
    for (const AdCallback other : {AdCallback::LoadFailed, AdCallback::Loaded}) {
        sdk.ads["b"]->Tell(other);
        provider.Update(0);
    }
    sdk.ads["a"]->Tell(AdCallback::Loaded);
    provider.Update(0);
    EXPECT_EQ(sdk.ads["a"]->shows, 1);
    EXPECT_EQ(sdk.ads["b"]->shows, 0);
}

TEST_F(Mediation, AnSdkThatThrowsHasFailedAndIsAskedAgain) {
    const LogLines log;
    sdk.isBroken = true;
    EXPECT_NO_THROW(provider.SetGdprConsent(true));
    provider.RequestRewardedAd(a);
    // Load has thrown, so the request must not stay open; otherwise the provider would wait for an
    // answer that never comes.
    EXPECT_FALSE(provider.IsRequesting(a));
    // Tell does not go through ThrowIfBroken, so the advert becomes ready even while the SDK is
    // broken, and the next call gets as far as Show.
    sdk.ads["a"]->Tell(AdCallback::Loaded);
    provider.CheckAndShowRewardedAd(a);
    EXPECT_FALSE(provider.IsShowing(a));
    sdk.isBroken = false;
    provider.CheckAndShowRewardedAd(a);
    // Show throws before it counts, so the one show is that of the second attempt. The advert
    // stayed ready after the failed one and needs no new load.
    EXPECT_EQ(sdk.ads["a"]->shows, 1);
}

TEST_F(Mediation, WhoIsTiredOfWaitingAndAsksAgainIsPaidByTheFirst) {
    using enum AdCallback;
    // Two shows are under way, and one of them fails, either before or after the other is
    // displayed. In both orders the player must be paid once and hear of no failure.
    for (const auto& answers : {std::array{DisplayFailed, Displayed, Rewarded, Closed}, {Displayed, DisplayFailed, Rewarded, Closed}}) {
        sdk.ads["a"]->Tell(Loaded);
        // The same advert object serves both rounds, so its count has to start again.
        sdk.ads["a"]->shows = 0;
        provider.CheckAndShowRewardedAd(a);
        provider.TakeShowBack(a);
        provider.CheckAndShowRewardedAd(a);
        EXPECT_EQ(sdk.ads["a"]->shows, 2) << "the first request to show the advert may be lost";
        for (const AdCallback what : answers) {
            sdk.ads["a"]->Tell(what);
            provider.Update(0);
        }
    }
    EXPECT_EQ(failures, 0);
    EXPECT_THAT(completions, ElementsAre(true, true));
    // With a single show, a failure has no other show to make up for it and must be reported. This
    // also proves that the rounds above left no show behind that would swallow it.
    sdk.ads["a"]->Tell(Loaded);
    provider.CheckAndShowRewardedAd(a);
    sdk.ads["a"]->Tell(DisplayFailed);
    provider.Update(0);
    EXPECT_EQ(failures, 1);
}

TEST_F(Mediation, NewSettingsKeepWhatIsLoadedAndLetARunningAdvertPay) {
    for (const char* unit : {"a", "b"}) sdk.ads[unit]->Tell(AdCallback::Loaded);
    ASSERT_TRUE(provider.CheckAndShowRewardedAd(b));
    // Drops b from the placements while its advert is running. The object for a must survive,
    // since a newly created one would not be ready, and the one for b must live on until its
    // reward and its end have arrived.
    provider.OnPlacementsUpdate({a}, {});
    EXPECT_TRUE(provider.IsAvailable(a));
    for (const AdCallback what : {AdCallback::Rewarded, AdCallback::Closed}) sdk.ads["b"]->Tell(what);
    provider.Update(0);
    EXPECT_THAT(completions, ElementsAre(true));
}

TEST(AdPlacements, EachStoreHasItsOwnIdsAndTwinsShareAPlacement) {
    struct Settings : settings::IRemoteSettingsService {
        AdServiceSettingsDataModel model;
        engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
    } settings;
    // Both ids get identical settings, so they end up as one and the same placement.
    for (const char* id : {"First", "Twin"})
        settings.model.data.placements.Set(id, {PlacementType::Rewarded, "ios", "gp", "amazon", "shared", "own"});

    // Store, expected advert id and expected name. Only Apple takes the last name, "own"; a store
    // without an id of its own gets empty texts.
    const std::tuple<StoreVendor, const char*, const char*> stores[] = {{StoreVendor::Apple, "ios", "own"},
                                                                        {StoreVendor::GooglePlay, "gp", "shared"},
                                                                        {StoreVendor::Amazon, "amazon", "shared"},
                                                                        {StoreVendor::BrowserGeneric, "", ""}};
    for (const auto& [store, adId, name] : stores) {
        const AdPlacementsProvider placements(settings, nullptr, store);
        const TypedAdPlacement expected{PlacementType::Rewarded, adId, name};
        // The two ids give a single entry in the list of adverts, and the way back from the
        // placement leads to "First", which was set before "Twin".
        EXPECT_EQ(placements.GetPlacementFromPlacementId("Twin"), expected);
        EXPECT_THAT(placements.GetRewardedAdIdsArray(), ElementsAre(expected));
        EXPECT_EQ(placements.GetPlacementIdFromPlacement(expected), "First");
    }
}

TEST(AdvertisingId, OnlyAmazonsDevicesAnswerInsideTheCallOrNotAtAll) {
    struct Phone : IAdvertisingIdPlatform {
        bool hasPlugIn = true;
        OnAdvertisingIdReceived asked;

        // Keeps the callback instead of answering, so the test can answer later through asked.
        // Returns false for an empty callback.
        bool RequestIdentifier(OnAdvertisingIdReceived onReceived) override { return static_cast<bool>(asked = std::move(onReceived)); }
        bool IsSupported() const override { return hasPlugIn; }
        bool IsAdTrackingEnabled() const override { return true; }
        std::string GetAdvertisingId() const override { return "plug-in"; }
    } phone;
    std::vector<std::string> heard;
    const auto ask = [&](StoreVendor store) {
        // The factory is a temporary and gone when ask returns, so a callback that is answered
        // later must not depend on it.
        return AdvertisingIdProviderFactory(phone, store)
            .GetProvider()
            ->RequestAdvertisingIdentifier([&](const std::string& id, bool, const std::string&) { heard.push_back(id); });
    };

    EXPECT_TRUE(ask(StoreVendor::GooglePlay));
    EXPECT_TRUE(ask(StoreVendor::Amazon));
    phone.hasPlugIn = false;
    EXPECT_FALSE(ask(StoreVendor::Amazon));
    // Answers the request made for Google Play. Amazon's was answered inside its own call, which
    // is why "plug-in" comes first although it was asked for second. The request without the
    // plug-in returned false and adds nothing.
    phone.asked("later", true, "");
    EXPECT_THAT(heard, ElementsAre("plug-in", "later"));
}

}  // namespace
}  // namespace adverts
