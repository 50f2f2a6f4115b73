// From an event to what each provider's library is told.
#include <cmath>
#include <gmock/gmock.h>

#include "log_lines.h"
#include "services/analytics/analytics_service.h"
#include "services/analytics/providers/app_analytics_adapter.h"
#include "services/analytics/providers/attribution_adapter.h"
#include "services/settings/iremote_settings_service.h"
#include "stand_ins/device/analytics/recording_sdks.h"
#include "test_engine.h"

namespace analytics::pipeline_test {

using engine::Value;
using foundation::StoreVendor;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto k_first = AnalyticsProviderType::Mock;
constexpr auto k_second = AnalyticsProviderType::DovrinAnalytics;

// Stands in for a provider and notes the names of the events that get through to it.
struct Ear : AnalyticsProvider {
    std::vector<std::string> heard;

    void SendEvent(const EventBase& e) override { heard.push_back(e.Name); }
    void GdprOptOut(bool) override {}
    void SetUserProperties(const Properties&) override {}
};

// Serves the service both as session model and as source of user properties. The sampling value is
// what the tests vary; the other members of the session are fixed.
struct Player : ISessionModel, IUserPropertiesProvider {
    float samplingValue = 0;
    Properties properties;

    float ProfileSamplingRate() const override { return samplingValue; }
    void GenerateProfileSamplingRate() override { samplingValue = 40; }
    void RefreshProperties() override {}
    const Properties& UserProperties() const override { return properties; }

    int SessionCount() const override { return 0; }
    void SetSessionCount(int) override {}
    int SessionDuration() const override { return 0; }
    void SetSessionDuration(int) override {}
    int LastRetentionCheckDay() const override { return 0; }
    void SetLastRetentionCheckDay(int) override {}
    engine::DateTime FirstStart() const override { return {}; }
    void SetFirstStart(engine::DateTime) override {}
    engine::DateTime SessionStart() const override { return {}; }
    void SetSessionStart(engine::DateTime) override {}
};

// Is its own source of remote settings, so a test changes model and then calls
// OnRemoteSettingsUpdated to make the change known.
class AnalyticsSampling : public testing::Test, public settings::IRemoteSettingsService {
protected:
    AnalyticsSampling() {
        model.SamplingRates = {{"rare", 25}, {"never", 0}};
        // The first provider has no list of excluded events, while the second must not get
        // "secret".
        model.Providers = {{k_first, {}}, {k_second, {{"secret"}}}};
        // The settings provider was created before this body ran, when the model was still empty,
        // so it has to be told of the values.
        OnRemoteSettingsUpdated();
        service.TrySetProviderFactory(k_first, {[this] { return first; }});
        // Besides the list in the settings, the second provider has a filter in code, which turns
        // "foreign" away.
        service.TrySetProviderFactory(k_second, {[this] { return second; }, [](const EventBase& e) { return e.Name != "foreign"; }});
    }

    engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
    // Sends an event, and tells which of the two providers got it.
    std::pair<bool, bool> Send(const char* name) {
        // Forgets earlier events first, so that the answer concerns this event alone.
        first->heard.clear();
        second->heard.clear();
        service.SendEvent({name});
        return {!first->heard.empty(), !second->heard.empty()};
    }

