/*
 * Grants a token for client credentials, then lets its holder create, list and delete event
 * configurations. GrantToken issues a token for the use "configure", which the other three
 * handlers ask for before they touch the database. An event is kept as the JSON that was sent,
 * under an id made from its eventId.
 */
#include "kit/foundation/codecs/url.h"
#include "stand_ins/server/partner.h"
#include "stand_ins/server/server.h"

// Where testers of the game make the partner's events. What is made here is listed, but doesn't run.
namespace stand_ins::partner_configurator_routes {

namespace {

constexpr const char* k_json = "application/json";
// The path of the delete route below spells this out too, so change both together.
constexpr const char* k_brand = "QX7";

Answer GrantToken(Call& call) {
    if (call.Header("Content-Type") != "application/x-www-form-urlencoded") throw partner::Refused(415, "A form is expected");
    foundation::Query form = foundation::ParseQuery(call.RawBody());
    if (form["grant_type"] != "client_credentials") throw partner::Refused(400, "unsupported_grant_type");
    const Value client = Required(call.GetServer().Content().ReadJson("partner/client.json"), "configurator");
    // A mismatch gives the same answer whichever of the three it is in.
    for (const char* member : {"client_id", "client_secret", "audience"}) {
        if (form[member] != RequiredText(client, member)) throw partner::Refused(401, "access_denied");
    }
    return Answer::Json(Object{{"access_token", partner::IssueToken(call, form["client_id"], "configure")},
                               {"token_type", "Bearer"},
                               {"expires_in", call.GetServer().Switch("partner-token-seconds")}});
}

// Accepts amounts from 1 up, in entries alone. An empty list passes.
void RequireTokens(const Value& grants) {
    for (const Value& grant : grants.AsArray()) {
        if (Required(grant, "amount").AsInteger() < 1 || RequiredText(grant, "tokenType") != partner::Holdings::k_entries)
            throw partner::Refused(422, "VALIDATION_ERROR");
    }
}

void Validate(const Value& event) {
    for (const char* time : {"eventStartsAt", "eventEndsAt"}) {
        if (!engine::DateTime::Parse(RequiredText(event, time))) throw partner::Refused(422, "VALIDATION_ERROR");
    }
    // Looks at the prefix alone: "PT24H" passes, "P1D" is refused.
    for (const char* duration :
         {"tumblingWindowDuration", "tokenUseGracePeriod", "redeemPrizeGracePeriod", "removeDataGracePeriod", "preEventDuration"}) {
        if (!RequiredText(event, duration).starts_with("PT")) throw partner::Refused(422, "VALIDATION_ERROR");
    }
    for (const char* grants : {"miniGameCost", "tumblingWindowGrantsLimit", "grantsOnEventEntry", "amoeGrantsPerEntry"}) {
        RequireTokens(Required(event, grants));
    }
    for (const Value& bundle : Required(event, "promotionalBundles").AsArray()) RequireTokens(Required(bundle, "grants"));
    if (RequiredText(event, "eventId").empty() || RequiredText(event, "brandId") != k_brand)
        throw partner::Refused(422, "VALIDATION_ERROR");
}

Answer CreateConfiguration(Call& call) {
    partner::ClaimsOf(call, "configure");
    const Value event = call.Body(k_json);
    Validate(event);
    // An eventId "summer" is stored as "quorvel-summer". The answer repeats the event as it was
    // sent, without this id, but DeleteConfiguration expects the id with its prefix.
    const std::string id = "quorvel-" + RequiredText(event, "eventId");
    // IGNORE turns a taken id into 0 added rows, so the event that was stored first stays and the
    // second is refused.
    const int added = call.Db().Run("INSERT OR IGNORE INTO partner_configurations VALUES (?, ?)", {id, event});
    if (added == 0) throw partner::Refused(409, "EVENT_ALREADY_EXISTS");
    return Answer::Json(event, k_json, 201);
}

Answer ListConfigurations(Call& call) {
    partner::ClaimsOf(call, "configure");
    Array events;
    // The row ids grow as rows are added, so the events come in the order in which they were made.
    for (const Row& row : call.Db().All("SELECT event FROM partner_configurations ORDER BY rowid")) events.push_back(row.Json("event"));
    return Answer::Json(events);
}

Answer DeleteConfiguration(Call& call) {
    partner::ClaimsOf(call, "configure");
    const std::string& id = call.Argument("id");
    if (call.Db().Run("DELETE FROM partner_configurations WHERE id = ?", {id}) == 0) throw partner::Refused(404, "EVENT_NOT_FOUND");
    return Answer::Json(Object{{"deleted", id}});
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables("CREATE TABLE IF NOT EXISTS partner_configurations (id TEXT PRIMARY KEY, event TEXT)");
    routes.Post("/oauth/token", GrantToken);
    routes.Post("/configurator/v1/configurations", CreateConfiguration);
    routes.Get("/configurator/v1/configurations", ListConfigurations);
    routes.Delete("/configurator/v1/configurations/QX7/{id}", DeleteConfiguration);
});

}  // namespace

}  // namespace stand_ins::partner_configurator_routes
