// The leaderboards from the service down to the wire, against the stand-in server.
#include "services/backend/backend_test.h"
#include "services/backend/leaderboards/gm_leaderboard_service.h"
#include "services/leaderboards/gm_leaderboard_provider.h"
#include "services/leaderboards/leaderboards_service.h"

namespace leaderboards {
namespace {

using engine::TimeSpan;
using testing::ElementsAre;
using testing::Pair;

constexpr const char* k_apiUrl = "https://api.dev.quorvel.invalid";

// Stacks the service on the provider and the provider on the phone's backend services, so a test
// can enter at any of the three levels. The phone's line keeps the requests that were sent; an
// unchanged count is how the tests see that an answer came from a cache.
class LeaderboardsTest : public BackendTest {
protected:
    void SetUp() override { Connect(phone); }

    // Answers requests whose address has this ending in the server's place.
    void Forge(std::string ending, std::string body, int status = 200) {
        // Each call wraps the function that was there before. The latest one is asked first, an
        // address it doesn't match goes on to the earlier ones, and what none of them matches is
        // left to the server. Everything is captured by copy, because the function is called long
        // after Forge has returned.
        phone.line.forge = [=, before = phone.line.forge](const backend::HttpRequest& request) -> std::optional<backend::HttpResponse> {
            if (!request.Url.ends_with(ending)) return before ? before(request) : std::nullopt;
            backend::HttpResponse answer;
            answer.ResultCode = status;
            answer.Body = body;
            return answer;
        };
    }
    int CountSent() const { return static_cast<int>(phone.line.sent.size()); }
    // Expects a board that contains the player's own row. The row is returned as a copy, since
    // callers pass boards that exist only within the expression.
    static ScoreModel OwnRow(const LeaderboardDataAndRanks& board) {
        return *std::ranges::find_if(board.ranks->scores, &ScoreModel::currentPlayer);
    }

