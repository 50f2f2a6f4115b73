#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::player_state_routes {

namespace {

const std::string k_type = MediaType("player-state.state.v1");

std::optional<Row> StateOf(const Call& call, const std::string& player) {
    return call.Db().First("SELECT * FROM player_states WHERE player = ?", {player});
}

std::string Quoted(const std::string& tag) { return '"' + tag + '"'; }

Answer GetState(Call& call) {
    const auto state = StateOf(call, OwnerOf(call));
    if (!state) throw Refusal(404, "This player has saved nothing yet");
    Answer answer = call.Reply(k_type, Object{{"data", state->Json("data")}, {"last_modified", state->Text("modified")}});
    answer.headers.emplace_back("ETag", Quoted(state->Text("tag")));
    return answer;
}

Answer PutState(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string data = WriteJson(Required(call.Body(k_type), "data"));
    const auto state = StateOf(call, player);
    const auto seen = call.Header("If-Match");
    if (seen && (!state || Quoted(state->Text("tag")) != *seen)) throw Refusal(412, "The state has changed since");
    if (state && call.Header("If-None-Match") == "*") throw Refusal(412, "There is a state already");
    const std::string tag = call.GetServer().NewId(16);
    const std::string modified = engine::DateTime::FromUnixSeconds(call.Now().ToUnixSeconds()).ToText();
    call.Db().Run("REPLACE INTO player_states VALUES (?, ?, ?, ?)", {player, data, tag, modified});
    return {.headers = {{"ETag", Quoted(tag)}, {"LastModified", modified}}};
}

const RouteArea s_area([](Routes& routes) {
    // Former versions stored the tags with the quotes that they have in a header.
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS player_states (
            player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, data TEXT NOT NULL, tag TEXT NOT NULL, modified TEXT NOT NULL);
        UPDATE player_states SET tag = trim(tag, '"') WHERE tag LIKE '"%')");
    routes.Get("/player-state/{player}", GetState);
    routes.Put("/player-state/{player}", PutState);
});

}  // namespace

}  // namespace stand_ins::player_state_routes
