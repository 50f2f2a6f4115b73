#include <gmock/gmock.h>

#include "app/qa/promo_play/event_config.h"
#include "engine/input/input.h"
#include "journey.h"
#include "rules/social/game_social_service.h"
#include "services/promo_play/promotional_play_service.h"
#include "services/promo_play/sign_in/zendry_token_manager.h"
#include "services/promo_play/simulator/local_promotional_play_adaptor.h"
#include "services/promo_play/zendry_geo_location_service.h"

using DebugJourneyOfPartnerScreens = Journey;

TEST(EventConfig, WritesDurationsInHoursMinutesAndSeconds) {
    const std::pair<int, const char*> cases[] = {
        {0, "PT0H"}, {59, "PT0H00M59S"}, {3661, "PT1H01M01S"}, {5400, "PT1H30M"}, {180000, "PT50H"}};
    for (const auto& [seconds, text] : cases) EXPECT_EQ(qa::TryGetDurationAsDurationString(seconds), text);
    EXPECT_EQ(qa::TryGetDurationAsDurationString(-1), std::nullopt);
}

TEST_F(DebugJourneyOfPartnerScreens, LeadsThroughSimulatedSweepstakesToAPrize) {
    setup.firstScene = "SimulatedPlayTest";
    Start();
    EXPECT_FALSE(CanTap("OnStartPromotionalPlay"));
    ASSERT_TRUE(Tap("OnInitLocalAdapter"));
    ASSERT_TRUE(Until([&] { return Sees("PLAY 5 Token(s).\n 5 Token(s) Left"); }));
    for (int request = 0; request < 3; ++request) ASSERT_TRUE(Tap("OnRequestAMOETokens"));
    ASSERT_TRUE(Until([&] { return Sees("20 Token(s) Left"); }));
    ASSERT_TRUE(Tap("OnRequestAMOETokens"));
    ASSERT_TRUE(Until([&] { return Sees("result = FailedLimitExceeded"); }));
    SavePicture("Simulator");

    ASSERT_TRUE(ScrollTo("Payout"));
    ASSERT_TRUE(Tap("Payout"));
    SavePicture("Modes");
    ASSERT_TRUE(Tap("Payout mode: Collectable"));
    ASSERT_TRUE(ScrollTo("OnStartPromotionalPlay"));
    ASSERT_TRUE(Tap("OnStartPromotionalPlay"));
    for (int slot = 1; slot <= 8; ++slot) ASSERT_TRUE(Tap("Slot " + std::to_string(slot)));
    SavePicture("HalfACard");

    Start();
    ASSERT_TRUE(Tap("OnInitLocalAdapter"));
    ASSERT_TRUE(Tap("OnStartPromotionalPlay"));
    EXPECT_TRUE(Sees("(SuccessGameAlreadyInProgress"));
    EXPECT_FALSE(CanTap("Slot 8"));
    const auto finish = [&](int slot) {
        for (; slot <= 16 && !Sees("Game Over"); ++slot) ASSERT_TRUE(Tap("Slot " + std::to_string(slot)));
        SavePicture("GameOver");
        ASSERT_TRUE(Tap("OnClose"));
    };
    finish(9);
    ASSERT_TRUE(ScrollTo("Payout"));
    ASSERT_TRUE(Tap("Payout"));
    ASSERT_TRUE(Tap("Payout mode: Collectable"));
    ASSERT_TRUE(ScrollTo("OnStartPromotionalPlay"));
    ASSERT_TRUE(Tap("OnStartPromotionalPlay"));
    finish(1);

    ASSERT_TRUE(ScrollTo("OnRedemption"));
    SavePicture("Prize");
    ASSERT_TRUE(Tap("OnRedemption"));
    EXPECT_TRUE(Until([&] { return Sees("(Success, player@example.invalid)"); }));
    EXPECT_FALSE(CanTap("OnRedemption"));
}

