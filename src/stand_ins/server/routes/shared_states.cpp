#include <charconv>

#include "stand_ins/server/routes.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

// Records that players leave in channels. Everybody reads them; only the players that a record links may change it.
namespace stand_ins::shared_state_routes {
namespace {

constexpr int k_largestPage = 100;

std::string StateType() { return MediaType("player-shared-states.state.v1"); }

Value StateOf(const Row& state) {
    const Value players = state.Json("players");
    Array links;
    for (const Value& player : players.AsArray()) {
        const Object meta{
            {"playerId", player}, {"playerExternalID", nullptr}, {"createdAt", state["created"]}, {"updatedAt", state["created"]}};
        links.push_back(
            Object{{"data", Object{{"type", "player-link"}, {"id", state.Text("id") + "-" + player.AsText()}, {"meta", meta}}}});
    }
    return Object{{"id", state["id"]},
                  {"attributes", Object{{"externalId", nullptr}, {"sharedStateData", state.Json("record")}}},
                  {"meta", Object{{"createdAt", state["created"]}, {"updatedAt", state["updated"]}}},
                  {"relationships", Object{{"playerLinks", links}}}};
}

Answer ReplyWithState(Call& call, const std::string& id, int status) {
    return call.Reply(StateType(), Object{{"data", StateOf(*call.Db().First("SELECT * FROM shared_states WHERE id = ?", {id}))}}, status);
}

Row LinkedState(Call& call) {
    const Value player = PlayerOf(call);
    const auto state = call.Db().First("SELECT * FROM shared_states WHERE id = ? AND NOT deleted", {call.Argument("state")});
    if (!state) throw Refusal(404, "There is no such state");
    if (std::ranges::count(state->Json("players").AsArray(), player) == 0) throw Refusal(403, "The state doesn't link this player");
    return *state;
}

int PageNumber(const Call& call, const std::string& name) {
    const std::string text = call.Query("page[" + name + "]").value_or("");
    int number = -1;
    std::from_chars(text.data(), text.data() + text.size(), number);
    if (number < 0) throw Refusal(422, "The page's " + name + " is no number");
    return number;
}

Answer CreateState(Call& call) {
    const Value player = PlayerOf(call);
    const Value body = call.Body(StateType());
    const Array& linked = Required(body, "linkedPlayers").AsArray();
    if (std::ranges::count(linked, player) == 0) throw Refusal(403, "A state has to link its writer");
    const std::string id = call.GetServer().NewId(12), now = call.Now().ToText();
    call.Db().Run("INSERT INTO shared_states VALUES (?, ?, ?, ?, ?, ?, 0)",
                  {id, RequiredText(body, "channel"), WriteJson(Required(body, "sharedStateData")), linked, now, now});
    return ReplyWithState(call, id, 201);
}

Answer ListStates(Call& call) {
    PlayerOf(call);
    const auto channel = call.Query("channel");
    if (!channel) throw Refusal(422, "Which channel?");
    const int deleted = call.Filter("status") == "deleted";
    Array states;
    // Deleted states are listed as a history, the latest first.
    for (const Row& state : call.Db().All(
             "SELECT * FROM shared_states WHERE channel = ? AND deleted = ? ORDER BY iif(deleted, -rowid, rowid) LIMIT ? OFFSET ?",
             {*channel, deleted, std::min(PageNumber(call, "limit"), k_largestPage), PageNumber(call, "offset")}))
        states.push_back(StateOf(state));
    const auto total = call.Db().First("SELECT count(*) AS n FROM shared_states WHERE channel = ? AND deleted = ?", {*channel, deleted});
    return call.Reply(MediaType("player-shared-states.state-list.v1"),
                      Object{{"data", states}, {"type", "states"}, {"links", Object{}}, {"meta", Object{{"totalItems", (*total)["n"]}}}});
}

// The game empties a trade's record and never deletes it. What it held goes to the deleted ones here, where the social log looks.
void KeepSettledTrade(Call& call, const Row& state, const Value& newRecord) {
    if (MemberOr(newRecord, "TradeTransactions", nullptr) != Value(Object{})) return;
    call.Db().Run("INSERT INTO shared_states SELECT ?, channel, record, players, updated, ?, 1 FROM shared_states WHERE id = ?",
                  {call.GetServer().NewId(12), call.Now().ToText(), state["id"]});
}

Answer UpdateState(Call& call) {
    const Row state = LinkedState(call);
    const Value record = Required(Required(Required(call.Body(StateType()), "data"), "attributes"), "sharedStateData");
    KeepSettledTrade(call, state, record);
    call.Db().Run("UPDATE shared_states SET record = ?, updated = ? WHERE id = ?", {WriteJson(record), call.Now().ToText(), state["id"]});
    return ReplyWithState(call, state.Text("id"), 200);
}

Answer DeleteState(Call& call) {
    call.Db().Run("UPDATE shared_states SET deleted = 1, updated = ? WHERE id = ?", {call.Now().ToText(), LinkedState(call)["id"]});
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS shared_states (
        id TEXT PRIMARY KEY, channel TEXT NOT NULL, record TEXT NOT NULL, players TEXT NOT NULL,
        created TEXT NOT NULL, updated TEXT NOT NULL, deleted INTEGER NOT NULL))");
    routes.Post("/multiplayer/shared-states/states", CreateState);
    routes.Get("/multiplayer/shared-states/states", ListStates);
    routes.Patch("/multiplayer/shared-states/states/{state}", UpdateState);
    routes.Delete("/multiplayer/shared-states/states/{state}", DeleteState);
});

}  // namespace
}  // namespace stand_ins::shared_state_routes