    AnalyticsSettingsModel model;
    Player player;
    // The factories hand out these same objects, which lets the test look into providers that the
    // service uses.
    const std::shared_ptr<Ear> first = std::make_shared<Ear>(), second = std::make_shared<Ear>();
    AnalyticsManager manager{1};
    AnalyticsSettingsProvider settingsProvider{*this};
    AnalyticsService service{manager, settingsProvider, player, player};
};

TEST_F(AnalyticsSampling, GoesByTheEventsRateThePlayersValueAndEachProvidersList) {
    EXPECT_EQ(Send("usual"), std::pair(false, false)) << "before the start";
    service.Initialise();
    // An event goes out if the player's value is not above its rate: "rare" has 25, so 25 passes
    // and 26 does not. An event without a rate passes even at 100, and a rate of 0 stops "never"
    // already at 1. Sampling concerns both providers alike, whereas "secret" and "foreign" are
    // kept from the second alone.
    const struct {
        float samplingValue;
        const char* event;
        std::pair<bool, bool> receivers;
    } k_cases[] = {
        {100, "usual", {true, true}}, {25, "rare", {true, true}},    {26, "rare", {false, false}}, {1, "never", {false, false}},
        {1, "secret", {true, false}}, {1, "foreign", {true, false}}, {0, "secret", {true, false}},  // 0 for a new account
    };
    for (const auto& [samplingValue, event, receivers] : k_cases) {
        // Set anew for each case after Initialise, so a value generated at the start has no
        // influence.
        player.samplingValue = samplingValue;
        EXPECT_EQ(Send(event), receivers) << event << " at " << samplingValue;
    }

    // A provider that disappears from the settings while the game runs gets no more events; the
    // other carries on.
    model.Providers.Remove(k_first);
    OnRemoteSettingsUpdated();
    EXPECT_EQ(Send("usual"), std::pair(false, true));
}

TEST_F(AnalyticsSampling, AnEventThatCannotBeMadeDoesNotStopWhoeverFiredItsSignal) {
    struct Rolled {};
    LogLines log;
    framework::SignalService signals;
    // The exception arises while the signal is being fired. The sender has to catch and log it, or
    // it would reach the code that fired the signal.
    const AnalyticsSender<Rolled> sender(service, signals, [](const Rolled&) -> EventBase { throw engine::Error("No board"); });
    EXPECT_NO_THROW(signals.Fire(Rolled()));
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("No board")));
}

class AnalyticsProviders : public testing::Test, public engine::Living {
protected:
    // Takes an adapter through both steps of its start, the second of which is meant for the time
    // after consent. Deep links and the purchase connector are switched on, so differences between
    // stores come from the vendor alone.
    std::unique_ptr<AttributionAdapter> StartAttribution(StoreVendor vendor) {
        auto settings = std::make_shared<AttributionSettings>();
        settings->enableDeepLinking = settings->enablePurchaseConnector = true;
        const AttributionNativePlatformProvider::Setup setup{attribution, settings, foundation::Platform::Android, vendor};
        auto adapter = std::make_unique<AttributionAdapter>(std::make_unique<AttributionNativePlatformProvider>(setup));
        adapter->Initialise();
        adapter->PostConsentInitialise();
        return adapter;
    }
    // The values of each logged event, as JSON.
    std::vector<std::string> Logged() const {
        // Reads the record that all adapters of a test share, so the lines appear in the order in
        // which the events were logged.
        std::vector<std::string> logged;
        for (const Value& line : record.Lines()) {
            if (line.Find("call")->AsText() == "LogEvent") logged.push_back(engine::WriteJson(*line.Find("values")));
        }
        return logged;
    }
    void ListenTo(AttributionAdapter& adapter) { adapter.AddDeepLinkListener({this, &AnalyticsProviders::OnLink}); }
    void OnLink(const Properties& link) { targets.push_back(link.At("to").ToText()); }

    TestEngine game;
    const TempFolder folder;
    stand_ins::SdkRecord record{folder.Path()};
    stand_ins::AttributionSdk attribution{record, game->GetInput()};
    std::vector<std::string> targets;
};

TEST_F(AnalyticsProviders, AttributionGetsTextsOfFlaggedEventsAndNoPurchaseTwice) {
    // Carries the flag for attribution as well as the details of a purchase, so it could be
    // counted both as an event and by the store's connector.
    const EventBase purchase{
        "buy", {{"day", 3}}, Attribution::Yes, IAPDetails{.productId = "pack", .quantity = 1, .price = 1.5, .currency = "EUR"}};
    const auto adapter = StartAttribution(StoreVendor::GooglePlay);
    // Both user properties go along with each event, but "day" also occurs in the event, whose
    // value 3 wins over 9.
    adapter->SetUserProperties({{"day", 9}, {"linked", true}});
    adapter->SendEvent({"unflagged", {{"a", 1}}});
    adapter->SendEvent(purchase);
    // Logs no purchase, because that store has no connector for purchases.
    StartAttribution(StoreVendor::Amazon)->SendEvent(purchase);
    // Numbers and truth values arrive as texts. On Google Play the purchase fields are missing,
    // since the connector reports the purchase there; on Amazon the event has to carry them. The
    // second adapter is a new one and knows no user properties, hence no "linked".
    EXPECT_THAT(Logged(), ElementsAre(R"({"day":"3","linked":"True"})",
                                      R"({"day":"3","af_currency":"EUR","af_revenue":"1.5","af_quantity":"1","af_content_type":"pack"})"));
}

