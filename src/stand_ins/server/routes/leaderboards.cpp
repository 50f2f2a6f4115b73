/*
 * Stores players' scores and ranks them on boards together with computed rivals. BoardOf turns an
 * id from the path into a Board, Ranks builds the sorted entries for it on each request, and the
 * handlers cut out or describe what they need. Registering copies the player's present score into
 * board_entries, and from then on PutScores updates both the scores and the entries of boards
 * still running. Leagues use the same boards and entries, so joining a league and joining its
 * board are one act.
 */
#include <algorithm>
#include <fmt/core.h>

#include "engine/base/text.h"
#include "stand_ins/server/calendar.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/rivals.h"
#include "stand_ins/server/routes.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

// Scores, the boards that rank them, and the leagues of live events. Each run of an event has one league with one team, whose
// board has the run's id. A flushing board ranks the score "weekly" for a week, and its id is "weekly.REGION.WEEK".
namespace stand_ins::leaderboard_routes {

namespace {

using engine::DateTime;
using engine::TimeSpan;

constexpr std::string_view k_weekly = "weekly";
constexpr int k_leaderboardEndedCode = 2000;
constexpr std::int64_t k_weekSeconds = 7 * 24 * 3600;

// What the handlers need to know of a board, whether weekly or of an event run. It is worked out
// anew from the id; the database holds just its entries, under that same id.
struct Board {
    std::string id;
    std::string scoreType;
    DateTime start, end;
    RivalsInfo rivals;

