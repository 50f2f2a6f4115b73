/*
 * Tests how a player's state, profile and consents stay in step between two phones of one player
 * and the backend. A save goes to the device first and then to the backend, together with the tag
 * of the version that the device follows; a tag that no longer fits shows that the other phone was
 * faster. What the backend hasn't taken stays owed and is sent later, even in another run. The
 * tests cause failures on the server or the line, then read the result from the database or
 * through the other phone, which knows nothing of the first one's memory.
 */
#include "engine/data/fields.h"
#include "services/backend/backend_test.h"
#include "services/backend/core/auth_data.h"
#include "services/backend/core/data_store.h"
#include "services/backend/player_data/aes256_encryptor.h"
#include "services/backend/player_data/consent_service.h"
#include "services/backend/player_data/gettable_data.h"
#include "services/backend/player_data/player_profile_service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/backend/social/social_service.h"

namespace backend::player_data_test {

using engine::Value;
using enum PutPlayerStateResult;

struct Game : PlayerState {
    int level = 0;

    explicit Game(int level = 0) : level(level) {}
    // The base describes its own members first; without that call they would be missing from what
    // is saved and read.
    void Describe(engine::Fields& f) override {
        PlayerState::Describe(f);
        f("level", level);
    }
};

// Removes the version's tag and leaves the rest of the answer as the server made it.
void DropTag(stand_ins::Answer& answer) {
    std::erase_if(answer.headers, [](const auto& header) { return header.first == "ETag"; });
}

// One player with two phones.
class PlayerData : public BackendTest {
protected:
    void SetUp() override {
        Connect(phone);
        // The phone must connect first, as its credentials are what make the tablet sign in as the
        // same player. Without them the tablet would be a player of its own, and no conflict could
        // arise.
        tablet->Credentials().Set(phone->Credentials().Get());
        Connect(tablet);
    }

    // Saves on the device and at the backend, as the game does.
    PutPlayerStateResult Save(Phone& device, int level) {
        // Times are compared in whole seconds, so each save gets a second of its own and the later
        // one is known to be later.
        Wait(2);
        const auto game = std::make_shared<Game>(level);
        // Kept on the device before the request, so the game survives a failure. It is kept again
        // after a success, so that the copy goes with the version that the backend has just made.
        device->PlayerStateService().SaveLocal(*game);
        const PutPlayerStateResult result = Await(device->PlayerStateService().SaveRemote(game));
        if (result == Succuss) device->PlayerStateService().SaveLocal(*game);
        return result;
    }
    LoadedPlayerState Load(Phone& device, PlayerStateLoadOptions options = {}) {
        return Await(device->PlayerStateService().Load(NewPlayerState<Game>, options));
    }
    PlayerStateMergeOperation Conflict(Phone& device) {
        PlayerStateMergeOperation found;
        // The callback notes the operation and decides nothing, so the conflict is still open
        // afterwards.
        Load(device, {.manualMerge = [&](PlayerStateMergeOperation operation) { found = operation; }});
        EXPECT_TRUE(found.askPlayer);
        return found;
    }
    int LevelOn(Phone& device) { return static_cast<int>(device->PlayerStateService().GetLocalData().Find("level")->AsInteger()); }
    int LevelAtBackend() {
        // Takes the first row without naming a player, which is enough as long as one player has
        // saved.
        return static_cast<int>(server.Db().First("SELECT data FROM player_states")->Json("data").Find("level")->AsInteger());
    }

    ConsentType Consent(Phone& device, const char* category) { return Await(device->ConsentService().Load(category)).ConsentType; }
    Value ProfileAtBackend() { return Await(tablet->PlayerProfileService().GetRemoteAsync()).data; }

