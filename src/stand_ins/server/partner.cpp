#include "stand_ins/server/partner.h"

#include "stand_ins/server/calendar.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/signed_tokens.h"

namespace stand_ins::partner {

namespace {

const RouteArea s_partner([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS partner_accounts (account TEXT PRIMARY KEY, email TEXT UNIQUE);
        CREATE TABLE IF NOT EXISTS partner_holdings (
            account TEXT REFERENCES partner_accounts ON DELETE CASCADE, event TEXT, item TEXT, amount INTEGER NOT NULL,
            PRIMARY KEY (account, event, item)))");
    routes.Switch("partner-token-seconds", 3600, "How long the partner's new tokens are good");
    routes.Switch("sweepstakes-times", Object{},
                  "Dates in place of the calendar's: \"startTime\", \"endTime\", \"tokenLiveEndTime\", \"redeemRewardEndTime\"");
});

}  // namespace

Refusal Refused(int status, const char* error) { return Refusal(Answer::Json(Object{{"error", error}}, "application/json", status)); }

Answer Reply(const Call& call, const Value& body) {
    Answer answer = Answer::Json(body);
    answer.headers.emplace_back("x-tnv-request-id", call.GetServer().NewId(12));
    return answer;
}

void RequireBuildHeaders(const Call& call) {
    if (!call.Header("x-app-version") || !call.Header("x-system")) throw Refused(400, "VALIDATION_ERROR");
}

Value ClaimsOf(const Call& call, const char* use) {
    const std::string header = call.Header("Authorization").value_or("");
    const auto claims = header.starts_with("Bearer ") ? ReadSignedToken(call.GetServer(), header.substr(7)) : std::nullopt;
    if (!claims || MemberOr(*claims, "use", "") != Value(use)) throw Refusal(Answer{.status = 401});
    return *claims;
}

Value BearerOf(const Call& call, const char* use) {
    RequireBuildHeaders(call);
    const Value claims = ClaimsOf(call, use);
    call.Db().Run("INSERT OR IGNORE INTO partner_accounts VALUES (?, NULL)", {Required(claims, "sub")});
    return claims;
}

std::string AccountOf(const Call& call) { return RequiredText(BearerOf(call, "access"), "sub"); }

std::string IssueToken(const Call& call, const std::string& account, const char* use, Value claims) {
    claims.Set("sub", account);
    claims.Set("use", use);
    claims.Set("jti", call.GetServer().NewId(8));
    claims.Set("exp", MemberOr(claims, "exp", call.Now().ToUnixSeconds() + call.GetServer().Switch("partner-token-seconds").AsInteger()));
    return SignToken(call.GetServer(), claims);
}

Sweepstakes Sweepstakes::Find(const Call& call, const std::string& id) {
    Server& server = call.GetServer();
    const std::size_t dot = id.rfind('.');
    Sweepstakes event{.id = id, .country = dot == std::string::npos ? "" : id.substr(dot + 1)};
    try {
        const EventRun run = EventRun::Find(server, id.substr(0, dot));
        event.rules = server.Content().ReadJson("events/" + run.name + "/partner.json");
        event.announced = run.start;
    } catch (const Refusal&) {
        throw Refused(410, "PROMOTIONAL_EVENT_DOES_NOT_EXIST");
    }
    const Value setByTester = server.Switch("sweepstakes-times");
    const auto time = [&](const char* name) {
        if (const Value* const date = setByTester.Find(name)) return engine::DateTime::Parse(date->AsText()).value();
        return event.announced + engine::TimeSpan::Days(Required(Required(event.rules, "days"), name).AsNumber());
    };
    event.start = time("startTime");
    event.entriesEnd = time("endTime");
    event.playEnd = time("tokenLiveEndTime");
    event.redeemEnd = time("redeemRewardEndTime");
    return event;
}

bool Sweepstakes::IsOpenWherePlayerIs(const Call& call) const {
    const Value place = call.GetServer().Switch("geo");
    return RequiredText(place, "type") == "allowed" && MemberOr(place, "country", "") == Value(country);
}

void Sweepstakes::RequireOpenUntil(const Call& call, engine::DateTime end) const {
    if (!IsOpenWherePlayerIs(call)) throw Refused(403, "ENTRY_GEO_BLOCKED");
    if (call.Now() < start || call.Now() >= end) throw Refused(409, "PROMOTIONAL_EVENT_NOT_ACTIVE");
}

std::int64_t Holdings::Of(const std::string& item) const {
    const auto row =
        m_database.First("SELECT amount FROM partner_holdings WHERE account = ? AND event = ? AND item = ?", {m_account, m_event, item});
    return row ? row->Integer("amount") : 0;
}

void Holdings::Add(const std::string& item, std::int64_t amount) {
    m_database.Run("REPLACE INTO partner_holdings VALUES (?, ?, ?, ?)", {m_account, m_event, item, Of(item) + amount});
}

}  // namespace stand_ins::partner