TEST_F(AnalyticsProviders, AttributionNeverHearsThatThereIsNobody) {
    const auto adapter = StartAttribution(StoreVendor::GooglePlay);
    // The empty id means that nobody is signed in. It is not passed on, so the library keeps
    // "first" until "second" comes.
    for (const char* id : {"first", "", "second"}) adapter->OnUserIdChanged(id, backend::UserIdEventType::UserIdSwitched);
    std::vector<std::string> ids;
    for (const Value& line : record.Lines()) {
        if (line.Find("call")->AsText() == "SetCustomerUserId") ids.push_back(line.Find("value")->AsText());
    }
    EXPECT_THAT(ids, ElementsAre("first", "second"));
}

TEST_F(AnalyticsProviders, TheLastLinkWaitsForTheFirstListener) {
    using Status = IAttributionSdk::DeepLinkResult::Status;
    const auto adapter = StartAttribution(StoreVendor::GooglePlay);
    const auto open = [&](Status status, const char* target) {
        IAttributionSdk::DeepLinkResult result;
        result.status = status;
        result.link = {{"to", target}};
        attribution.Deliver(result);
    };
    // With no listener yet, "shop" replaces "old" as the link that waits. The failed result after
    // it must not push "shop" out.
    open(Status::Found, "old");
    open(Status::Found, "shop");
    open(Status::NotFound, "nowhere");
    // Adding the listener delivers the waiting link at once; "event" then goes to it directly.
    ListenTo(*adapter);
    open(Status::Found, "event");
    EXPECT_THAT(targets, ElementsAre("shop", "event"));
}

TEST_F(AnalyticsProviders, AppAnalyticsDropsEventsUntilItIsReadyAndKeepsOnlyTheWideNumbers) {
    stand_ins::AppAnalyticsSdk sdk(record);
    AppAnalyticsPlatformService platform(sdk, StoreVendor::GooglePlay, IAppAnalyticsSdk::LogLevel::Info);
    AppAnalyticsAdapter adapter(platform);
    // One value of each kind: the 64-bit integer and the double stay numbers, the int and the
    // float become texts, and the empty value becomes an empty text.
    const EventBase event{"numbers", {{"int", 1}, {"long", std::int64_t{2}}, {"float", 0.1f}, {"double", 0.5}, {"none", {}}}};
    adapter.SendEvent(event);
    // The platform needs some frames to become ready. The event sent before them is not kept for
    // later, so one line is expected, not two.
    for (int frame = 0; frame < 4; ++frame) game->RunFrame(0.02f);
    adapter.SendEvent(event);
    EXPECT_THAT(Logged(), ElementsAre(R"({"int":"1","long":2,"float":"0.1","double":0.5,"none":""})"));
}

TEST(SdkRecord, StaysWithinItsSizeAndSurvivesNumbersThatAreNone) {
    const TempFolder folder;
    constexpr std::uintmax_t k_limit = 1000;
    // Each run opens the same folder again, as a restarted game does, so the limit has to hold
    // across runs and not just within one.
    for (int run = 0; run < 3; ++run) {
        stand_ins::SdkRecord record(folder.Path(), k_limit);
        for (int i = 0; i < 100; ++i) record.Write("sdk", "Call", {{"index", i}, {"rate", std::nan("")}});
        // JSON has no form for a number that is none. The last line must still be readable, and
        // must not be lost when older lines make room.
        EXPECT_EQ(record.Lines().back().Find("index")->AsInteger(), 99);
    }
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder.Path())) size += file.file_size();
    // The 300 lines written would take far more than these 2000 bytes, so old ones must have been
    // thrown away.
    EXPECT_LE(size, 2 * k_limit);
}

}  // namespace analytics::pipeline_test