    GmLeaderboardProvider provider{phone->LeaderboardService(), phone->ClansLeaderboardsService(), phone->LeaguesService()};
    LeaderboardsService boards{provider, phone.client->time, phone->Player()};
};

TEST_F(LeaderboardsTest, APlayerIsRegisteredSeesHisRowAndMovesWithHisScore) {
    const auto first = Await(boards.GetGlobalLeaderboardRanks(true));
    ASSERT_TRUE(first && first->ranks);
    EXPECT_EQ(first->data->scoreType, "weekly");
    EXPECT_EQ(OwnRow(*first).rank, 30);
    EXPECT_TRUE(first->ranks->scores[0].playerProfile->Find("AvatarName"));

    // From here to the next comparison of the count nothing may be sent: both boards come from the
    // cache, and sending no scores succeeds without a request.
    int sent = CountSent();
    const auto second = Await(boards.GetRegionalLeaderboardRanks(true));
    EXPECT_EQ(*second, *first) << "without a region it is the global one";
    // Emptying the rows that were handed out must not empty those in the cache, as the next line
    // checks.
    second->ranks->scores.clear();
    EXPECT_EQ(*Await(boards.GetGlobalLeaderboardRanks(false)), *first) << "a hit is a copy";
    EXPECT_TRUE(Await(boards.SendScores({})));
    EXPECT_EQ(CountSent(), sent);

    // A new weekly score drops the cached board, so the next call fetches it again and finds the
    // player at the top.
    EXPECT_TRUE(Await(boards.SendScores({{"weekly", 5000}, {"other", 1}})));
    EXPECT_EQ(phone.line.sent.back().Body, R"({"scores":[{"type":"weekly","value":5000},{"type":"other","value":1}],"clan":null})");
    const auto moved = Await(boards.GetGlobalLeaderboardRanks(true));
    EXPECT_EQ(OwnRow(*moved).rank, 1);
    EXPECT_EQ(moved->data->playerRank->rankedScore, 5000);
    EXPECT_EQ(phone.line.To("POST", "/players").size(), 2u) << "the login, and one registration";
    EXPECT_THAT(*Await(boards.GetScores()), ElementsAre(Pair("other", 1), Pair("weekly", 5000)));

    // The same scores in another order count as sent already, so this succeeds without a request.
    sent = CountSent();
    EXPECT_TRUE(Await(boards.SendScores({{"other", 1}, {"weekly", 5000}})));
    EXPECT_EQ(CountSent(), sent);
}

TEST_F(LeaderboardsTest, ASendDropsWhatItMayHaveMovedAlsoWhenItFails) {
    Await(boards.SendScores({{"weekly", 1}, {"other", 2}}));
    const std::string url = FindHref(Await(boards.GetGlobalLeaderboardRanks(false))->data->links, "leaderboard");
    ASSERT_TRUE(Await(boards.GetLeaderboardRanksByUrl(url, true, false, 25, "")));
    EXPECT_TRUE(boards.Cache().AllItems().Contains("leaderboardRanksModel-" + url + "-True-False-25-"));

    // Only "other" has changed, from 2 to 3. The global board ranks by "weekly" and may stay,
    // while the ranks fetched by address are dropped.
    Await(boards.SendScores({{"weekly", 1}, {"other", 3}}));
    EXPECT_THAT(boards.Cache().AllItems(), ElementsAre(testing::Key("leaderboardDataAndRanks-")));

    // The weekly score changes here, so the board is dropped even though the server refuses the
    // request.
    Fail("PUT", "/player-scores/", 422, 1);
    EXPECT_FALSE(Await(boards.SendScores({{"weekly", 2}})));
    EXPECT_TRUE(boards.Cache().AllItems().empty());
    // The refused scores weren't noted as accepted, otherwise this call would be skipped. After it
    // the accepted scores are just the ones of this send; the "other" of the earlier sends is gone
    // from them.
    EXPECT_TRUE(Await(boards.SendScores({{"weekly", 2}})));
    EXPECT_THAT(boards.LastAcceptedScores(), ElementsAre(Pair("weekly", 2)));
}

TEST_F(LeaderboardsTest, ARequestThatIsTriedAgainPutsNoOlderScoreOverANewerOne) {
    Fail("PUT", "/player-scores/", 503, 1);
    // Both are started before either is awaited. The first try of the 50 fails with 503; if the 70
    // went out during the pause, the second try of the 50 would overwrite it. The newer send
    // therefore has to come after the older one is done.
    const auto older = boards.SendScores({{"weekly", 50}}), newer = boards.SendScores({{"weekly", 70}});
    EXPECT_TRUE(Await(older) && Await(newer));
    EXPECT_THAT(*Await(boards.GetScores()), ElementsAre(Pair("weekly", 70)));
    EXPECT_THAT(boards.LastAcceptedScores(), ElementsAre(Pair("weekly", 70)));
}

TEST_F(LeaderboardsTest, TheNextPlayerSendsTheSameScoresAndSeesHisOwnRow) {
    Await(boards.SendScores({{"weekly", 5000}}));
    EXPECT_EQ(OwnRow(*Await(boards.GetGlobalLeaderboardRanks(true))).rank, 1);
    // The delay of 2 seconds keeps the 6000 under way when the player changes half a second later,
    // with the 7000 waiting behind it.
    server.AddFault({.path = "/player-scores/", .method = "PUT", .delivery = {.delaySeconds = 2}});
    const auto underWay = boards.SendScores({{"weekly", 6000}});
    const auto waiting = boards.SendScores({{"weekly", 7000}});
    Wait(0.5);
    phone->Reset();
    Connect(phone);
    // The score of 0 shows that the board wasn't taken from the cache of the player before, who
    // had 5000.
    EXPECT_EQ(OwnRow(*Await(boards.GetGlobalLeaderboardRanks(true))).rankedScore, 0);
    // Long enough for the delayed answer to arrive. It must not bring the earlier player's sends
    // to an end as if they had succeeded, so both are cancelled.
    Wait(3);
    EXPECT_EQ(underWay.Status(), engine::TaskStatus::Cancelled);
    EXPECT_EQ(waiting.Status(), engine::TaskStatus::Cancelled);
    // The next player's 6000 equals what the earlier one was sending, and still it has to be sent.
    EXPECT_TRUE(Await(boards.SendScores({{"weekly", 6000}})));
    EXPECT_THAT(*Await(boards.GetScores()), ElementsAre(Pair("weekly", 6000)));
}

TEST(LeaderboardCache, AnItemGoesAtItsExpiryAndStaysWhenAnotherClassIsAskedFor) {
    const auto expiry = engine::DateTime::Utc(2026, 1, 1);
    LeaderboardCache cache;
    for (const char* key : {"a", "b"}) cache.AddOrUpdateItem(expiry, key, std::make_shared<LeaderboardRanksModel>());
    // One tick before the expiry the item is still valid. Asking for it as another class finds
    // nothing, but must leave it in place for the line below.
    EXPECT_FALSE(cache.TryGetCacheItem<LeaderboardDataAndRanks>("a", expiry - TimeSpan{1}));
    EXPECT_TRUE(cache.TryGetCacheItem<LeaderboardRanksModel>("a", expiry - TimeSpan{1}));
    // The expiry itself is already too late, and this lookup removes "a". "b" is left, because
    // nobody has asked for it, and goes with ClearExpired at the same instant.
    EXPECT_FALSE(cache.TryGetCacheItem<LeaderboardRanksModel>("a", expiry));
    EXPECT_EQ(cache.AllItems().Count(), 1);
    cache.ClearExpired(expiry);
    EXPECT_TRUE(cache.AllItems().empty());
}

TEST_F(LeaderboardsTest, TheOwnEntryIsAppendedOnceAndStaysInTheCache) {
    // The player's rank of 400 comes with the board's data, while the list of rows holds only the
    // best one. The own row has to be made from the former: rank_delta becomes delta, ranked_score
    // becomes rankedScore.
    Forge("/flushing/de", R"({"links": [{"rel": "leaderboard", "href": "https://api.dev.quorvel.invalid/b"}],
                              "player-rank": {"player": "me", "rank": 400, "rank_delta": -3, "ranked_score": 7}})");
    Forge("/b/ranks?records_size=100", R"({"scores": [{"player": "best", "rank": 1}]})");
    boards.SetLeaderboardsRegion("de");
    Await(boards.GetRegionalLeaderboardRanks(true));
    // The board was loaded before the loop. If the own row were added to the cached board on each
    // call, these rounds would find three rows or more.
    for (const bool asks : {false, true}) {
        const auto board = Await(boards.GetRegionalLeaderboardRanks(asks));
        ASSERT_EQ(board->ranks->scores.size(), 2u);
        EXPECT_EQ(board->ranks->scores[1], (ScoreModel{.currentPlayer = true, .delta = -3, .player = "me", .rank = 400, .rankedScore = 7}));
    }
}

TEST_F(LeaderboardsTest, ClanBoardsAreFoundOnceAndAgainAfterTheCachesWereCleared) {
    // This answer tells where the clan boards are and when they are flushed. It names a global
    // board and no regional one, which is why the regional request further down finds nothing.
    Forge("/clan-ranks/leaderboards",
          R"({"data": {"global": "https://api.dev.quorvel.invalid/g"}, "leaderboardFlushTime": "2026-05-01T00:00:00Z"})");
    Forge("/flushing/global/c1", R"({"clan-rank": {"bucket": "b", "clan": "c1", "rank": 80, "score": 3}})");
    Forge("/g", R"({"scoreType": "helps", "scores": [{"clan": "c2", "rank": 1}]})");
    const auto board = Await(boards.GetGlobalClanLeaderboardRanks("c1", true));
    ASSERT_TRUE(board);
    EXPECT_EQ(board->flushTime, engine::DateTime::Utc(2026, 5, 1));
    EXPECT_THAT(board->ranks->scores,
                ElementsAre(ClanRankScoreModel{.clan = "c2", .rank = 1}, ClanRankScoreModel{.clan = "c1", .rank = 80, .score = 3}));

    // Ignoring the cached board loads the board again but not the list of addresses, which is kept
    // separately. Only clearing the caches of both service and provider makes the list be fetched
    // a second time.
    Await(boards.GetGlobalClanLeaderboardRanks("c1", true, /*ignoreCachedItem*/ true));
    EXPECT_EQ(phone.line.To("GET", "/clan-ranks/leaderboards").size(), 1u);
    boards.ClearServiceAndProviderCaches();
    EXPECT_FALSE(Await(boards.GetRegionalClanLeaderboardRanks("c1", true))) << "there is no region";
    EXPECT_EQ(phone.line.To("GET", "/clan-ranks/leaderboards").size(), 2u);

    Forge("/flushing/c1", "", 422);
    EXPECT_FALSE(Await(boards.RegisterClanToLeaderboards("c1")));
}

TEST_F(LeaderboardsTest, RequestsKeepValuesInTheirPlaceAndDontRepeatWhatIsExpected) {
    backend::GMLeaderboardService& client = phone->LeaderboardService();
    const std::string board = k_apiUrl + std::string("/b");
    const struct {
        std::function<void()> call;
        const char* path;
        int tries;
    } cases[] = {
        {[&] { Await(client.GetLeaderboardRanks(board, false)); }, "/b", 1},
        {[&] { Await(client.GetLeaderboardRanks(board, true, {}, false, 25, "a-1")); }, "/b/ranks?bucket=a-1", 1},
        {[&] { Await(client.GetLeaderboardRanks(board, true, {}, true, 25, "x&y#")); }, "/b/ranks?records_size=25&bucket=x%26y%23", 1},
        {[&] { Await(client.GetLeaderboardRanksAroundMe(board, true, 5)); }, "/b/ranks_around_me?records_size=5", 1},
        {[&] { Await(client.PostPlayerToLeaderboard(board, false)); }, "/b/players", 1},
        {[&] { Await(client.GetFlushingLeaderboard("../x?")); }, "/player-scores/leaderboards/flushing/..%2Fx%3F", 3},
        {[&] { Await(client.GetLeaderboardsList()); }, "/player-scores/leaderboards", 3},
    };
    // Each request is answered with 404. Calls to a board's own address take that as an answer and
    // send once, while those under /player-scores try three times.
    Forge("", "", 404);
    for (const auto& [call, path, tries] : cases) {
        // Emptied for each case, so that the count is that of its tries and the first entry is its
        // first request.
        phone.line.sent.clear();
        call();
        ASSERT_EQ(CountSent(), tries) << path;
        EXPECT_EQ(phone.line.sent[0].Url, k_apiUrl + std::string(path));
    }
}

TEST_F(LeaderboardsTest, ABoardIsActiveBetweenItsTimesAndTakesNobodyOtherwise) {
    const std::string board = k_apiUrl + std::string("/b");
    const std::string past = "2020-01-01T00:00:00Z", future = "2999-01-01T00:00:00+02:00";
    // A board is active once it has started and as long as its end is ahead or not given. An end
    // that can't be read, like "soon", makes it inactive instead of endless, and so does a missing
    // start.
    for (const auto& [start, end, isActive] : std::vector<std::tuple<std::string, std::string, bool>>{{past, future, true},
                                                                                                      {past, "", true},
                                                                                                      {past, past, false},
                                                                                                      {future, "", false},
                                                                                                      {past, "soon", false},
                                                                                                      {"", future, false}}) {
        // The newest forged answer is asked first, so it replaces the one of the round before at
        // the same address.
        Forge("/b", fmt::format(R"({{"start_at": "{}", "end_at": "{}"}})", start, end));
        EXPECT_EQ(Await(provider.IsLeaderboardActive(board)), isActive) << start << " to " << end;
    }
    int status = 0;
    // The last round has left the board inactive. Asked to check this first, the client reports -1
    // and sends no registration.
    Await(phone->LeaderboardService().PostPlayerToLeaderboard(board, true, [&](bool, int code) { status = code; }));
    EXPECT_EQ(status, -1);
    EXPECT_TRUE(phone.line.To("POST", "/b/players").empty());
}

TEST_F(LeaderboardsTest, ALeagueTakesPlayersUntilItHasEnded) {
    // Leagues are numbered by the whole weeks since 1 January 2024, rounded down: on 15 January
    // 2024 it would be 14 / 7 = 2. The number before the current one is thus a league that has
    // ended.
    const auto week = (server.Now() - engine::DateTime::Utc(2024, 1, 1)).ticks / TimeSpan::Days(7).ticks;
    const auto league = [](std::int64_t run) { return fmt::format("{}/teams/leagues/TycoonLeague-{}", k_apiUrl, run); };
    EXPECT_EQ(Await(boards.PutRegistration(league(week - 1) + "/registration")), LeagueRegistrationStatus::FailedLeaderboardEnded);
    // There is no team until the player has registered for this week's league, which happens next.
    EXPECT_FALSE(Await(boards.GetMyTeam(league(week) + "/my-team")));

    EXPECT_EQ(Await(boards.PutRegistration(league(week) + "/registration")), LeagueRegistrationStatus::Success);
    EXPECT_FALSE(phone.line.sent.back().Headers.Find("Accept") || phone.line.sent.back().Headers.Find("Content-Type"));
    EXPECT_EQ(Await(boards.GetMyTeam(league(week) + "/my-team"))->participantsAtStartNumber, 50);
    EXPECT_GT(*engine::DateTime::Parse(Await(boards.GetLeague(league(week)))->endAt), server.Now());

    // Neither of these client codes leads to a status of its own, so the result is the general
    // Failed, unlike the ended league above.
    Forge("/registration", R"({"errors": [{"clientCode": 1}, {"clientCode": 2000}]})", 422);
    EXPECT_EQ(Await(boards.PutRegistration(league(week) + "/registration")), LeagueRegistrationStatus::Failed);
    // An answer without an end and with no links isn't accepted as a league and gives nothing.
    Forge(league(week), R"({"startAt": "2026-01-01T00:00:00Z", "links": []})");
    EXPECT_FALSE(Await(boards.GetLeague(league(week))));
}

TEST_F(LeaderboardsTest, AListThatMakesNoSenseIsAnErrorAndOfflineNothingIsSent) {
    // The first body has no list of scores, the second has the same type twice. Both throw, so a
    // caller can't mistake them for a player without scores.
    for (const char* body : {"{}", R"({"scores": [{"type": "a"}, {"type": "a"}]})"}) {
        Forge(phone->Id(), body);
        EXPECT_THROW(Await(boards.GetScores()), engine::Error) << body;
    }
    phone->EnterOfflineMode();
    // Counted after going offline, so that only the calls below matter. They report failure by
    // their results and don't throw.
    const int sent = CountSent();
    EXPECT_FALSE(Await(boards.GetGlobalLeaderboardRanks(true)));
    EXPECT_FALSE(Await(boards.SendScores({{"a", 1}})));
    EXPECT_EQ(Await(boards.PutRegistration(k_apiUrl)), LeagueRegistrationStatus::Failed);
    EXPECT_EQ(CountSent(), sent);
}

}  // namespace
}  // namespace leaderboards
