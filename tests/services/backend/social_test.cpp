#include "engine/data/fields.h"
#include "services/backend/backend_test.h"
#include "services/backend/core/player_session.h"
#include "services/backend/fake_sign_in.h"
#include "services/backend/player_data/player_profile_service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/backend/social/social_linker.h"
#include "services/backend/social/social_linking_provider.h"
#include "services/backend/social/social_service.h"
#include "stand_ins/server/signed_tokens.h"

namespace backend::social_test {

using engine::Value;

// Anna has linked her account on her old phone, and now signs in on a new one where she has played a little.
class SocialSignIn : public BackendTest {
protected:
    void SetUp() override {
        signIn.token = stand_ins::SignToken(server, Value::Object{{"sub", "anna"}, {"exp", clock.now.ToUnixSeconds() + 3600}});
        for (auto [device, name] : {std::pair(&old, "old"), {&phone, "new"}}) {
            Connect(*device);
            EXPECT_EQ(Save(*device, name), PutPlayerStateResult::Succuss);
            Await((*device)->PlayerProfileService().TrySaveRemoteAsync(name));
        }
        GmZendryAuth oldConnector(old->SocialService());
        ASSERT_EQ(Await(oldConnector.Link(signIn.Auth())), ResponseType::Success);
        newPlayer = phone->Id();
    }

    PutPlayerStateResult Save(Phone& device, std::string name) {
        const auto state = std::make_shared<TextDictionaryPlayerState>();
        state->Values.Set("played on", name);
        device->PlayerStateService().SaveLocal(*state);
        const PutPlayerStateResult result = Await(device->PlayerStateService().SaveRemote(state));
        device->PlayerStateService().SaveLocal(*state);
        return result;
    }
    static std::string PlayedOn(const Value& state) { return state.Find("played on")->AsText(); }
    void FindConflict() {
        const RelinkingPlayerResult found = Await(provider.RelinkPlayer());
        ASSERT_TRUE(found.RelinkResult.playerChanging) << found.RelinkResult.errorMessage;
        EXPECT_EQ(found.LinkResult, LinkingResult::RelinkNotAccepted);
        EXPECT_FALSE(found.WasServerErrorOnGetState(RelinkingPlayerResult::All));
        EXPECT_EQ(PlayedOn(found.RelinkResult.localPlayerState), "new");
        EXPECT_EQ(PlayedOn(found.RelinkResult.remotePlayerState->data), "old");
    }

