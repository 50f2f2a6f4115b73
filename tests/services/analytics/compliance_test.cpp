// What the stores and the consent platform know of the player.
#include <gmock/gmock.h>

#include "services/analytics/achievements/games_service_bindings.h"
#include "services/analytics/achievements_service.h"
#include "services/analytics/achievements_settings_data_model.h"
#include "services/analytics/compliance/platform_age_verification_service.h"
#include "services/settings/iremote_settings_service.h"
#include "stand_ins/device/analytics/compliance_platforms.h"
#include "stand_ins/device/analytics/games_service.h"
#include "stand_ins/device/test_sheets.h"
#include "test_engine.h"

namespace analytics::compliance_test {

using foundation::StoreVendor;
using testing::ElementsAre;

class Compliance : public testing::Test {
protected:
    // Runs the game frame by frame until the task has completed, because tasks may need frames to
    // go on. It gives up after 10 frames, or 0.2 seconds of game time, so a task that hangs cannot
    // hang the test.
    template <class T>
    T Await(engine::Task<T> task) {
        for (int frame = 0; frame < 10 && !task.IsCompleted(); ++frame) game->RunFrame(0.02f);
        return task.Result();
    }

    TestEngine game;
    stand_ins::TestSheets sheets{*game};
};

TEST_F(Compliance, BothStoresAnswersMeanTheSame) {
    using enum AgeResult::State;
    // Each number is an option for SetupForTests, with the state that must come out of it
    // whichever store is asked. Two options may share a state, as 9 and 11 do.
    const std::pair<int, AgeResult::State> k_options[] = {{1, Verified},          {2, Unknown}, {3, Supervised},
                                                          {7, ConsentNotGranted}, {9, Error},   {11, Error}};
    for (const StoreVendor vendor : {StoreVendor::GooglePlay, StoreVendor::Amazon}) {
        stand_ins::AgeSignals plugin;
        PlatformAgeVerificationService service(plugin, vendor, nullptr);
        for (const auto& [option, state] : k_options) {
            service.SetupForTests(option);
            EXPECT_EQ(Await(service.RequestAgeInformation()).state(), state) << engine::EnumName(vendor) << ", option " << option;
        }
    }
    // Without a plug-in the answer is None, not an error. The temporary service lives until the
    // whole expression ends, and so outlasts the wait.
    EXPECT_EQ(Await(PlatformAgeVerificationService(nullptr, StoreVendor::GooglePlay, nullptr).RequestAgeInformation()).state(), None);
}

TEST_F(Compliance, AVendorHearsOfItsOwnConsentAndAnotherPlayerHasGivenNone) {
    struct Vendor : IConsentReceiver {
        std::vector<std::string> heard;
        std::string ConsentReceiverVendorId() const override { return "adverts"; }
        void OnConsentChanged(bool hasConsent) override { heard.push_back(hasConsent ? "granted" : "declined"); }
        void OnConsentManagementReady(bool hasConsent) override { heard.push_back(hasConsent ? "ready with" : "ready without"); }
    } vendor;
    ConsentManagementSettings settings;
    // Leads from a receiver's own id to the id on the consent platform: "adverts" is asked about
    // there as "c:1".
    settings.vendorMap = {{"adverts", "c:1"}, {"charts", "c:2"}};
    stand_ins::ConsentPlatform platform(sheets);
    platform.vendors = {"c:1", "c:2"};
    ConsentManagementService service(platform, settings, foundation::GameManagerEnvironment::Production);
    // Registers before Initialise, so that the receiver also hears the first "ready without".
    service.RegisterReceiver(vendor);
    service.OnUserIdChanged("anna", backend::UserIdEventType::UserIdCreated);
    // Until the service is initialised, consent is neither given nor declined, even though the
    // player is already known.
    EXPECT_EQ(service.HasConsent(), ConsentStatus::Unknown);

    Await(service.Initialise());
    EXPECT_EQ(service.GetUserId(), "anna");
    platform.SetConsent("c:2", true);
    // A set has consent only when each of its vendors has it; here "c:1" is still missing.
    EXPECT_FALSE(service.IsConsentGivenForVendorSet({"adverts", "charts"}));
    platform.SetConsent("c:1", true);
    EXPECT_TRUE(service.IsConsentGivenForVendorSet({"adverts", "charts"}));
    // A new player starts without the consent of the last one. The receiver therefore hears
    // "declined", though nobody has declined anything on the platform.
    service.OnUserIdChanged("ben", backend::UserIdEventType::UserIdSwitched);
    EXPECT_EQ(service.HasConsent(), ConsentStatus::Declined);
    // The consent for "c:2" is absent from the list, because it belongs to another vendor.
    EXPECT_THAT(vendor.heard, ElementsAre("ready without", "granted", "declined"));
}

TEST_F(Compliance, OnlyAPlayerWhoIsSignedInUnlocksAchievements) {
    using Player = stand_ins::GamesService::Player;
    const TempFolder folder;
    stand_ins::GamesService sdk(folder.Path() + "/achievements.json", sheets);
    GamesServiceBindings bindings(sdk, std::make_shared<GamesServiceSettings>());
    // The successful attempt has to come last: "first" stays among the achievements once it is
    // unlocked, and would spoil the checks for the attempts that fail.
    const std::pair<Player, SignInState> k_attempts[] = {
        {Player::SignedOut, SignInState::Canceled}, {Player::Unreachable, SignInState::Error}, {Player::SignedIn, SignInState::Success}};
    for (const auto& [player, state] : k_attempts) {
        sdk.player = player;
        EXPECT_EQ(Await(bindings.Authenticate()), state);
        bindings.UnlockAchievement("first");
        EXPECT_EQ(sdk.achievements.Contains("first"), state == SignInState::Success);
    }
    // The player is still signed in from the last attempt, so the missing code alone leads to the
    // empty answer.
    sdk.givesAuthCodes = false;
    EXPECT_EQ(Await(bindings.RequestServerSideAccess(false)), std::nullopt);
}

TEST_F(Compliance, AchievementsGoByTheGamesIdsAsFarAsTheSettingsMapThemForThisStore) {
    struct Settings : settings::IRemoteSettingsService {
        AchievementsSettingsDataModel model;
        engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
    } remote;
    // On this store "rich" has an id, while "far" has one for iOS only and counts as unmapped.
    remote.model.data.achievements = {{"rich", {.googlePlay = "store_rich"}}, {"far", {.ios = "other_far"}}};
    const TempFolder folder;
    stand_ins::GamesService sdk(folder.Path() + "/achievements.json", sheets);
    GamesServiceBindings bindings(sdk, std::make_shared<GamesServiceSettings>());
    AchievementsService service(bindings, remote);
    ASSERT_TRUE(Await(service.Initialise()));

    // The service passes on "rich" as "store_rich" and drops the other two. The bindings do not
    // translate, so "unmapped" reaches the SDK as it is, which makes two achievements.
    for (const char* id : {"rich", "far", "unknown"}) service.Unlock(id);
    bindings.UnlockAchievement("unmapped");
    EXPECT_EQ(sdk.achievements.size(), 2u);
    // The way back goes through the mapping too: "unmapped" is unlocked in the SDK, but has no id
    // in the game and is left out.
    EXPECT_THAT(Await(service.GetAchievementData()), ElementsAre(testing::Field(&Achievement::id, "rich")));
    EXPECT_EQ(service.TryGetAchievementType("rich"), "Basic");

    const AchievementsMappingsDataModel before = remote.model.data;
    remote.model.data.achievements.Remove("rich");
    // The service learns of the changed model only through this call. Afterwards no id is left,
    // since "far" still has none for this store.
    remote.OnRemoteSettingsUpdated();
    EXPECT_THAT(service.GetAchievementIds(), testing::IsEmpty());
    EXPECT_FALSE(remote.model.data == before);
    // Puts "rich" behind "far", the reverse of the order at first. The comparison must not take
    // that for a change of settings.
    remote.model.data.achievements.Set("rich", before.achievements.At("rich"));
    EXPECT_TRUE(remote.model.data == before) << "in another order";
}

}  // namespace analytics::compliance_test
