#include "engine/data/value.h"
#include "services/backend/backend_test.h"
#include "services/backend/core/auth_data.h"
#include "services/backend/core/player_services.h"
#include "services/backend/core/player_session.h"
#include "services/backend/player_data/gettable_data.h"

namespace backend::session_test {

using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;
using testing::StartsWith;

constexpr const char* k_auth = "X-Quorvel-Authorization";

class BackendSession : public BackendTest {
protected:
    engine::Task<SimpleResponse> GetPlayer(std::vector<int> expectedErrors = {}) {
        auto route = phone->Base().Route(MethodType::GET, "/players/" + phone->Id());
        return phone->Base().PerformManagedRoute<SimpleResponse>(route.AddExpectedErrors(expectedErrors).Build());
    }
    void Forge(std::string path, std::string type, std::string body) {
        phone.line.forge = [=](const HttpRequest& request) -> std::optional<HttpResponse> {
            if (request.Url.find(path) == std::string::npos) return std::nullopt;
            return HttpResponse::Answer(200, {{"content-type", type}}, body);
        };
    }
};

TEST_F(BackendSession, ACallIsTriedAgainUntilItsAnswerIsWorthHaving) {
    struct Case {
        std::vector<int> refusals;
        std::vector<int> expected;
        int status;
        std::size_t sends, renewals;
    };
    const Case cases[]{
        {{503, 401}, {}, 200, 3, 1},      {{500, 404, 408}, {}, 408, 3, 0}, {{401, 401}, {}, 401, 2, 1},
        {{503, 503, 401}, {}, 401, 3, 0}, {{401}, {401}, 200, 2, 1},        {{404}, {404}, 404, 1, 0},
        {{503}, {503}, 503, 1, 0},        {{422}, {}, 422, 1, 0},           {{200}, {}, 200, 2, 0},
    };
    Connect(phone);
    for (const Case& each : cases) {
        SCOPED_TRACE(testing::PrintToString(each.refusals));
        phone.line.sent.clear();
        log.warnings.clear();
        for (const int status : each.refusals) server.AddFault({.path = "/players/", .method = "GET", .status = status, .body = " "});
        const SimpleResponse answer = Await(GetPlayer(each.expected));
        EXPECT_EQ(answer.StatusCode, each.status);
        EXPECT_EQ(answer.WasError, each.status != 200);
        EXPECT_THAT(phone.line.To("GET", "/players/"), SizeIs(each.sends));
        EXPECT_THAT(phone.line.To("PUT", "/session/"), SizeIs(each.renewals));
        EXPECT_TRUE(phone->AuthenticatedAndOnline());
        const std::string told = fmt::format("GET /players failed: ProtocolError: HTTP {}", each.status);
        const bool isNews = each.status != 200 && each.expected.empty();
        EXPECT_THAT(log.warnings, testing::Conditional(isNews, ElementsAre(EndsWith(told)), IsEmpty()));
    }
}

TEST_F(BackendSession, SilenceCostsThreeTimeOutsAndOnlyALostConnectionTakesTheGameOfflineForFiveSeconds) {
    Connect(phone);
    phone.line.sent.clear();
    server.AddFault({.path = "/players/", .times = 3, .delivery = {.trouble = stand_ins::Trouble::Silence}});
    const SimpleResponse answer = Await(GetPlayer());
    EXPECT_TRUE(answer.WasError);
    EXPECT_EQ(answer.StatusCode, 0);
    EXPECT_THAT(answer.ErrorMessage, HasSubstr("ConnectionError"));

    const auto& sent = phone.line.sent;
    ASSERT_THAT(sent, SizeIs(3));
    EXPECT_NEAR((sent[1].at - sent[0].at).TotalSeconds(), 5.5, 0.15);
    EXPECT_NEAR((sent[2].at - sent[1].at).TotalSeconds(), 6, 0.15);
    EXPECT_TRUE(phone->AuthenticatedAndOnline()) << "the server has these requests, so the network is there";

    server.AddFault({.path = "/players/", .times = 3, .delivery = {.trouble = stand_ins::Trouble::BreakOff}});
    EXPECT_TRUE(Await(GetPlayer()).WasError);
    Wait(4.8);
    EXPECT_FALSE(phone->AuthenticatedAndOnline());
    Wait(0.3);
    EXPECT_TRUE(phone->AuthenticatedAndOnline());
}

struct IdConsumer : IUserIdEventConsumer {
    std::vector<UserIdEventType> events;
    void OnUserIdChanged(const std::string&, UserIdEventType type) override { events.push_back(type); }
};

TEST_F(BackendSession, ANewDeviceLogsInOnceAndRenewsEverAfter) {
    IdConsumer first, second;
    phone->RegisterUserIdEventConsumer(first);
    const auto connect = phone->Connect(), sameMoment = phone->Connect();
    EXPECT_EQ(Await(connect), ResponseType::Success);
    EXPECT_EQ(Await(sameMoment), ResponseType::Success);
    const std::string player = phone->Id();
    EXPECT_EQ(first.events.at(0), UserIdEventType::UserIdCreated);
    EXPECT_THAT(phone->SecretService().Secret(), Not(IsEmpty()));
    EXPECT_THAT(phone->ConsentUrlService().Url(), StartsWith("https://"));

    phone.Restart();
    phone->RegisterUserIdEventConsumer(second);
    phone->RegisterUserIdEventConsumer(second);
    EXPECT_EQ(Await(phone->Connect(true)), ResponseType::Offline);
    EXPECT_FALSE(phone->Authenticated());
    phone->PlayerDevicesService().PutDeviceNotificationToken("push-me");
    Connect(phone);
    Wait(1);
    EXPECT_EQ(phone->Id(), player);
    EXPECT_THAT(second.events, ElementsAre(UserIdEventType::UserIdAlreadySet, UserIdEventType::UserIdUpdated));
    EXPECT_TRUE(server.Db().First("SELECT id FROM devices WHERE token = 'push-me'"));

    const auto logins = phone.line.To("POST", "/players/login");
    ASSERT_THAT(logins, SizeIs(1));
    EXPECT_EQ(logins[0].Headers.Find("X-Game-Code"), std::nullopt);
    EXPECT_THAT(logins[0].Body, AllOf(HasSubstr(R"("utc-offset":"+01:00")"), HasSubstr("session-expires"), Not(HasSubstr("device-id"))));
    EXPECT_THAT(*phone.line.To("PUT", "/session/" + player).back().Headers.Find(k_auth), StartsWith("Basic "));
}

TEST_F(BackendSession, ATokenIsRenewedInItsLastHalfMinuteAndOnlyOnce) {
    Connect(phone);
    clock.now = phone->Session().authenticator.SessionExpiry() - engine::TimeSpan::Seconds(40);
    Await(GetPlayer());
    EXPECT_THAT(phone.line.To("PUT", "/session/"), IsEmpty());

    const std::string old = phone->Session().authenticator.SessionToken();
    Wait(20);
    const auto one = GetPlayer(), other = GetPlayer();
    EXPECT_FALSE(Await(one).WasError);
    EXPECT_FALSE(Await(other).WasError);
    EXPECT_THAT(phone.line.To("PUT", "/session/"), SizeIs(1));
    EXPECT_NE(phone.line.sent.back().Headers.Find(k_auth), "Bearer " + old);
}

TEST_F(BackendSession, OneRenewalServesAllWhoseTokenIsNoLongerGood) {
    for (const bool isKnownToBeOver : {true, false}) {
        Connect(phone);
        phone.line.sent.clear();
        if (isKnownToBeOver) clock.now = phone->Session().authenticator.SessionExpiry() + engine::TimeSpan::Hours(1);
        if (!isKnownToBeOver) server.AddFault({.path = "/players/", .times = 2, .status = 401});
        server.AddFault({.path = "/session/", .delivery = {.delaySeconds = 3}});
        const auto one = GetPlayer(), other = GetPlayer();
        EXPECT_FALSE(Await(one).WasError);
        EXPECT_FALSE(Await(other).WasError);
        EXPECT_THAT(phone.line.To("PUT", "/session/"), SizeIs(1));
        EXPECT_THAT(phone.line.To("GET", "/players/"), SizeIs(isKnownToBeOver ? 2 : 4));
        server.ClearFaults();
    }
}

TEST_F(BackendSession, ARefusedRenewalLeavesTheDeviceOfflineWithItsPlayer) {
    Connect(phone);
    const AuthData before = phone->Credentials().Get();
    for (const auto& [status, result] :
         {std::pair(401, ResponseType::Offline), {500, ResponseType::Offline}, {410, ResponseType::OfflinePlayerDeleted}}) {
        phone.Restart();
        Fail("PUT", "/session/", status);
        EXPECT_EQ(Await(phone->Connect()), result) << status;
        EXPECT_TRUE(phone->IsOffline());
        server.ClearFaults();
    }
    for (const char* garbage : {"<html>", "{}", "null", "", R"({"session-token": "t"})"}) {
        Forge("/session/", SessionModel::k_contentType, garbage);
        EXPECT_EQ(Await(phone->Connect()), ResponseType::Offline) << garbage;
    }
    EXPECT_EQ(phone->Credentials().Get(), before);
    phone.line.forge = {};
    Connect(phone);
}

TEST_F(BackendSession, AListenersErrorLeavesTheConnectItsResult) {
    struct Listener : engine::Living {
        void Break(ResponseType) { throw engine::Error("It breaks"); }
    } listener;
    phone->OnConnectResult.Add(&listener, &Listener::Break);
    Connect(phone);
}

TEST_F(BackendSession, ASignOutDuringAConnectLeavesTheNextOneFree) {
    for (const char* path : {"/players/login", "/players/", "/session/", "/player-summary/"}) {
        SCOPED_TRACE(path);
        server.AddFault({.path = path, .delivery = {.delaySeconds = 3}});
        const auto connecting = phone->Connect();
        Wait(1);
        phone->Reset();
        Connect(phone);
        EXPECT_TRUE(connecting.IsCompleted());
        EXPECT_FALSE(phone->IsOffline());
        server.ClearFaults();
        phone.Restart();
        Connect(phone);
    }
}

TEST_F(BackendSession, ARefusedLoginAfterASignOutHasNoSessionToRenew) {
    Connect(phone);
    phone->Reset();
    Fail("POST", "/players/login", 401);
    EXPECT_EQ(Await(phone->Connect()), ResponseType::Offline);
    EXPECT_THAT(log.errors, testing::Each(Not(HasSubstr("session auth"))));
    server.ClearFaults();
    Connect(phone);
}

TEST_F(BackendSession, ALoginAnswerThatCannotBeTrustedIsNeitherKeptNorLogged) {
    const std::string session = R"("session-id": "i", "session-secret": "hush", "session-token": "hush")";
    for (const auto& [type, body] : {std::pair<std::string, std::string>(LoginResponseModel::k_contentType, "{" + session + ", oops"),
                                     {LoginResponseModel::k_contentType, "{" + session + R"(, "player-id": "../../etc"})"},
                                     {LoginResponseModel::k_contentType, "{" + session + R"(, "player-id": "p", "links": [{}]})"},
                                     {"application/json", "{" + session + R"(, "player-id": "p"})"}}) {
        Forge("/players/login", type, body);
        EXPECT_EQ(Await(phone->Connect()), ResponseType::Offline) << body;
        EXPECT_THAT(phone->Id(), IsEmpty());
    }
    EXPECT_THAT(log.errors, testing::Contains(HasSubstr("Deserialisation failed!")));
    EXPECT_THAT(log.errors, testing::Each(Not(HasSubstr("hush"))));
}

TEST_F(BackendSession, TheSessionNeverTravelsInTheClear) {
    Connect(phone);
    phone.line.sent.clear();
    phone->Session().AddPlayerRoute("http://api.dev.quorvel.invalid/players/" + phone->Id());
    EXPECT_THAT(Await(phone->PlayerService().GetPlayer()).ErrorMessage, HasSubstr("without encryption"));
    EXPECT_THAT(phone.line.sent, IsEmpty());
}

TEST_F(BackendSession, ARouteThatIsNotKnownYetIsAnErrorResponse) {
    EXPECT_EQ(Await(phone->PlayerService().GetPlayer()).ErrorMessage, "No Route available for key GetPlayer");
    EXPECT_EQ(Await(phone->Base().PerformManagedRoute(RouteKeys::PutClaimPromoCode)).ErrorMessage,
              "No Route available for key PutClaimPromoCode");
    EXPECT_TRUE(phone.client->connectivity.ConnectionStatus());
}

TEST_F(BackendSession, ARenewalUnderWayAtASignOutDoesNotBecomeTheNextPlayers) {
    Connect(phone);
    const AuthData former = phone->Credentials().Get();
    server.AddFault({.path = "/session/", .delivery = {.delaySeconds = 2}});
    phone->Session().authenticator.TriggerReAuth();
    phone->Reset();
    Wait(3);
    EXPECT_EQ(phone->Credentials().Get(), AuthData());
    Connect(phone);
    EXPECT_NE(phone->Id(), former.playerId);

    Await(phone->SwitchPlayer(former.playerId, former.sessionId, former.sessionSecret));
    EXPECT_EQ(phone->Id(), former.playerId);
    EXPECT_FALSE(Await(GetPlayer()).WasError);
}

}  // namespace backend::session_test
