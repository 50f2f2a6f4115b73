#include "stand_ins/server/routes.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::profile_routes {

namespace {

// A profile is what other players see, so every player may read it.
Answer GetProfile(Call& call) {
    PlayerOf(call);
    const auto profile = call.Db().First("SELECT * FROM profiles WHERE player = ?", {call.Argument("player")});
    if (!profile) throw Refusal(404, "This player has no profile");
    Value answer = Object{{"data", profile->Json("data")}, {"updated_at", profile->Integer("updated")}, {"flagged", false}};
    if (const Value ban = call.GetServer().Switch("report-ban"); ban.IsObject()) answer.Set("report-ban", ban);
    return call.Reply(MediaType("player-profiles.profile.v3"), answer);
}

Answer PutProfile(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string type = MediaType("player-profiles.profile.v1");
    const std::int64_t now = call.Now().ToUnixSeconds();
    call.Db().Run("REPLACE INTO profiles VALUES (?, ?, ?)", {player, WriteJson(Required(call.Body(type), "data")), now});
    return call.Reply(type, Object{{"updated-at", now}});
}

Answer DeleteProfile(Call& call) {
    call.Db().Run("DELETE FROM profiles WHERE player = ?", {OwnerOf(call)});
    return Answer::Json(Object{});
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS profiles (
        player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, data TEXT NOT NULL, updated INTEGER NOT NULL))");
    routes.Switch("report-ban", false, R"(Nobody may report others: {"expire-at": "SECONDS SINCE 1970"}, or {} for good)");
    routes.Get("/player-profiles/profiles/{player}", GetProfile);
    routes.Put("/player-profiles/profiles/{player}", PutProfile);
    routes.Delete("/player-profiles/profiles/{player}", DeleteProfile);
});

}  // namespace

}  // namespace stand_ins::profile_routes
