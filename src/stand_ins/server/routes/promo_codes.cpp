#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::promo_code_routes {

namespace {

Value NamedCode(const Call& call) {
    const Value codes = call.GetServer().Content().ReadJson("inventory/promo_codes.json");
    const Value* code = codes.Find(call.Argument("code"));
    if (!code) throw Refusal(404, "There is no such code");
    return *code;
}

engine::DateTime DateIn(const Value& text) { return engine::DateTime::Parse(text.AsText()).value(); }

// The client error code, or 0 when the player may claim it.
int Obstacle(const Call& call, const std::string& player, const Value& code) {
    const std::string& name = call.Argument("code");
    if (call.Db().First("SELECT code FROM promo_claims WHERE code = ? AND player = ?", {name, player})) return 1001;
    if (call.Now() < DateIn(Required(code, "start"))) return 1004;
    if (const Value* end = code.Find("end"); end && call.Now() > DateIn(*end)) return 1005;
    const std::int64_t used = call.Db().First("SELECT count(*) AS used FROM promo_claims WHERE code = ?", {name})->Integer("used");
    return used >= MemberOr(code, "uses", used + 1).AsInteger() ? 1003 : 0;
}

Answer GetDetails(Call& call) {
    const std::string player = PlayerOf(call);
    const Value code = NamedCode(call);
    const Object details{
        {"payload", Required(code, "payload")}, {"startTime", Required(code, "start")}, {"endTime", MemberOr(code, "end", nullptr)}};
    return call.Reply(MediaType("promo-codes.promo-code.v1"),
                      Object{{"claimable", Object{{"claimableStatus", Obstacle(call, player, code)}}}, {"promoCode", details}});
}

Answer Claim(Call& call) {
    const std::string player = PlayerOf(call);
    if (const int obstacle = Obstacle(call, player, NamedCode(call))) throw Refusal(422, "The code can't be claimed", obstacle);
    call.Db().Run("INSERT INTO promo_claims VALUES (?, ?)", {call.Argument("code"), player});
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS promo_claims (
        code TEXT, player TEXT REFERENCES players ON DELETE CASCADE, PRIMARY KEY (code, player)))");
    routes.Get("/promo-codes/code-id/{code}", GetDetails);
    routes.Put("/promo-codes/code-id/{code}/claim", Claim);
});

}  // namespace

}  // namespace stand_ins::promo_code_routes
