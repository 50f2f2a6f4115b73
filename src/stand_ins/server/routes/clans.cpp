#include "engine/base/text.h"
#include "stand_ins/server/clan_members.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::clan_routes {

namespace {

constexpr int k_maxMembers = 50;
constexpr const char* k_requestType = "application/vnd.api+json";
const Answer k_done{.status = 204};

Row Existing(std::optional<Row> row, const std::string& what) {
    if (!row) throw Refusal(404, "There is no such " + what);
    return *row;
}

Row ClanRow(const Call& call, const std::string& id) {
    return Existing(call.Db().First("SELECT * FROM clans_now WHERE id = ?", {id}), "clan");
}

Row Me(const Call& call) { return MemberOf(call, call.Argument("clan"), PlayerOf(call)); }

void RequireOwner(const Call& call) {
    if (!Me(call).Integer("is_owner")) throw Refusal(403, "Only the owner may do that");
}

bool IsBanned(const Call& call, const Value& clan, const std::string& player) {
    return call.Db().First("SELECT 1 FROM clan_bans WHERE clan = ? AND player = ?", {clan, player}).has_value();
}

Value Profile(const Call& call, const Value& player) {
    const auto profile = call.Db().First("SELECT data FROM profiles WHERE player = ?", {player});
    return Object{{"data", profile ? profile->Json("data") : Value()}, {"flagged", false}};
}

Value Wrapped(Value data) { return Object{{"data", std::move(data)}}; }

Value Clan(const Call& call, const Row& row) {
    const std::string player = PlayerOf(call);
    Value clan = row.Json("settings");
    clan.Set("id", row["id"]);
    clan.Set("type", "clan");
    clan.Set("game-code", k_gameCode);
    clan.Set("owner", row["owner"]);
    clan.Set("num-members", row["members"]);
    clan.Set("max-members", k_maxMembers);
    clan.Set("score", row["helps"]);
    clan.Set("weekly-helps", row["helps"]);
    clan.Set("my-clan", call.Db().First("SELECT 1 FROM clan_members WHERE clan = ? AND player = ?", {row["id"], player}).has_value());
    clan.Set("player-banned", IsBanned(call, row["id"], player));
    return Wrapped(clan);
}

Value Assignment(const Call& call, const Row& row) {
    return Object{{"id", row["id"]},
                  {"clan", row["clan"]},
                  {"player", row["player"]},
                  {"is-owner", row.Integer("is_owner") != 0},
                  {"joined-at", row["joined"]},
                  {"player-profile", Profile(call, row["player"])},
                  {"type", "clan-assignment"},
                  {"weekly-helps", row["helps"]}};
}

Value JoinRequest(const Call& call, const Row& row) {
    return Object{{"id", row["id"]},
                  {"clan", row["clan"]},
                  {"requester", row["player"]},
                  {"requester-profile", Profile(call, row["player"])},
                  {"type", "clan-request"}};
}

Value GiftRequest(const Call& call, const Row& row) {
    Array contributors;
    for (const Row& helper : call.Db().All("SELECT player FROM clan_helps WHERE request = ?", {row["id"]}))
        contributors.push_back(helper["player"]);
    const Object attributes{{"clan-id", row["clan"]},        {"contributor-count", contributors.size()},
                            {"contributors", contributors},  {"created-at", row["created"]},
                            {"gift-data", row.Json("gift")}, {"player-id", row["player"]}};
    return Object{{"attributes", attributes}, {"id", row["id"]}, {"type", "gift-request"}, {"links", Array{}}};
}

Answer ReplyList(const Call& call, const char* type, const std::vector<Row>& rows, Value (*write)(const Call&, const Row&)) {
    Array list;
    for (const Row& row : rows) list.push_back(write(call, row));
    return call.Reply(MediaType(type), Wrapped(list));
}

Answer ReplyClan(const Call& call, const std::string& id, int status = 200) {
    return call.Reply(MediaType("clans.clan.v1"), Clan(call, ClanRow(call, id)), status);
}

Answer ReplyAssignment(const Call& call, const Row& row) {
    return call.Reply(MediaType("clans.clan-assignment.v1"), Wrapped(Assignment(call, row)));
}

Value Settings(const Call& call) {
    Value settings = call.Body(k_requestType);
    RequiredText(settings, "name");
    settings.Set("require-approval", MemberOr(settings, "require-approval", false) == Value(true));
    return settings;
}

Row Admit(const Call& call, const std::string& clan, const std::string& player) {
    const std::int64_t members = ClanRow(call, clan).Integer("members");
    if (IsBanned(call, clan, player)) throw Refusal(403, "The player is banned from this clan");
    if (members >= k_maxMembers) throw Refusal(409, "The clan is full");
    if (!call.Db().Run("INSERT OR IGNORE INTO clan_members VALUES (?, ?, ?, ?, ?, 0)",
                       {call.GetServer().NewId(), clan, player, int(members == 0), call.Now().ToUnixSeconds()})) {
        throw Refusal(409, "The player is in a clan already");
    }
    call.Db().Run("DELETE FROM clan_requests WHERE player = ?", {player});
    return MemberOf(call, clan, player);
}

Answer Create(Call& call) {
    const std::string id = call.GetServer().NewId();
    call.Db().Run("INSERT INTO clans VALUES (?, ?)", {id, Settings(call)});
    Admit(call, id, PlayerOf(call));
    return ReplyClan(call, id, 201);
}

Answer Update(Call& call) {
    RequireOwner(call);
    call.Db().Run("UPDATE clans SET settings = ? WHERE id = ?", {Settings(call), call.Argument("clan")});
    return ReplyClan(call, call.Argument("clan"));
}

// Finds clans; without filters, these are the recommended ones. Of the filters, only name, language, level and size are known.
Answer Search(Call& call) {
    const auto number = [&](const char* key, int otherwise) { return engine::ParseInt(call.Query(key).value_or("")).value_or(otherwise); };
    const auto clans = call.Db().All(
        "SELECT * FROM clans_now WHERE instr(lower(settings ->> 'name'), lower(?)) AND ? IN ('', settings ->> 'language') "
        "AND coalesce(settings ->> 'minimum-level', 0) <= ? ORDER BY members DESC, id LIMIT ?",
        {call.Query("name").value_or(""), call.Query("language").value_or(""), number("player_level", 1'000'000), number("size", 25)});
    PlayerOf(call);
    return ReplyList(call, "clans.clan-list.v1", clans, Clan);
}

Row NamedAssignment(const Call& call) {
    PlayerOf(call);
    const auto row = call.Db().First("SELECT * FROM clan_members WHERE clan = ? AND id = ?", {call.Argument("clan"), call.Argument("id")});
    return Existing(row, "assignment");
}

Answer AssignmentOfPlayer(Call& call) {
    PlayerOf(call);
    return ReplyAssignment(call,
                           Existing(call.Db().First("SELECT * FROM clan_members WHERE player = ?", {call.Argument("player")}), "member"));
}

Answer Members(Call& call) {
    PlayerOf(call);
    const auto members =
        call.Db().All("SELECT * FROM clan_members WHERE clan = ? ORDER BY rowid", {ClanRow(call, call.Argument("clan"))["id"]});
    return ReplyList(call, "clans.clan-assignment-list.v2", members, Assignment);
}

Answer Join(Call& call) {
    const std::string player = PlayerOf(call), clan = call.Argument("clan");
    if (Required(ClanRow(call, clan).Json("settings"), "require-approval").AsBool()) throw Refusal(403, "The owner has to approve");
    return ReplyAssignment(call, Admit(call, clan, player));
}

Answer Promote(Call& call) {
    RequireOwner(call);
    call.Db().Run("UPDATE clan_members SET is_owner = (id = ?) WHERE clan = ?", {NamedAssignment(call)["id"], call.Argument("clan")});
    return k_done;
}

Answer Kick(Call& call) {
    RequireOwner(call);
    const Row member = NamedAssignment(call);
    if (member.Integer("is_owner")) throw Refusal(409, "The owner can only leave");
    call.Db().Run("DELETE FROM clan_members WHERE id = ?", {member["id"]});
    if (call.Query("permanent") == "true") call.Db().Run("INSERT INTO clan_bans VALUES (?, ?)", {member["clan"], member["player"]});
    return k_done;
}

Answer Leave(Call& call) {
    call.Db().Run("DELETE FROM clan_members WHERE id = ?", {Me(call)["id"]});
    return k_done;
}

Answer AskToJoin(Call& call) {
    const std::string player = PlayerOf(call), id = call.GetServer().NewId();
    const Value clan = ClanRow(call, call.Argument("clan"))["id"];
    if (!call.Db().Run("INSERT OR IGNORE INTO clan_requests VALUES (?, ?, ?)", {id, clan, player})) throw Refusal(409, "Asked already");
    const Row request = *call.Db().First("SELECT * FROM clan_requests WHERE id = ?", {id});
    return call.Reply(MediaType("clans.clan-request.v1"), Wrapped(JoinRequest(call, request)), 201);
}

// The request that the path names. It must be the caller's own, or one to a clan that he owns.
Row NamedRequest(const Call& call) {
    const auto row = call.Db().First("SELECT * FROM clan_requests WHERE clan = ? AND id = ?", {call.Argument("clan"), call.Argument("id")});
    if (!row || row->Text("player") != PlayerOf(call)) RequireOwner(call);
    return Existing(row, "request");
}

Answer GetRequest(Call& call) { return call.Reply(MediaType("clans.clan-request.v1"), Wrapped(JoinRequest(call, NamedRequest(call)))); }

Answer RequestsOfPlayer(Call& call) {
    const auto requests = call.Db().All("SELECT * FROM clan_requests WHERE player = ?", {OwnerOf(call)});
    return ReplyList(call, "clans.player-request-list.v1", requests, JoinRequest);
}

Answer RequestsToClan(Call& call) {
    RequireOwner(call);
    const auto requests = call.Db().All("SELECT * FROM clan_requests WHERE clan = ? ORDER BY rowid", {call.Argument("clan")});
    return ReplyList(call, "clans.clan-request-list.v1", requests, JoinRequest);
}

Answer Accept(Call& call) {
    RequireOwner(call);
    return ReplyAssignment(call, Admit(call, call.Argument("clan"), NamedRequest(call).Text("player")));
}

Answer Decline(Call& call) {
    call.Db().Run("DELETE FROM clan_requests WHERE id = ?", {NamedRequest(call)["id"]});
    return k_done;
}

Answer AskForGift(Call& call) {
    const Row me = Me(call);
    const std::string type = MediaType("clans.clan-gift-request.v2"), id = call.GetServer().NewId();
    const Value asked = Required(Required(call.Body(type), "data"), "attributes");
    call.Db().Run("INSERT INTO clan_gifts VALUES (?, ?, ?, ?, ?, ?)",
                  {id, me["clan"], me["player"], WriteJson(Required(asked, "gift_data")), Required(asked, "max_contributors").AsInteger(),
                   call.Now().ToUnixSeconds()});
    return call.Reply(type, Wrapped(GiftRequest(call, *call.Db().First("SELECT * FROM clan_gifts WHERE id = ?", {id}))), 201);
}

Answer GiftRequests(Call& call) {
    const auto gifts = call.Db().All("SELECT * FROM clan_gifts WHERE clan = ? ORDER BY rowid", {Me(call)["clan"]});
    return ReplyList(call, "clans.clan-gift-request-list.v2", gifts, GiftRequest);
}

Answer Contribute(Call& call) {
    const Row me = Me(call);
    const Row gift =
        Existing(call.Db().First("SELECT * FROM clan_gifts WHERE clan = ? AND id = ?", {me["clan"], call.Argument("id")}), "request");
    const bool isMet = std::ssize(call.Db().All("SELECT 1 FROM clan_helps WHERE request = ?", {gift["id"]})) >= gift.Integer("most");
    if (isMet || gift["player"] == me["player"] ||
        !call.Db().Run("INSERT OR IGNORE INTO clan_helps VALUES (?, ?)", {gift["id"], me["player"]})) {
        throw Refusal(409, "This player can't help here");
    }
    call.Db().Run("UPDATE clan_members SET helps = helps + 1 WHERE id = ?", {me["id"]});
    return k_done;
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS clans (id TEXT PRIMARY KEY, settings TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS clan_members (
            id TEXT PRIMARY KEY, clan TEXT NOT NULL REFERENCES clans ON DELETE CASCADE,
            player TEXT NOT NULL UNIQUE REFERENCES players ON DELETE CASCADE,
            is_owner INTEGER NOT NULL, joined INTEGER NOT NULL, helps INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS clan_bans (clan TEXT REFERENCES clans ON DELETE CASCADE, player TEXT REFERENCES players ON DELETE CASCADE);
        CREATE TABLE IF NOT EXISTS clan_requests (
            id TEXT PRIMARY KEY, clan TEXT REFERENCES clans ON DELETE CASCADE, player TEXT REFERENCES players ON DELETE CASCADE,
            UNIQUE (clan, player));
        CREATE TABLE IF NOT EXISTS clan_gifts (
            id TEXT PRIMARY KEY, clan TEXT REFERENCES clans ON DELETE CASCADE, player TEXT REFERENCES players ON DELETE CASCADE,
            gift TEXT NOT NULL, most INTEGER NOT NULL, created INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS clan_helps (
            request TEXT REFERENCES clan_gifts ON DELETE CASCADE, player TEXT REFERENCES players ON DELETE CASCADE, UNIQUE (request, player));
        CREATE VIEW IF NOT EXISTS clans_now AS
            SELECT clans.*, count(player) AS members, coalesce(sum(helps), 0) AS helps, max(iif(is_owner, player, NULL)) AS owner
            FROM clans LEFT JOIN clan_members ON clan = clans.id GROUP BY clans.id;
        -- The longest member follows an owner who goes, and a clan ends with its last member.
        CREATE TRIGGER IF NOT EXISTS clan_member_gone AFTER DELETE ON clan_members BEGIN
            UPDATE clan_members SET is_owner = 1 WHERE old.is_owner AND rowid = (SELECT min(rowid) FROM clan_members WHERE clan = old.clan);
            DELETE FROM clans WHERE id = old.clan AND NOT EXISTS (SELECT 1 FROM clan_members WHERE clan = old.clan);
        END)");
    routes.Get("/clans", Search);
    routes.Get("/clans/recommend", Search);
    routes.Post("/clans", Create);
    routes.Get("/clans/{clan}", [](Call& call) { return ReplyClan(call, call.Argument("clan")); });
    routes.Patch("/clans/{clan}", Update);
    routes.Get("/clans/assignments/{player}", AssignmentOfPlayer);
    routes.Get("/clans/{clan}/assignments", Members);
    routes.Get("/clans/{clan}/assignments/{id}", [](Call& call) { return ReplyAssignment(call, NamedAssignment(call)); });
    routes.Patch("/clans/{clan}/assignments/{id}/promote", Promote);
    routes.Delete("/clans/{clan}/assignments/{id}/kick", Kick);
    routes.Post("/clans/{clan}/join", Join);
    routes.Delete("/clans/{clan}/leave", Leave);
    routes.Post("/clans/{clan}/request-to-join", AskToJoin);
    routes.Get("/clans/requests/{player}", RequestsOfPlayer);
    routes.Get("/clans/{clan}/requests", RequestsToClan);
    routes.Get("/clans/{clan}/requests/{id}", GetRequest);
    routes.Post("/clans/{clan}/requests/{id}/accept", Accept);
    routes.Post("/clans/{clan}/requests/{id}/decline", Decline);
    routes.Post("/clans/{clan}/gift-requests", AskForGift);
    routes.Get("/clans/{clan}/gift-requests", GiftRequests);
    routes.Put("/clans/{clan}/gift-requests/{id}/contributors", Contribute);
});

}  // namespace

}  // namespace stand_ins::clan_routes
