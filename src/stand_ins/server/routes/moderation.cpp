/*
 * Hands out the lists of banned words from a switch and takes reports about players, clans and
 * messages. A report is stored whole, with its reporter and resource beside it, so that the table
 * can refuse a second report by the same player about the same resource.
 */
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::moderation_routes {

namespace {

Answer BannedWords(Call& call) {
    PlayerOf(call);
    return call.Reply(MediaType("moderation.profanity-filter-settings.v1"),
                      Object{{"data", call.GetServer().Switch("banned-words")}, {"links", Array{}}});
}

Answer Report(Call& call) {
    const std::string reporter = PlayerOf(call), id = call.GetServer().NewId();
    const Value report = call.Body("application/vnd.api+json");
    const std::string &resource = RequiredText(report, "resource_id"), &type = RequiredText(report, "resource_type");
    if (type != "player" && type != "clan" && type != "message") throw Refusal(422, "That can't be reported");
    // These two are checked for presence alone; they are stored as part of the whole report.
    Required(report, "resource_data");
    Required(report, "resource_data_filtered");
    // No row is added if the pair of reporter and resource is there already, whatever type was
    // reported.
    if (!call.Db().Run("INSERT OR IGNORE INTO reports VALUES (?, ?, ?, ?)", {id, reporter, resource, report})) {
        throw Refusal(409, "The player has reported that already");
    }
    const Object data{{"id", id}, {"type", "report"}, {"attributes", Object{{"resource-id", resource}}}, {"links", Array{}}};
    return call.Reply(MediaType("moderation.report.v1"), Object{{"data", data}}, 201);
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(CREATE TABLE IF NOT EXISTS reports (
        id TEXT PRIMARY KEY, reporter TEXT NOT NULL REFERENCES players ON DELETE CASCADE, resource TEXT NOT NULL, report TEXT NOT NULL,
        UNIQUE (reporter, resource)))");
    routes.Switch("banned-words", Object{{"en", Array{"swindler", "slumlord"}}}, "The lists of the profanity filter, by language");
    routes.Get("/moderation/banned-words", BannedWords);
    routes.Post("/moderation/reports", Report);
});

}  // namespace

}  // namespace stand_ins::moderation_routes
