/*
 * Registers players for giveaways and keeps a ticket count with each registration. A row is found
 * by the giveaway in the path and the player of the call; it must exist before tickets can be read
 * or set. The codes 2001 to 2003 tell apart three reasons for refusing a registration.
 */
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::giveaway_routes {

namespace {

constexpr const char* k_sentAs = "application/vnd.api+json";

std::optional<Row> RegistrationOf(const Call& call) {
    return call.Db().First("SELECT * FROM giveaway_registrations WHERE giveaway = ? AND player = ?",
                           {call.Argument("giveaway"), PlayerOf(call)});
}

bool IsMailAddress(const std::string& text) {
    const std::size_t at = text.find('@');
    return at != text.npos && at > 0 && text.find('.', at) != text.npos && text.find(' ') == text.npos;
}

Answer Register(Call& call) {
    if (RegistrationOf(call)) throw Refusal(422, "This player is registered already", 2001);
    const Value body = call.Body(k_sentAs);
    if (!IsMailAddress(RequiredText(body, "email"))) throw Refusal(422, "This is no e-mail address", 2002);
    const int added = call.Db().Run("INSERT OR IGNORE INTO giveaway_registrations VALUES (?, ?, ?, ?, ?, 0)",
                                    {call.Argument("giveaway"), PlayerOf(call), RequiredText(body, "name"), RequiredText(body, "email"),
                                     Required(body, "marketingUsageConsent").AsBool() ? 1 : 0});
    if (added == 0) throw Refusal(422, "This e-mail address is registered already", 2003);
    return {.status = 204};
}

Answer GetRegistration(Call& call) {
    const auto registration = RegistrationOf(call);
    if (!registration) throw Refusal(404, "This player is not registered");
    return call.Reply(MediaType("giveaways.registration.v1"), Object{{"tickets", registration->Integer("tickets")}});
}

Answer SetTickets(Call& call) {
    if (!RegistrationOf(call)) throw Refusal(404, "This player is not registered");
    // The count replaces the former one and isn't added to it.
    call.Db().Run("UPDATE giveaway_registrations SET tickets = ? WHERE giveaway = ? AND player = ?",
                  {Required(call.Body(k_sentAs), "tickets").AsInteger(), call.Argument("giveaway"), PlayerOf(call)});
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS giveaway_registrations (
        giveaway TEXT, player TEXT REFERENCES players ON DELETE CASCADE, name TEXT NOT NULL, email TEXT NOT NULL COLLATE NOCASE,
        consent INTEGER NOT NULL, tickets INTEGER NOT NULL, PRIMARY KEY (giveaway, player), UNIQUE (giveaway, email)))");
    routes.Post("/giveaways/{giveaway}/registrations", Register);
    routes.Get("/giveaways/{giveaway}/registrations", GetRegistration);
    routes.Post("/giveaways/{giveaway}/tickets", SetTickets);
});

}  // namespace

}  // namespace stand_ins::giveaway_routes
