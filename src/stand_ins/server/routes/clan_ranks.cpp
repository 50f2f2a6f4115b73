#include <algorithm>

#include "engine/base/text.h"
#include "stand_ins/server/clan_members.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

// Clans are ranked by the helps of their members. A clan's region is its locale.
namespace stand_ins::clan_rank_routes {

namespace {

constexpr const char* k_global = "global";
const Array k_ordering{"score", "desc"};

std::string BoardUrl(const std::string& board) { return hosts::k_api + ("/player-scores/clan-ranks/leaderboards/" + board); }

// The board's next flush, when the next Thursday begins. Unix time began on a Thursday, so its whole weeks do, too.
std::string FlushTime(const Call& call) {
    constexpr std::int64_t k_week = 7 * 24 * 3600;
    return engine::DateTime::FromUnixSeconds((call.Now().ToUnixSeconds() / k_week + 1) * k_week).ToText();
}

Array Ranks(const Call& call, const std::string& board) {
    Array ranks;
    for (const Row& clan : call.Db().All("SELECT clans_now.*, settings ->> 'name' AS name, settings ->> 'image' AS image FROM clans_now "
                                         "JOIN clan_entries ON clan = id WHERE board = ? ORDER BY helps DESC, clan_entries.rowid",
                                         {board})) {
        ranks.push_back(Object{
            {"clan", clan["id"]}, {"name", clan["name"]}, {"image", clan["image"]}, {"rank", ranks.size() + 1}, {"score", clan["helps"]}});
    }
    return ranks;
}

std::ptrdiff_t IndexOf(const Array& ranks, const Value& clan) {
    return std::ranges::find(ranks, clan, [](const Value& rank) { return Required(rank, "clan"); }) - ranks.begin();
}

Value OwnClan(const Call& call) {
    const auto member = call.Db().First("SELECT clan FROM clan_members WHERE player = ?", {PlayerOf(call)});
    if (!member) throw Refusal(422, "The player is in no clan");
    return (*member)["clan"];
}

void Enter(const Call& call, const std::string& board, const Value& clan) {
    call.Db().Run("INSERT OR IGNORE INTO clan_entries VALUES (?, ?)", {board, clan});
}

Answer ListBoards(Call& call) {
    PlayerOf(call);
    Value boards = Object{{k_global, BoardUrl(k_global)}};
    for (const Row& entry : call.Db().All("SELECT DISTINCT board FROM clan_entries"))
        boards.Set(entry.Text("board"), BoardUrl(entry.Text("board")));
    return call.Reply(MediaType("player-scores.clan-leaderboards-list.v1"),
                      Object{{"data", boards}, {"leaderboardFlushTime", FlushTime(call)}});
}

Answer Flushing(const Call& call, const std::string& board) {
    const Value clan = MemberOf(call, call.Argument("clan"), PlayerOf(call))["clan"];
    Enter(call, board, clan);
    const Array ranks = Ranks(call, board);
    const Array links{Link("leaderboard", BoardUrl(board)), Link("around-me", BoardUrl(board) + "/around-me"),
                      Link("register", BoardUrl(board) + "/clans")};
    return call.Reply(MediaType("player-scores.regional-clan-leaderboard.v2"), Object{{"leaderboard-flush-time", FlushTime(call)},
                                                                                      {"leaderboard-id", board},
                                                                                      {"links", links},
                                                                                      {"ordering", k_ordering},
                                                                                      {"clan-rank", ranks.at(IndexOf(ranks, clan))}});
}

Answer RegionalFlushing(Call& call) {
    const auto clan =
        call.Db().First("SELECT settings ->> 'locale' AS region FROM clans WHERE id = ? AND region NOT GLOB '*[^a-zA-Z]*' AND region <> ''",
                        {call.Argument("clan")});
    return Flushing(call, clan ? clan->Text("region") : k_global);
}

Answer Page(const Call& call, const char* type, const Array& ranks, std::ptrdiff_t first, std::ptrdiff_t count) {
    const auto at = [&](std::ptrdiff_t index) { return ranks.begin() + std::clamp<std::ptrdiff_t>(index, 0, std::ssize(ranks)); };
    return call.Reply(MediaType(type), Object{{"links", Array{Link("self", BoardUrl(call.Argument("board")))}},
                                              {"ordering", k_ordering},
                                              {"scoreType", "helps"},
                                              {"scores", Array(at(first), at(first + count))}});
}

Answer TopRanks(Call& call) {
    PlayerOf(call);
    const int size = std::max(0, engine::ParseInt(call.Query("records_size").value_or("")).value_or(25));
    return Page(call, "player-scores.clan-ranks.v2", Ranks(call, call.Argument("board")), 0, size);
}

Answer RanksAroundMe(Call& call) {
    const Array ranks = Ranks(call, call.Argument("board"));
    return Page(call, "player-scores.clan-ranks-around-me.v2", ranks, IndexOf(ranks, OwnClan(call)) - 5, 11);
}

Answer Register(Call& call) {
    Enter(call, call.Argument("board"), OwnClan(call));
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(
        "CREATE TABLE IF NOT EXISTS clan_entries (board TEXT, clan TEXT REFERENCES clans ON DELETE CASCADE, UNIQUE (board, clan))");
    routes.Get("/player-scores/clan-ranks/leaderboards", ListBoards);
    routes.Get("/player-scores/clan-ranks/leaderboards/{board}", TopRanks);
    routes.Get("/player-scores/clan-ranks/leaderboards/{board}/around-me", RanksAroundMe);
    routes.Post("/player-scores/clan-ranks/leaderboards/{board}/clans", Register);
    // the links in live events name the leaderboard's own address for registering a clan
    routes.Post("/player-scores/clan-ranks/leaderboards/{board}", Register);
    routes.Post("/player-scores/clan-ranks/flushing/{clan}", RegionalFlushing);
    routes.Post("/player-scores/clan-ranks/flushing/global/{clan}", [](Call& call) { return Flushing(call, k_global); });
});

}  // namespace

}  // namespace stand_ins::clan_rank_routes
