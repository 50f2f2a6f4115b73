#include "engine/data/fields.h"
#include "services/backend/backend_test.h"
#include "services/backend/leaderboards/gm_clans_leaderboards_service.h"
#include "services/clans/gm_clan_service.h"
#include "services/clans/gm_moderation_service.h"

namespace clans::clans_test {

using backend::ClanLeaderboardsModel;
using backend::ClanRankScoreModel;
using backend::GMClansLeaderboardsService;
using testing::ElementsAre;
using testing::EndsWith;
using testing::Field;
using testing::Pair;

class Clans : public BackendTest {
protected:
    void SetUp() override {
        Connect(phone);
        Connect(bensPhone);
    }

    std::string Found(GMClanService& founder, ClanPostModel clan) { return Await(founder.CreateClan(clan)).Data.value().id; }
    const TappedLine::Sent& LastSent() { return phone.line.sent.back(); }

    Phone bensPhone{server, clock};
    GMClanService& anna = phone->ClanService();
    GMClanService& ben = bensPhone->ClanService();
};

TEST_F(Clans, APlayerIsLetInTakesTheClanOverAndBansItsFounder) {
    const std::string clan = Found(anna, {.name = "Landlords", .language = "en"});
    EXPECT_EQ(LastSent().Body, R"({"name":"Landlords","description":null,"language":"en","locale":null,"image":null,)"
                               R"("require-approval":null,"minimum-level":0})");
    ClanDataModel changed = Await(anna.GetClan(clan)).Data.value();
    changed.requireApproval = true;
    EXPECT_EQ(Await(ben.UpdateClan(changed)).StatusCode, 403);
    EXPECT_EQ(Await(anna.UpdateClan(changed)).Data, changed);
    EXPECT_THAT(Await(ben.SearchClans({.Name = "land"})).Data.value(), ElementsAre(Field(&ClanDataModel::myClan, false)));
    EXPECT_TRUE(Await(ben.GetRecommendedClans("de", "ch", 7)).Data.value().empty());

    EXPECT_FALSE(Await(ben.JoinClan(clan)).Data);
    EXPECT_TRUE(Await(anna.DeclineClanRequest(clan, Await(ben.RequestToJoinClan(clan)).Data.value().id)).Data);
    const ClanRequestDataModel request = Await(ben.RequestToJoinClan(clan)).Data.value();
    EXPECT_THAT(Await(anna.GetRequestsByClan(clan)).Data.value(), ElementsAre(request));
    EXPECT_EQ(Await(anna.GetClanRequest(clan, request.id)).Data, request);
    EXPECT_EQ(Await(ben.GetRequestsByPlayer()).Data.value().at(0).ToString(),
              "clan:" + clan + "; id:" + request.id + "; requester:" + bensPhone->Id() +
                  "; requesterProfile:(data:; flagged:False); type:clan-request");
    const ClanAssignmentDataModel bens = Await(anna.AcceptClanRequest(clan, request.id)).Data.value();
    const ClanAssignmentDataModel annas = Await(anna.GetMyClanAssignment()).Data.value();
    EXPECT_THAT(Await(ben.GetClanAssignmentsForClan(clan)).Data.value(), ElementsAre(annas, bens));

    EXPECT_FALSE(Await(ben.KickPlayer(clan, annas.id, true)).Data);
    EXPECT_TRUE(Await(anna.PromotePlayerToOwner(clan, bens.id)).Data);
    EXPECT_TRUE(Await(ben.GetClanAssignment(clan, bens.id)).Data.value().isOwner);
    EXPECT_TRUE(Await(ben.KickPlayer(clan, annas.id, true)).Data);
    EXPECT_TRUE(Await(anna.GetClan(clan)).Data.value().playerBanned);
    EXPECT_TRUE(Await(ben.LeaveClan(clan)).Data);

    phone.line.sent.clear();
    EXPECT_EQ(Await(anna.GetMyClanAssignment()).StatusCode, 404);
    EXPECT_EQ(phone.line.sent.size(), 1u) << "having no clan is an answer";
    EXPECT_EQ(Await(anna.GetClan(clan)).StatusCode, 404);
}

TEST_F(Clans, HelpingEachOtherLiftsAClanOnTheBoards) {
    Phone carlasPhone{server, clock};
    Connect(carlasPhone);
    const std::string idle = Found(carlasPhone->ClanService(), {.name = "Idlers", .locale = "gb"});
    const std::string clan = Found(anna, {.name = "Landlords", .locale = "gb"});
    Await(ben.JoinClan(clan));
    GMClansLeaderboardsService& boards = phone->ClansLeaderboardsService();
    Await(carlasPhone->ClansLeaderboardsService().PostGlobalFlushing(idle));
    const auto global = Await(boards.PostGlobalFlushing(clan)).value();
    EXPECT_EQ(global.clanRank.value().rank, 2);

    const auto asked = Await(anna.PostGiftRequest({{{.max_contributors = 5, .gift_data = "Life"}}}, clan)).Data.value().data.value();
    EXPECT_TRUE(Await(ben.PutFulfilGiftRequest(clan, asked.id)).Data);
    EXPECT_EQ(Await(ben.PutFulfilGiftRequest(clan, asked.id)).StatusCode, 409);
    EXPECT_THAT(Await(anna.GetListOfGiftRequests(clan)).Data.value().data.value().at(0).attributes.contributors,
                ElementsAre(bensPhone->Id()));

    const auto regional = Await(boards.PostLocalFlushing(clan)).value();
    EXPECT_FALSE(
        Await(carlasPhone->ClansLeaderboardsService().PostRegisterClanToLeaderboard(FindHref(regional.links, "register"))).WasError);
    const ClanLeaderboardsModel all = Await(boards.GetAllClanLeaderboards()).value();
    EXPECT_GT(all.leaderboardFlushTime, clock.now);
    const auto named = [](const char* name) { return Field(&ClanRankScoreModel::name, name); };
    EXPECT_THAT(Await(boards.GetClanRanks(*all.data.Find("gb"))).value().scores, ElementsAre(named("Landlords"), named("Idlers")));
    EXPECT_THAT(Await(boards.GetClansLeaderboardRanks(all.TryGetGlobalLeaderboardUrl().value(), 1)).scores,
                ElementsAre(named("Landlords")));
    EXPECT_EQ(Await(boards.GetClanRanksAroundMe(FindHref(global.links, "around-me"))).value().scores.size(), 2u);
}

TEST_F(Clans, AddressesHoldOnlyWhatWasSetAndNoIdChangesThem) {
    const auto address = [&](auto call) { return Await(call), LastSent().Url; };
    EXPECT_THAT(address(anna.SearchClans({})), EndsWith("/clans?size=25"));
    EXPECT_THAT(address(anna.SearchClans({.Locale = "gb", .Name = "a&b", .RequiresApproval = false, .Active = true, .PlayerLevel = 7})),
                EndsWith("/clans?locale=gb&active=1&name=a%26b&size=25&requires_approval=false&player_level=7"));
    EXPECT_THAT(address(anna.GetRecommendedClans(RecommendedClansQueryBuilder().WithSize(10).WithLocale("").WithLanguage("de").Build())),
                EndsWith("/clans/recommend?language=de&size=10"));
    EXPECT_THAT(address(anna.KickPlayer("c-1/leave?", "a#", false)),
                EndsWith("/clans/c-1%2Fleave%3F/assignments/a%23/kick?permanent=false"));
}

TEST_F(Clans, AReportGoesOutOnceWithBothFormsOfTheText) {
    GMModerationService& moderation = phone->ModerationService();
    EXPECT_THAT(*Await(moderation.GetBannedWordsAsync()).data.Find("en"), testing::Contains("swindler"));
    EXPECT_EQ(Await(moderation.PostReportClanAsync("c1", "Swindlers", "***", "We cheat", "We *")).data.attributes.resourceId, "c1");
    EXPECT_EQ(LastSent().Body,
              R"({"resource_id":"c1","resource_type":"clan","resource_data":{"name":"Swindlers","description":"We cheat"},)"
              R"("resource_data_filtered":{"name":"***","description":"We *"}})");
    Await(moderation.PostReportClanAsync("c2", "Crooks", "***", std::nullopt, std::nullopt));
    EXPECT_THAT(LastSent().Body, testing::HasSubstr(R"("resource_data":{"name":"Crooks","description":null})"));
    EXPECT_EQ(Await(moderation.PostReportPlayerAsync("p1", "Swindler", "***")).StatusCode, 201);
    EXPECT_EQ(Await(moderation.PostReportPlayerAsync("p1", "Swindler", "***")).StatusCode, 409);

    server.AddFault({.path = "/moderation/reports", .status = 201, .body = R"({"data": {"id": "1", "type": "report", "links": []}})"});
    const ResourceReportResponse half = Await(moderation.PostReportChatMessageAsync("m1", "Swindler!", "***!"));
    EXPECT_TRUE(half.WasError);
    EXPECT_EQ(half.StatusCode, 0);
}

TEST_F(Clans, FailuresAreToldAndNothingIsSentWhileOffline) {
    std::vector<std::pair<bool, int>> heard;
    const auto hear = [&](bool hasError, int status) { heard.emplace_back(hasError, status); };
    GMClansLeaderboardsService& boards = phone->ClansLeaderboardsService();
    EXPECT_TRUE(Await(boards.GetAllClanLeaderboards(hear)));
    EXPECT_FALSE(Await(boards.PostGlobalFlushing("foreign", hear)));

    phone->EnterOfflineMode();
    phone.line.sent.clear();
    EXPECT_FALSE(Await(boards.GetAllClanLeaderboards(hear)));
    EXPECT_THAT(heard, ElementsAre(Pair(false, 200), Pair(true, 403), Pair(true, 0)));
    EXPECT_EQ(Await(anna.LeaveClan("c1")).ErrorMessage, "Could not perform the request in offline mode");
    EXPECT_EQ(Await(phone->ModerationService().GetBannedWordsAsync()).ErrorMessage,
              "Client is offline, impossible to perform the request!");
    EXPECT_TRUE(phone.line.sent.empty());
}

}  // namespace clans::clans_test