TEST_F(DebugJourneyOfPartnerScreens, ShowsThePartnersOwnServiceWhereTheGameHasRegisteredIt) {
    setup.firstScene = "PromoPlayTest";
    Start();
    ASSERT_TRUE(Tap("OnInitLocalAdapter"));
    ASSERT_TRUE(Until([&] { return CanTap("OnStartPromotionalPlay"); }));
    EXPECT_TRUE(Sees("PLAY 1 Token(s).\n 0 Token(s) Left"));
    ASSERT_TRUE(ScrollTo("OnAddEntryTokens"));
    ASSERT_TRUE(Tap("OnAddEntryTokens"));
    EXPECT_FALSE(dynamic_cast<promo_play::LocalPromotionalPlayAdaptor*>(&Service<promo_play::PromotionalPlayService>().Adapter()));
}

TEST_F(DebugJourneyOfPartnerScreens, MakesListsAndDeletesThePartnersEvents) {
    const std::string secret =
        stand_ins::RequiredText(stand_ins::Required(server.Content().ReadJson("partner/client.json"), "configurator"), "client_secret");
    setup.firstScene = "PartnerEventsTest";
    Start();
    ASSERT_TRUE(Tap("OnCreateEvent"));
    EXPECT_TRUE(Sees("Event ID is required"));
    ASSERT_TRUE(Write("Secret/Value", "wrong"));
    ASSERT_TRUE(Tap("OnFetchToken"));
    Wait(0.5f);
    ASSERT_TRUE(Tap("Secret/Value"));
    Game().Engine().GetInput().Send({.kind = engine::InputKind::KeyDown, .number = static_cast<int>(engine::Key::Tab)});
    Game().RunFrame();
    Game().Engine().GetInput().Send({.kind = engine::InputKind::Text, .text = "../spring"});
    ASSERT_TRUE(Tap("OnCreateEvent"));
    EXPECT_TRUE(Sees("Token is null or empty, please authenticate first"));

    SwitchOff();
    Start();
    ASSERT_TRUE(Write("EventId/Value", "../spring"));
    ASSERT_TRUE(Write("Secret/Value", secret));
    SavePicture("EventSetup");
    EXPECT_FALSE(Sees(secret));
    ASSERT_TRUE(Tap("OnFetchToken"));
    Wait(0.5f);
    ASSERT_TRUE(Tap("OnCreateEvent"));
    ASSERT_TRUE(Until([&] { return Sees("\"eventId\":\"../spring\""); }));
    EXPECT_TRUE(Sees(R"("tokenUseGracePeriod":"PT48H","redeemPrizeGracePeriod":"PT24H","removeDataGracePeriod":"PT4344H")"));
    EXPECT_TRUE(Sees(R"("promotionalBundles":[{"bundleId":"vek-bundle-001-promo","grants":[{"amount":1000,"tokenType":"SE"}]}])"));
    SavePicture("EventCreated");

    ASSERT_TRUE(Tap("OnFetchAvailableEventIds"));
    ASSERT_TRUE(Until([&] { return Sees("../spring\n"); }));
    ASSERT_TRUE(ScrollTo("Bundles/Value"));
    ASSERT_TRUE(Write("Bundles/Value", ",another"));
    ASSERT_TRUE(ScrollTo("OnCreateEvent"));
    ASSERT_TRUE(Tap("OnCreateEvent"));
    EXPECT_TRUE(Sees("bundle id input number of elements does not match grand amount input number of elements."));

    ASSERT_TRUE(Tap("OnDeleteEvent"));
    ASSERT_TRUE(Until([&] { return Sees("deleted"); }));
    ASSERT_TRUE(Tap("OnDeleteEvent"));
    ASSERT_TRUE(Until([&] { return Sees("Failed to delete event: ../spring\n404"); }));
    for (const std::string& line : log.infos) EXPECT_EQ(line.find(secret), std::string::npos);
}