    Phone tablet{server, clock};
};

TEST_F(PlayerData, TheComparisonGoesByTagThenTimeThenWhatIsOwed) {
    struct Case {
        bool isOwed;
        std::string remoteTag;
        std::uint64_t remoteTime;
        bool localOutdated, remoteOutdated, askPlayer;
    };
    // The device's copy has the tag "same" and the time 100. Under another tag, a copy that is
    // owed goes by time: against 200 the device is outdated, at 100 the tie goes to the device,
    // and the player is asked both times. Under the same tag, an owed copy wins even against 200.
    // A copy that isn't owed gives way without a question, except in the second case, where the
    // backend's time of 50 under the same tag is older than the device's.
    const Case cases[]{{true, "other", 200, true, false, true},  {false, "same", 50, false, true, true},
                       {true, "other", 100, false, true, true},  {true, "same", 200, false, true, true},
                       {false, "same", 200, true, false, false}, {false, "other", 100, true, false, false},
                       {false, "", 50, true, false, false}};
    PlayerStateDataStore store(phone.client->accountStores);
    for (const Case& each : cases) {
        store.Save({each.isOwed, "{}", "same", 100});
        DataStore remote;
        // The header has the tag in quotes while the device's copy holds it bare, so the two must
        // still be found equal.
        remote.HandleResponse(
            PlayerStateGetModel::k_contentType,
            Value::Object{{"data", Value::Object{}}, {"last_modified", engine::DateTime::FromUnixSeconds(each.remoteTime).ToText()}},
            {{"etag", '"' + each.remoteTag + '"'}});
        const auto found = store.Merge(NewPlayerState<Game>, remote);
        EXPECT_EQ(std::tie(found.localOutdated, found.remoteOutdated, found.askPlayer),
                  std::tie(each.localOutdated, each.remoteOutdated, each.askPlayer))
            << "case " << &each - cases;
    }
}

TEST_F(PlayerData, NoSaveGoesOverAVersionThatTheDeviceHasNotFollowed) {
    EXPECT_EQ(Save(phone, 1), Succuss);
    Load(tablet);
    EXPECT_EQ(Save(tablet, 2), Succuss);

    // A save is also refused as the first request of a run, when only the device's copy knows the version's tag.
    phone.Restart();
    Connect(phone);
    // Calls SaveRemote directly, because Save would first write the device's copy, and that copy
    // is to be left as the last run left it.
    EXPECT_EQ(Await(phone->PlayerStateService().SaveRemote(std::make_shared<Game>(3))), Failure_Etag_Mismatch);

    // A save is also refused after the player was shown the conflict and didn't choose.
    Conflict(phone);
    EXPECT_EQ(Save(phone, 4), Failure_Etag_Mismatch);
    phone.Restart();
    Connect(phone);
    EXPECT_EQ(Save(phone, 5), Failure_Etag_Mismatch);
    EXPECT_EQ(LevelAtBackend(), 2);
}

TEST_F(PlayerData, AFirstSaveReplacesAnEmptyDocumentButNoOtherDevicesGame) {
    const auto compare = [&] { Await(phone->PlayerStateService().Compare(NewPlayerState<Game>)); };
    // The phone learns that the backend has nothing, and then the tablet saves first. That
    // knowledge is out of date when the phone saves.
    compare();
    ASSERT_EQ(Save(tablet, 1), Succuss);
    EXPECT_EQ(Save(phone, 2), Failure_Etag_Mismatch);
    compare();
    EXPECT_EQ(Save(phone, 3), Failure_Etag_Mismatch) << "the player hasn't chosen between the two games yet";

    // In the second round the phone follows a version that the backend no longer has.
    for (const int level : {4, 5}) {
        // A null document together with an answer without a tag looks to the phone like a backend
        // that has no game yet, so the save after it may go through.
        server.Db().Run("UPDATE player_states SET data = 'null', tag = 'none'");
        server.AddFault({.path = "/player-state", .method = "GET", .change = DropTag});
        compare();
        ASSERT_EQ(Save(phone, level), Succuss);
        EXPECT_EQ(LevelAtBackend(), level);
    }

    // The tablet follows level 5 and saves level 6, so the phone's tag is stale again. Its save
    // must be refused after exactly one PUT.
    Load(tablet);
    ASSERT_EQ(Save(tablet, 6), Succuss);
    const int saves = server.CountCalls("PUT", "/player-state");
    EXPECT_EQ(Save(phone, 7), Failure_Etag_Mismatch);
    EXPECT_EQ(server.CountCalls("PUT", "/player-state"), saves + 1) << "it was sent again, as if there were still nothing to replace";
}

// A gateway may answer in the backend's place, or drop the version's tag from its answer.
TEST_F(PlayerData, ASaveWhoseVersionIsNotNamedCountsOnlyWhenTheBackendHasIt) {
    Save(phone, 1);
    // The answer says success, but nothing was stored and no tag is named, so the save must count
    // as failed.
    server.AddFault({.path = "/player-state", .method = "PUT", .status = 204});
    EXPECT_EQ(Save(phone, 2), Failure);
    // Here the server does store the game and merely the tag is lost. The save counts, and the
    // next one goes through as well, so the phone has found out which version it follows.
    server.AddFault({.path = "/player-state", .method = "PUT", .change = DropTag});
    EXPECT_EQ(Save(phone, 3), Succuss);
    EXPECT_EQ(LevelAtBackend(), 3);
    EXPECT_EQ(Save(phone, 4), Succuss);
}

TEST_F(PlayerData, KeepingTheDevicesCopyCountsOnlyWhenTheBackendHasIt) {
    Save(phone, 1);
    Load(tablet);
    Save(tablet, 2);
    // Refused, since the tablet has saved in between. Level 3 stays on the phone as the later game
    // and causes the conflict.
    Save(phone, 3);
    const PlayerStateMergeOperation keepLocal = Conflict(phone);
    ASSERT_TRUE(keepLocal.remoteOutdated);

    Fail("PUT", "/player-state", 500);
    // A merge that fails leaves the choice open: the same operation succeeds when it is performed
    // again.
    EXPECT_FALSE(Await(phone->PlayerStateService().PerformMerge(keepLocal)));
    server.ClearFaults();
    EXPECT_TRUE(Await(phone->PlayerStateService().PerformMerge(keepLocal)));
    EXPECT_EQ(LevelAtBackend(), 3);
    // After the merge the phone follows the version it has made, so an ordinary save is accepted.
    EXPECT_EQ(Save(phone, 4), Succuss);

    // The chosen game doesn't replace what another device has saved while the player was thinking.
    Load(tablet);
    Save(tablet, 5);
    Save(phone, 6);
    const PlayerStateMergeOperation late = Conflict(phone);
    // The player was shown level 5, but level 7 has replaced it by now. The merge must hold to the
    // version he saw and be refused.
    ASSERT_EQ(Save(tablet, 7), Succuss);
    EXPECT_FALSE(Await(phone->PlayerStateService().PerformMerge(late)));
    EXPECT_EQ(LevelAtBackend(), 7);
}

TEST_F(PlayerData, AFailedRequestNeverCostsTheDevicesCopy) {
    Save(phone, 1);
    Load(phone);
    Game played(7);
    Wait(2);
    // Level 7 is kept on the device alone; the backend still has level 1.
    phone->PlayerStateService().SaveLocal(played);

    Fail("GET", "/player-state", 500);
    EXPECT_FALSE(Load(phone, {.manualMerge = [](auto) { ADD_FAILURE() << "a stale copy was offered"; }}).hasBackendAnswered);
    EXPECT_EQ(LevelOn(phone), 7);

    server.ClearFaults();
    Fail("PUT", "/player-state", 500);
    // The backend can be read now but takes no save, so the older level 1 is there to be taken.
    // The load must still return the device's game.
    EXPECT_EQ(dynamic_cast<Game&>(*Load(phone).state).level, 7);
    EXPECT_EQ(LevelOn(phone), 7);
    server.ClearFaults();
    // A load sends what is owed, so no further save is needed to bring level 7 to the backend.
    Load(phone);
    EXPECT_EQ(LevelAtBackend(), 7);
}

// Late answers for the former player may accept or refuse the requests. After a refusal the callers would keep his data for a later
// try.
TEST_F(PlayerData, WhatAnswersForTheFormerPlayerIsNotTakenByTheNext) {
    constexpr auto k_ads = ConsentCategory::TARGETED_ADS;
    for (const int status : {0, 500}) {
        SCOPED_TRACE(status);
        // Taken before Reset, after which Id belongs to the next player.
        const std::string anna = phone->Id();
        server.Db().Run("INSERT INTO social_links (player, network, account) VALUES (?, 'zendry', 'anna')", {anna});
        // Fills the links, the profile and the consents of the former player, so that Reset has
        // something to forget.
        Await(phone->SocialService().GetSocialLinks());
        Await(phone->PlayerProfileService().InitialiseAsync());
        Await(phone->ConsentService().Initialise());
        phone->ConsentService().Save(k_ads, ConsentType::Given);
        Wait(1);

        // Answers take two seconds and Reset comes after half a second, so the requests below are
        // still on their way when the player changes.
        server.AddFault({.path = "/", .times = -1, .status = status, .delivery = {.delaySeconds = 2}});
        const auto loading = phone->PlayerStateService().Load(NewPlayerState<Game>, {});
        const auto saving = phone->PlayerStateService().SaveRemote(std::make_shared<Game>(6));
        const auto publishing = phone->PlayerProfileService().TrySaveRemoteAsync("Anna");
        const auto asking = phone->ConsentService().Update();
        phone->ConsentService().Save(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given);
        // The second change of the consent waits for the answer to the first one.
        phone->ConsentService().Save(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Denied);
        phone->SocialService().GetSocialLinks();
        Wait(0.5);
        server.ClearFaults();
        phone->Reset();
        EXPECT_FALSE(phone->SocialService().IsSocialNetworkLinked(SocialNetwork::Zendry));
        // Given before the next player has connected; it must reach the backend under his id and
        // not under the former player's.
        phone->ConsentService().Save(k_ads, ConsentType::Denied);
        Connect(phone);
        Await(phone->ConsentService().Update());
        // Longer than the delay, so the late answers have arrived before anything is checked.
        Wait(10);

        // Cancelled is neither success nor failure, so the callers take nothing from the answer
        // and keep nothing for another try.
        for (const auto& outcome : {loading.Outcome(), saving.Outcome(), publishing.Outcome(), asking.Outcome()})
            EXPECT_EQ(outcome->Status(), engine::TaskStatus::Cancelled);
        EXPECT_FALSE(phone->SocialService().IsSocialNetworkLinked(SocialNetwork::Zendry));
        EXPECT_TRUE(phone->PlayerProfileService().GetData().IsNull());
        EXPECT_EQ(Consent(phone, ConsentCategory::TERMS_OF_SERVICE), ConsentType::Unset);
        const auto answers = server.Db().All("SELECT category, version, given FROM consents WHERE player = ?", {phone->Id()});
        // One row, the refusal of ads by the next player. A row for the terms would mean that the
        // former player's answer was filed under the new id.
        ASSERT_EQ(answers.size(), 1u);
        EXPECT_EQ(std::tuple(answers[0].Text("category"), answers[0].Text("version"), answers[0].Integer("given")),
                  std::tuple(std::string(k_ads), std::string("v1"), std::int64_t{0}));
        // With the former player's tag, the first save of the next player would be compared with a
        // version he never had.
        EXPECT_EQ(phone->PlayerStateService().GetRemoteETag(), "");
        EXPECT_EQ(Save(phone, 1), Succuss);
        // The next round links the same account to another player, so the old link must be gone.
        server.Db().Run("DELETE FROM social_links");
    }
}

struct Events : IPlayerStateProvider {
    Value data;
    std::string Name() const override { return "Events"; }
    void Initialise() override { Clear(); }
    Value GetStateData() override { return data; }
    void LoadStateData(const Value& stored) override { data = stored; }
    void Clear() override { data = "cleared"; }
};

TEST_F(PlayerData, AProvidersPartTravelsWithTheState) {
    Events here, there;
    phone->PlayerStateService().RegisterDataProvider(here);
    tablet->PlayerStateService().RegisterDataProvider(there);
    here.data = Value::Object{{"score", 12}};
    Save(phone, 1);
    Await(tablet->PlayerStateService().Initialise(NewPlayerState<Game>, {}));
    EXPECT_EQ(there.data, here.data);

    // A part that is not an object is left out of the state. The tablet's provider is then given
    // null and doesn't keep the score of 12 from before.
    here.data = "no object";
    Save(phone, 2);
    Load(tablet);
    EXPECT_TRUE(there.data.IsNull());
}

TEST_F(PlayerData, TwoDictionariesKeepEachOthersKeys) {
    const auto save = [&](Phone& device, std::string key, bool forceOffline) {
        const auto state = std::make_shared<TextDictionaryPlayerState>();
        state->Values = {{key, "x"}, {"both", key}};
        Wait(2);
        EXPECT_TRUE(Await(device->PlayerStateService().SaveOld(state, forceOffline, false)));
    };
    // The phone's dictionary stays on the device, and the tablet's, two seconds later, goes to the
    // backend. On the merge both lone keys survive, and "both" takes the tablet's value.
    save(phone, "phone", true);
    save(tablet, "tablet", false);
    Await(phone->PlayerStateService().Load(NewPlayerState<TextDictionaryPlayerState>, {}));
    const std::string merged = R"({"tablet":"x","both":"tablet","phone":"x"})";
    EXPECT_EQ(engine::WriteJson(phone->PlayerStateService().GetLocalData()), merged);
    // Read by the tablet, so the merged dictionary must have been sent to the backend and not just
    // kept on the phone.
    EXPECT_EQ(Await(tablet->PlayerStateService().Load()), merged);
}

TEST_F(PlayerData, AnOwedProfileReachesTheBackendUnlessALaterOneIsThere) {
    GMPlayerProfileService& profile = phone->PlayerProfileService();
    EXPECT_EQ(Await(profile.InitialiseAsync()).ErrorMessage, "Unknown error");
    EXPECT_TRUE(Await(profile.TrySaveRemoteAsync("first")));

    // The second save comes within the same second. The load after it can't send the profile either.
    Fail("PUT", "/player-profiles", 400);
    EXPECT_FALSE(Await(profile.TrySaveRemoteAsync("second")));
    // The backend still has "first" from the same second. At a tie the owed profile wins, so the
    // load returns "second".
    EXPECT_EQ(Await(profile.TryLoadRemoteAsync()).data, Value("second"));
    server.ClearFaults();
    Await(profile.MergeAsync());
    EXPECT_EQ(ProfileAtBackend(), Value("second"));

    Fail("PUT", "/player-profiles", 400, 1);
    Await(profile.TrySaveRemoteAsync("third"));
    Wait(2);
    Await(tablet->PlayerProfileService().TrySaveRemoteAsync("later"));
    // "third" is still owed, but the tablet's profile is two seconds younger, so the merge takes
    // that one and gives up the owed one.
    Await(profile.MergeAsync());
    EXPECT_EQ(profile.GetData(), Value("later"));
}

// The player changes his name and puts the phone away at once.
TEST_F(PlayerData, AProfileWhoseSaveIsCutOffReachesTheBackendInTheNextRun) {
    Await(phone->PlayerProfileService().TrySaveRemoteAsync("first"));
    Wait(2);
    server.AddFault({.path = "/player-profiles", .method = "PUT", .status = 503, .delivery = {.trouble = stand_ins::Trouble::Silence}});
    // The request never gets an answer and the client is destroyed while it waits. The profile
    // must be on the device, marked as owed, before the request ends, or the next run couldn't
    // send it.
    const auto saving = phone->PlayerProfileService().TrySaveRemoteAsync("second");
    phone.Restart();
    Connect(phone);
    EXPECT_EQ(Await(phone->PlayerProfileService().InitialiseAsync()).data, Value("second"));
    EXPECT_EQ(ProfileAtBackend(), Value("second"));
}

TEST_F(PlayerData, ADeleteThatFailedIsMadeUpForInTheNextRun) {
    Await(phone->PlayerProfileService().TrySaveRemoteAsync("me"));
    Fail("DELETE", "/player-profiles", 400, 1);
    Await(phone->PlayerProfileService().TryDeleteRemoteAsync());
    EXPECT_FALSE(phone->PlayerProfileService().ProfileExist());
    phone.Restart();
    Connect(phone);
    // The owed delete is made up for first, so there is no profile left to load and the result is
    // an error.
    EXPECT_TRUE(Await(phone->PlayerProfileService().InitialiseAsync()).WasError);
    EXPECT_TRUE(ProfileAtBackend().IsNull());
}

TEST_F(PlayerData, AnAnswerGivenWhileTheListIsOnItsWayIsSentOnce) {
    GMConsentService& consents = phone->ConsentService();
    Await(consents.Initialise());
    // Not awaited yet: the consent is saved while the list is still being asked for. Both the save
    // and the end of the update could send it, and one PUT is allowed.
    const auto update = consents.Update();
    consents.Save(ConsentCategory::ZENDRY_TERMS_OF_SERVICE, ConsentType::Given);
    Await(update);
    Wait(2);
    EXPECT_EQ(server.CountCalls("PUT", "/player-summary"), 1);
}

TEST_F(PlayerData, ARefusalStaysOwedUntilTheBackendHasIt) {
    constexpr auto k_ads = ConsentCategory::TARGETED_ADS, k_terms = ConsentCategory::ZENDRY_TERMS_OF_SERVICE;
    GMConsentService& consents = phone->ConsentService();
    Await(consents.Initialise());
    // The request fails once by the server's answer and once for want of a network; the refusal
    // must stay owed in both cases.
    const std::function<void()> troubles[]{[&] { Fail("PUT", "/player-summary", 500); }, [&] { phone.line.door.SetOnline(false); }};
    for (const auto& trouble : troubles) {
        // The backend first gets a consent, so a lost refusal would show as Given later on.
        consents.Save(k_ads, ConsentType::Given);
        Wait(2);
        trouble();
        consents.Save(k_ads, ConsentType::Denied);
        Wait(3);
        server.ClearFaults();
        phone.line.door.SetOnline(true);
        // The success of this request must not clear what is owed for the ads.
        consents.Save(k_terms, ConsentType::Given);  // a request for another category is answered
        Wait(2);

        // The backend still says Given at this point, and the phone's owed refusal must win over
        // it. The load also has it sent, which the tablet sees two seconds later.
        EXPECT_EQ(Consent(phone, k_ads), ConsentType::Denied);
        Wait(2);
        EXPECT_EQ(Consent(tablet, k_ads), ConsentType::Denied);
        EXPECT_EQ(Consent(tablet, k_terms), ConsentType::Given);
    }
}

TEST_F(PlayerData, NewTermsAndTheOtherPhonesAnswersReachTheDevice) {
    constexpr auto k_terms = ConsentCategory::ZENDRY_TERMS_OF_SERVICE;
    GMConsentService& consents = phone->ConsentService();
    Await(consents.Initialise());
    EXPECT_THAT(consents.GetInformationLinkByCategory(k_terms), testing::HasSubstr("/terms/"));
    Await(tablet->ConsentService().Initialise());
    tablet->ConsentService().Save(k_terms, ConsentType::Given);
    Wait(2);
    EXPECT_EQ(Consent(phone, k_terms), ConsentType::Given);

    server.SetSwitch("consent-versions", Value::Object{{k_terms, "5.0"}});
    std::optional<ConsentMergeOperation> asked;
    Await(consents.Update([&](ConsentMergeOperation operation) { asked = operation; }));
    ASSERT_TRUE(asked);
    // The consent was given to older terms, so the merge marks it as Expired. The device's copy
    // stays as it was until the merge is performed.
    EXPECT_EQ(asked->consents.At(k_terms).Data.ConsentType, ConsentType::Expired);
    EXPECT_EQ(consents.LoadLocal(k_terms).ConsentType, ConsentType::Given);
    consents.PerformMerge(*asked);
    // An expired consent becomes a refusal of version 5.0, so consent to the old terms is never
    // carried over to the new ones.
    EXPECT_EQ(consents.LoadLocal(k_terms).ConsentType, ConsentType::Denied);
    EXPECT_EQ(consents.LoadLocal(k_terms).ConsentVersion, "5.0");
}

TEST_F(PlayerData, TheBackendAcceptsARemovalOnlyWithTheTokenOfThePlayersSecret) {
    const auto ask = [&](const std::string& secret) {
        // The token is the player, the game and the device encrypted with the secret, so the same
        // data under a guessed secret is turned down.
        const std::string token =
            Aes256DictionaryEncryptor::Encrypt({{"playerId", phone->Id()}, {"gameCode", "kq"}, {"deviceId", phone->DeviceId()}}, secret);
        return Await(phone->ConsentService().StartGDPRDeletionRequest(token, ""));
    };
    EXPECT_TRUE(ask("a guess").WasError);
    const GDPRRemovalResponse accepted = ask(phone->SecretService().Secret());
    EXPECT_EQ(accepted.StatusCode, 201);
    EXPECT_FALSE(accepted.data.id.empty());
    // After the removal was accepted, the same credentials no longer connect, and the client
    // learns that the player was deleted.
    EXPECT_EQ(Await(phone->Connect()), ResponseType::OfflinePlayerDeleted);
}

}  // namespace backend::player_data_test