    std::string Url() const { return hosts::k_api + ("/player-scores/leaderboards/" + id); }
};

// One line of a board, for a real player or a rival. The profile is null for a player without one,
// the clan is null for rivals, and the rank stays 0 until Ranks has sorted the list.
struct Entry {
    std::string player;
    Value profile;
    std::int64_t score = 0;
    Value clan;
    int rank = 0;
};

// Weeks are counted from the Unix epoch, a Thursday, so the boards change at midnight UTC between
// Wednesday and Thursday. Week 2 runs from second 1209600 up to 1814400, where week 3 begins.
Board WeeklyBoard(const std::string& region, std::int64_t week) {
    return {fmt::format("{}.{}.{}", k_weekly, region, week),
            std::string(k_weekly),
            DateTime::FromUnixSeconds(week * k_weekSeconds),
            DateTime::FromUnixSeconds((week + 1) * k_weekSeconds),
            {.count = 29, .pointsPerDay = 100, .headStartHours = 24}};
}

Board ThisWeeksBoard(const Call& call, const std::string& region) {
    return WeeklyBoard(region, call.Now().ToUnixSeconds() / k_weekSeconds);
}

Board BoardOf(const Call& call) {
    const std::string& id = call.Argument("board");
    // The region is what stands between the first and the last dot: "weekly.global.2800" has dots
    // at 6 and 13, which gives "global" and week 2800. An id with one dot or none has first equal
    // to last, and is looked up as an event run.
    const std::size_t first = id.find('.'), last = id.rfind('.');
    if (first != last && id.substr(0, first) == k_weekly) {
        const auto week = engine::ParseInt(id.substr(last + 1));
        if (!week) throw Refusal(404, "There is no such leaderboard");
        return WeeklyBoard(id.substr(first + 1, last - first - 1), *week);
    }
    const EventRun run = EventRun::Find(call.GetServer(), id);
    // An event run ranks the score named after its collectable item. A run without rivals gets a
    // default RivalsInfo, so its board can still be asked for by id.
    return {run.Id(), run.CollectableItemId(), run.start, run.end, run.file.rivals.value_or(RivalsInfo())};
}

// The board's entries, the best first. A real player comes before rivals with the same score.
std::vector<Entry> Ranks(const Call& call, const Board& board) {
    // The left joins keep players who have no profile or clan. The order by joining time matters
    // twice below: the first row tells when the rivals start, and equal scores keep this order.
    const auto players = call.Db().All(
        "SELECT board_entries.*, data, clan FROM board_entries LEFT JOIN profiles USING (player) LEFT JOIN score_clans USING (player) "
        "WHERE board = ? ORDER BY joined",
        {board.id});
    std::vector<Entry> entries;
    for (const Row& row : players) {
        entries.push_back({row.Text("player"), row["data"].IsNull() ? Value() : row.Json("data"), row.Integer("score"), row["clan"]});
    }
    // A league is made of players who join at about the same time, so the rivals begin to score when the first real player joins.
    const DateTime now = std::min(call.Now(), board.end);
    // Rivals stop at the board's end: if the first player joined at hour 10 of a 168-hour board,
    // they have played 158 hours once it is over. The lower bound of zero covers a joining time
    // later than now, and without real players the time is zero too.
    const TimeSpan played = players.empty() ? TimeSpan() : std::max(now - DateTime{players.front().Integer("joined")}, TimeSpan());
    for (const Rival& rival : Rival::Of(call.GetServer(), board.id, board.rivals, played))
        entries.push_back({rival.id, rival.profile, rival.score});
    std::ranges::stable_sort(entries, std::greater(), &Entry::score);
    // Equal scores still get different ranks: 50, 50 and 30 become 1, 2 and 3. GetRanksAroundMe
    // relies on a rank being the index plus one.
    for (int rank = 0; Entry & entry : entries) entry.rank = ++rank;
    return entries;
}

std::optional<Entry> OwnEntry(const Call& call, const std::vector<Entry>& entries) {
    const auto own = std::ranges::find(entries, PlayerOf(call), &Entry::player);
    return own == entries.end() ? std::nullopt : std::optional(*own);
}

Value PublicScores(const Board& board, const Entry& entry) { return Array{Object{{"type", board.scoreType}, {"value", entry.score}}}; }

// Sends up to count entries from the index first on, and fewer where the list ends. The ranks come
// from the entries, not from their place in this list.
Answer ReplyWithRanks(const Call& call, const Board& board, const std::vector<Entry>& entries, std::size_t first, std::size_t count) {
    const std::string asker = PlayerOf(call);
    Array scores;
    for (std::size_t i = first; i < std::min(first + count, entries.size()); ++i) {
        const Entry& entry = entries[i];
        scores.push_back(Object{{"bucket", entry.clan},
                                {"currentPlayer", entry.player == asker},
                                {"delta", 0},
                                {"newEntry", false},
                                {"player", entry.player},
                                {"playerProfile", entry.profile},
                                {"publicScores", PublicScores(board, entry)},
                                {"rank", entry.rank},
                                {"rankedScore", entry.score}});
    }
    return call.Reply(
        MediaType("player-scores.leaderboard-rank.v6"),
        Object{{"scores", scores}, {"links", Array{Link("self", hosts::k_api + call.Target()), Link("leaderboard", board.Url())}}});
}

std::size_t RecordsSize(const Call& call) {
    const auto size = engine::ParseInt(call.Query("records_size").value_or("25"));
    if (!size || *size < 1 || *size > 100) throw Refusal(422, "records_size is from 1 to 100");
    return static_cast<std::size_t>(*size);
}

Answer GetRanks(Call& call) {
    const Board board = BoardOf(call);
    std::vector<Entry> entries = Ranks(call, board);
    // Entries are dropped after ranking, so a clan's list keeps the ranks of the whole board, for
    // example 2, 5 and 9. Rivals have no clan and drop out.
    if (const auto bucket = call.Query("bucket")) std::erase_if(entries, [&](const Entry& entry) { return entry.clan != Value(*bucket); });
    return ReplyWithRanks(call, board, entries, 0, RecordsSize(call));
}

Answer GetRanksAroundMe(Call& call) {
    const Board board = BoardOf(call);
    const std::vector<Entry> entries = Ranks(call, board);
    const auto own = OwnEntry(call, entries);
    if (!own) throw Refusal(422, "The player isn't on this leaderboard");
    // Puts the player in the middle where possible. With rank 30 and size 25, 29 entries are
    // above, 12 of them are shown, and the reply covers ranks 18 to 42. With rank 5 only 4 are
    // above, so the reply starts at rank 1.
    const auto above = static_cast<std::size_t>(own->rank - 1);
    return ReplyWithRanks(call, board, entries, above - std::min(above, RecordsSize(call) / 2), RecordsSize(call));
}

Answer Register(Call& call) {
    const std::string player = PlayerOf(call);
    const Board board = BoardOf(call);
    if (call.Now() >= board.end) throw Refusal(422, "This leaderboard has ended", k_leaderboardEndedCode);
    const auto score = call.Db().First("SELECT value FROM scores WHERE player = ? AND type = ?", {player, board.scoreType});
    // A second registration is ignored, so the first joining time stays. The present score is the
    // start value, or 0 if there is none, so points from before joining count. The end is stored
    // too, for PutScores to compare in SQL.
    call.Db().Run("INSERT OR IGNORE INTO board_entries VALUES (?, ?, ?, ?, ?, ?)",
                  {board.id, player, board.scoreType, call.Now().ticks, board.end.ticks, score ? score->Integer("value") : 0});
    return Answer::Json(Object{});
}

std::string ScoresType() { return MediaType("player-scores.player-scores.v2"); }

Answer GetScores(Call& call) {
    const std::string player = OwnerOf(call);
    Array scores;
    for (const Row& row : call.Db().All("SELECT * FROM scores WHERE player = ? ORDER BY type", {player})) {
        scores.push_back(Object{{"type", row["type"]}, {"value", row["value"]}});
    }
    const auto clan = call.Db().First("SELECT clan FROM score_clans WHERE player = ?", {player});
    return call.Reply(ScoresType(), Object{{"scores", scores}, {"clan", clan ? (*clan)["clan"] : Value()}});
}

// A board that has ended stays as it is, until the event's end is moved.
Answer PutScores(Call& call) {
    const std::string player = OwnerOf(call);
    // The entries hold a copy of their board's end, made when the player joined. It is brought up
    // to date before the scores are written, since the update below goes by it. Weekly boards
    // aren't event runs and keep theirs.
    for (const EventRun& run : EventRun::Listed(call.GetServer())) {
        call.Db().Run("UPDATE board_entries SET ends = ? WHERE board = ?", {run.end.ticks, run.Id()});
    }
    const Value body = call.Body(ScoresType());
    for (const Value& score : Required(body, "scores").AsArray()) {
        const std::string& type = RequiredText(score, "type");
        const std::int64_t value = Required(score, "value").AsInteger();
        call.Db().Run("REPLACE INTO scores VALUES (?, ?, ?)", {player, type, value});
        // One score can feed several boards of the same type. The condition is the counterpart of
        // the one in Register: at the exact end a board takes neither players nor scores.
        call.Db().Run("UPDATE board_entries SET score = ? WHERE player = ? AND type = ? AND ends > ?",
                      {value, player, type, call.Now().ticks});
    }
    // A body without a clan clears the stored one.
    call.Db().Run("REPLACE INTO score_clans VALUES (?, ?)", {player, MemberOr(body, "clan", nullptr)});
    return GetScores(call);
}

Answer ListBoards(Call& call) {
    PlayerOf(call);
    Array boards{Object{{"id", ThisWeeksBoard(call, "global").id}, {"game_code", k_gameCode}}};
    for (const EventRun& run : EventRun::Listed(call.GetServer())) {
        if (run.file.rivals) boards.push_back(Object{{"id", run.Id()}, {"game_code", k_gameCode}});
    }
    return call.Reply(MediaType("player-scores.leaderboard-list.v1"), Object{{"leaderboards", boards}});
}

Answer GetBoard(Call& call) {
    PlayerOf(call);
    const Board board = BoardOf(call);
    return call.Reply(MediaType("player-scores.leaderboard.v1"), Object{{"start_at", board.start.ToText()},
                                                                        {"end_at", board.end.ToText()},
                                                                        {"refresh_rate", "PT1M"},
                                                                        {"score_type", board.scoreType},
                                                                        {"links", Array{Link("ranks", board.Url() + "/ranks")}}});
}

Answer GetFlushingBoard(Call& call) {
    const std::string& region = call.Argument("region");
    // Letters alone keep dots out of the region, so the id splits again as it was built. The
    // parameter is unsigned because isalpha is undefined for negative values other than EOF.
    if (!std::ranges::all_of(region, [](unsigned char letter) { return std::isalpha(letter); }))
        throw Refusal(422, "There is no such region");
    const Board board = ThisWeeksBoard(call, region);
    const auto own = OwnEntry(call, Ranks(call, board));
    Array links{Link("leaderboard", board.Url())};
    // The answer has either the link to register or, further down, the player's rank, never both.
    if (!own) links.push_back(Link("register", board.Url() + "/players"));
    Value answer = Object{
        {"leaderboard-flush-time", board.end.ToText()}, {"score_type", board.scoreType}, {"ordering", Array{"desc"}}, {"links", links}};
    if (own) {
        answer.Set("player-rank", Object{{"current_player", true},
                                         {"player", own->player},
                                         {"player-profile", own->profile},
                                         {"public_scores", PublicScores(board, *own)},
                                         {"rank", own->rank},
                                         {"rank_delta", 0},
                                         {"ranked_score", own->score},
                                         {"new_entry", false}});
    }
    return call.Reply(MediaType("player-scores.flushing.leaderboard-rank.v1"), answer);
}

Answer GetLeague(Call& call) {
    PlayerOf(call);
    const Board board = BoardOf(call);
    // The player need not have joined to see the league, unlike in GetMyTeam, which refuses those
    // who haven't.
    const std::string self = hosts::k_api + ("/teams/leagues/" + board.id);
    return call.Reply(MediaType("teams.league.v2"), Object{{"startAt", board.start.ToText()},
                                                           {"endAt", board.end.ToText()},
                                                           {"links", Array{Link("self", self), Link("my-team", self + "/my-team")}}});
}

Answer GetMyTeam(Call& call) {
    const Board board = BoardOf(call);
    const std::vector<Entry> entries = Ranks(call, board);
    const auto own = OwnEntry(call, entries);
    if (!own) throw Refusal(422, "The player isn't in this league");
    // The number of participants counts rivals as well as real players.
    return call.Reply(MediaType("teams.team.v2"), Object{{"playerRank", own->rank},
                                                         {"participantsAtStartNumber", entries.size()},
                                                         {"links", Array{Link("team-leaderboard", board.Url())}}});
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS scores (
            player TEXT REFERENCES players ON DELETE CASCADE, type TEXT, value INTEGER NOT NULL, PRIMARY KEY (player, type));
        CREATE TABLE IF NOT EXISTS score_clans (player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, clan TEXT);
        CREATE TABLE IF NOT EXISTS board_entries (
            board TEXT, player TEXT REFERENCES players ON DELETE CASCADE, type TEXT NOT NULL, joined INTEGER NOT NULL,
            ends INTEGER NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (board, player)))");
    routes.Get("/player-scores/{player}", GetScores);
    routes.Put("/player-scores/{player}", PutScores);
    routes.Get("/player-scores/leaderboards", ListBoards);
    routes.Get("/player-scores/leaderboards/flushing/{region}", GetFlushingBoard);
    routes.Get("/player-scores/leaderboards/{board}", GetBoard);
    routes.Post("/player-scores/leaderboards/{board}/players", Register);
    routes.Get("/player-scores/leaderboards/{board}/ranks", GetRanks);
    routes.Get("/player-scores/leaderboards/{board}/ranks_around_me", GetRanksAroundMe);
    routes.Get("/teams/leagues/{board}", GetLeague);
    routes.Put("/teams/leagues/{board}/registration", Register);
    routes.Get("/teams/leagues/{board}/my-team", GetMyTeam);
});

}  // namespace

}  // namespace stand_ins::leaderboard_routes