    Phone old{server, clock};
    std::string newPlayer;
    FakeSignIn signIn;
    GmZendryAuth connector{phone->SocialService()};
    SocialLinkerOf<SocialNetwork::Zendry> linker{connector, phone->SocialService()};
    SocialLinkingProvider provider{linker, signIn, SocialNetwork::Zendry};
};

TEST_F(SocialSignIn, LookingAtTheOtherPlayerLeavesThisOnesRequestsAlone) {
    server.AddFault({.path = "/player-state/" + old->Id(), .delivery = {.delaySeconds = 2}});
    const auto looking = provider.RelinkPlayer();
    Wait(1);
    EXPECT_EQ(Save(phone, "new"), PutPlayerStateResult::Succuss);
    EXPECT_FALSE(looking.IsCompleted());
    EXPECT_TRUE(Await(looking).RelinkResult.playerChanging);
    EXPECT_EQ(Save(phone, "new"), PutPlayerStateResult::Succuss);
}

// The game gives up a sign-in after half a minute.
TEST_F(SocialSignIn, OnASlowLineHerOldProgressIsFoundInTimeToo) {
    server.AddFault({.path = "/", .times = -1, .delivery = {.delaySeconds = 3}});
    const auto looking = provider.RelinkPlayer();
    Wait(20);
    ASSERT_TRUE(looking.IsCompleted());
    EXPECT_TRUE(looking.Result().RelinkResult.playerChanging);
}

TEST_F(SocialSignIn, SheTakesHerOldProgress) {
    FindConflict();
    EXPECT_EQ(Await(provider.SwitchWithRemoteRelinkingState()), ResponseType::Success);
    EXPECT_TRUE(provider.IsLinked());

    EXPECT_EQ(Save(old, "old, and on"), PutPlayerStateResult::Succuss);
    Await(phone->Session().authenticator.TriggerReAuth());  // writes the credentials again
    phone.Restart();
    Connect(phone);
    EXPECT_EQ(phone->Id(), old->Id());
    EXPECT_TRUE(GmZendryAuth(phone->SocialService()).LoadLinking());
    EXPECT_EQ(PlayedOn(phone->PlayerStateService().GetLocalData()), "old");
    EXPECT_EQ(phone->PlayerProfileService().GetData(), Value("old"));
    EXPECT_EQ(Save(phone, "new"), PutPlayerStateResult::Failure_Etag_Mismatch);
}

TEST_F(SocialSignIn, SheHasSignedInThoughTheBatteryDiesBeforeTheBackendTells) {
    FindConflict();
    server.AddFault({.path = "/players/" + old->Id() + "/social-links", .method = "GET", .delivery = {.delaySeconds = 9}});
    const auto switching = provider.SwitchWithRemoteRelinkingState();
    Wait(3);
    ASSERT_FALSE(switching.IsCompleted());
    phone.Restart();
    EXPECT_EQ(phone->Id(), old->Id());
    EXPECT_TRUE(phone->SocialService().IsSocialNetworkLinked(SocialNetwork::Zendry));
}

TEST_F(SocialSignIn, SheGivesHerOldPlayerTheNewProgress) {
    FindConflict();
    EXPECT_EQ(Await(provider.SwitchWithLocalKeepGmIdRelinkingState()), ResponseType::Success);
    Wait(2);
    EXPECT_EQ(phone->Id(), old->Id());
    EXPECT_EQ(PlayedOn(Await(old->PlayerStateService().GetRemote()).data), "new");
    EXPECT_EQ(Await(old->PlayerProfileService().GetRemoteAsync()).data, Value("new"));
    EXPECT_TRUE(server.Db().First("SELECT * FROM associations WHERE player = ? AND other = ?", {old->Id(), newPlayer}));
}

TEST_F(SocialSignIn, TheBackendHearsInTheNextRunWhoSheWasBefore) {
    FindConflict();
    Fail("PUT", "/players/" + old->Id() + "/associations", 500);
    EXPECT_EQ(Await(provider.SwitchWithLocalKeepGmIdRelinkingState()), ResponseType::Success);
    Wait(9);
    server.ClearFaults();
    phone.Restart();
    Connect(phone);
    Wait(2);
    EXPECT_TRUE(server.Db().First("SELECT * FROM associations WHERE player = ? AND other = ?", {old->Id(), newPlayer}));
}

TEST_F(SocialSignIn, SheMovesTheLinkToTheNewPlayerAndUnlinksIt) {
    FindConflict();
    EXPECT_EQ(Await(provider.SwitchWithLocalRelinkingState()), ResponseType::Success);
    EXPECT_EQ(server.Db().First("SELECT player FROM social_links")->Text("player"), newPlayer);
    EXPECT_EQ(Await(provider.Link()), LinkingResult::AlreadyLinked);

    phone.line.door.SetOnline(false);
    EXPECT_EQ(Await(provider.Unlink()), ResponseType::Offline);
    EXPECT_TRUE(connector.LoadLinking() && signIn.isLoggedIn);
    phone.line.door.SetOnline(true);
    EXPECT_EQ(Await(provider.Unlink()), ResponseType::Success);
    EXPECT_FALSE(connector.LoadLinking() || provider.IsLinked() || signIn.isLoggedIn);
}

// The backend accepts the sign-in, but then can't tell who is signed in.
TEST_F(SocialSignIn, TheDeviceKnowsOfItWhileTheBackendCannotBeAsked) {
    const std::string links = "/players/" + newPlayer + "/social-links";
    signIn.token = stand_ins::SignToken(server, Value::Object{{"sub", "ben"}, {"exp", clock.now.ToUnixSeconds() + 3600}});
    Fail("GET", links, 500);
    EXPECT_EQ(Await(provider.Link()), LinkingResult::Success);
    EXPECT_TRUE(provider.IsLinked());
    phone.Restart();
    Connect(phone);
    EXPECT_TRUE(phone->SocialService().IsSocialNetworkLinked(SocialNetwork::Zendry));

    server.ClearFaults();
    server.Db().Run("DELETE FROM social_links WHERE player = ?", {newPlayer});
    Await(phone->SocialService().GetSocialLinks());
    EXPECT_FALSE(phone->SocialService().IsSocialNetworkLinked(SocialNetwork::Zendry)) << "the backend knows better";
}

TEST_F(SocialSignIn, TheNetworksThatTheConnectCouldNotReadAreReadForIt) {
    Fail("GET", "/players/" + newPlayer + "/social-links", 500);
    phone.Restart();
    Connect(phone);
    server.ClearFaults();
    GmZendryAuth restarted(phone->SocialService());
    EXPECT_TRUE(Await(restarted.Relink(signIn.Auth())).playerChanging);
    EXPECT_TRUE(phone->SocialService().IsSocialLinkAvailable(SocialNetwork::Zendry));
}

TEST_F(SocialSignIn, AFailedSwitchLeavesHerWhoSheWas) {
    FindConflict();
    const AuthData before = phone->Credentials().Get();
    Fail("GET", "/players/" + old->Id(), 500);
    EXPECT_EQ(Await(provider.SwitchWithRemoteRelinkingState()), ResponseType::Offline);

    EXPECT_EQ(Save(phone, "new"), PutPlayerStateResult::Succuss);
    EXPECT_EQ(Await(phone->Session().authenticator.TriggerReAuth()), ResponseType::Success);
    EXPECT_EQ(phone->Credentials().Get(), before);
}

// The device has no room for a copy of the player's game, or none for the account's other game.
TEST_F(SocialSignIn, AFullDeviceLeavesHerWhoSheWas) {
    const std::string save = "Datastores/Quorvel.GameManager.PlayerState.PlayerStateDataStore.staging.ds.new";
    const AuthData before = phone->Credentials().Get();
    for (const std::string& file : {phone.client->files.GetPath("RoomForChange.json"), phone.client->accountFiles.GetPath(save)}) {
        FindConflict();
        std::filesystem::create_directory(file);  // a folder in the file's place, so that the file can't be written
        EXPECT_EQ(Await(provider.SwitchWithRemoteRelinkingState()), ResponseType::ClientError);
        std::filesystem::remove(file);
        EXPECT_EQ(Save(phone, "new"), PutPlayerStateResult::Succuss);
        EXPECT_EQ(Await(phone->Session().authenticator.TriggerReAuth()), ResponseType::Success);
        EXPECT_EQ(phone->Credentials().Get().playerId, before.playerId);
    }
    phone.Restart();
    Connect(phone);
    EXPECT_EQ(phone->Id(), newPlayer);
    EXPECT_EQ(PlayedOn(phone->PlayerStateService().GetLocalData()), "new");
}

TEST_F(SocialSignIn, ACheckThatFailsOffersNoSwitch) {
    EXPECT_EQ(Await(provider.SwitchWithRemoteRelinkingState()), ResponseType::ClientError);
    signIn.result = LoginResult::Cancelled;
    const RelinkingPlayerResult cancelled = Await(provider.RelinkPlayer());
    EXPECT_EQ(cancelled.LinkResult, LinkingResult::Cancelled);
    EXPECT_EQ(cancelled.RelinkResult.errorMessage, "zendry Login failed - Player Cancelled");

    signIn.result = LoginResult::Success;
    Fail("GET", "/player-profiles", 500);
    EXPECT_EQ(Await(provider.RelinkPlayer()).RelinkResult.errorMessage, "Error relinking player");
    EXPECT_EQ(Await(provider.SwitchWithRemoteRelinkingState()), ResponseType::ClientError);
    EXPECT_EQ(phone->Id(), newPlayer);
}

TEST(SocialBodies, EachNetworkHasItsOwnKeys) {
    const config::GMConfig config(foundation::StoreVendor::Amazon, "1");
    const std::tuple<SocialNetwork, std::string, std::string> cases[]{
        {SocialNetwork::Facebook, R"("facebook","auth-token":"T","user-id":"I"})", R"({"user-id":"I","auth-token":"T"})"},
        {SocialNetwork::AppleID, R"("apple","auth-token":"T"})", R"({"user-id":"I","auth-token":"T"})"},
        {SocialNetwork::FacebookLimited, R"("facebook-limited","jwt-token":"T","user-id":"I"})", R"({"user-id":"I","jwt-token":"T"})"},
        {SocialNetwork::PlayGames, R"("google","auth-code":"T"})", R"({"user-id":null,"social-platform":"google","auth-code":"T"})"},
        {SocialNetwork::Zendry, R"("zendry","jwt-token":"T"})", R"({"user-id":null,"jwt-token":"T"})"}};
    for (const auto& [network, login, link] : cases) {
        EXPECT_EQ(engine::WriteJson(SocialLoginModelFactory::Create(config, network, {"I", "T"})),
                  R"({"game-code":"kq","version":"1","platform":"amazon","social-platform":)" + login);
        EXPECT_EQ(engine::WriteJson(SocialLinkModelFactory::Create(network, {"I", "T"})), link);
    }
}

}  // namespace backend::social_test