TEST_F(DebugJourneyOfPartnerScreens, CallsThePartnerForTheEventThatATesterTypes) {
    setup.firstScene = "PartnerPlayTest";
    Start();
    ASSERT_TRUE(Tap("OnAuthSIWAPressed"));
    ASSERT_TRUE(Tap("Anna"));
    const auto isLogged = [&](const char* text) {
        return std::ranges::any_of(log.infos, [=](auto& line) { return line.find(text) != line.npos; });
    };
    ASSERT_TRUE(Until([&] { return isLogged("TryGetAccountEmail: result = True email = anna@example.com"); }));
    EXPECT_TRUE(isLogged("TryGetAccountId: result = True accountId = anna"));

    ASSERT_TRUE(Write("EventId/Value", "Sweepstakes-28.GB"));
    ASSERT_TRUE(Tap("OnGetActiveEvent"));
    ASSERT_TRUE(Until([&] { return Sees("result = FailedTermsAndConditions, activeEvent = , document ids = terms-1 privacy-1"); }));
    ASSERT_TRUE(Tap("OnDocumentApproval"));
    ASSERT_TRUE(Until([&] { return Sees("TryApproveDocuments: result = Failed"); }));
    ASSERT_TRUE(Write("Documents/Value", "terms-1,privacy-1"));
    ASSERT_TRUE(Tap("OnDocumentApproval"));
    ASSERT_TRUE(Until([&] { return Sees("TryApproveDocuments: result = Success"); }));
    ASSERT_TRUE(Tap("OnGetPurchaseRestrictions"));
    ASSERT_TRUE(Until([&] { return Sees("TryGetPurchaseRestrictions: result = Success"); }));
    SavePicture("Partner");

    ASSERT_TRUE(Tap("OnStartPromotionalPlay"));
    ASSERT_TRUE(Until([&] { return Sees("TryStartPlay: result = FailedInsufficientBalance"); }));
    EXPECT_FALSE(CanTap("OnClose"));
    ASSERT_EQ(server.Handle({"POST", "/stand-in/sweepstakes/Sweepstakes-28.GB/anna", {}, R"({"SE": 300})"}).status, 204);
    ASSERT_TRUE(Tap("OnStartPromotionalPlay"));
    ASSERT_TRUE(Tap("Slot 16"));
    ASSERT_TRUE(Until([&] { return Sees("{\"Result\":\"Success\""); }));
    SavePicture("PartnersCard");
    ASSERT_TRUE(Tap("OnClose"));
    EXPECT_TRUE(Until([&] { return !CanTap("Slot 1"); }));
}

TEST_F(DebugJourneyOfPartnerScreens, SignsInOnThePartnersPageInAPopup) {
    setup.firstScene = "PartnerPlayTest";
    Start();
    ASSERT_TRUE(Tap("OnAuthInPopupPressed"));
    ASSERT_TRUE(Tap("Ben"));
    EXPECT_TRUE(Until([&] { return Sees("email = ben@example.com"); }));
    EXPECT_TRUE(CanTap("OnAuthInPopupPressed")) << "the popup has gone";
    EXPECT_EQ(Service<social::GameSocialService>().ZendryTokenStore().TryGetAccountId(), "ben") << "the game's own tokens";
}

TEST_F(DebugJourneyOfPartnerScreens, ShowsWhereThePartnerFindsTheDevice) {
    setup.firstScene = "AppOnly";
    Start();
    foundation::ServiceManager::Remove<promo_play::ZendryGeoLocationService>();
    Game().Engine().GetStage().LoadScene("GeoBlockTest");

    const auto locate = [&](const char* status, const char* cached) {
        SCOPED_TRACE(status);
        ASSERT_TRUE(Tap("OnGeoLocate"));
        EXPECT_TRUE(Until([&] { return Sees(std::string("Response Type = ") + status); }));
        EXPECT_TRUE(Sees(std::string("Cached Type = ") + cached));
    };
    locate("Allowed", "Allowed");
    EXPECT_TRUE(Sees("Cached Country = GB"));
    SavePicture("GeoBlock");
    server.SetSwitch("geo", stand_ins::Object{{"type", "blocked"}});
    locate("Blocked", "Blocked");
    ASSERT_TRUE(Tap("OnClearCache"));
    EXPECT_TRUE(Sees("Cached Type = Invalid"));
    Game().Network().SetOnline(false);
    locate("BlockNoInternet", "Invalid");
}
