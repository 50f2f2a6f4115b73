/*
 * Answers a status request with the "geo" switch as it stands, or with a 403 error while its type
 * is "blocked". The switch is read for each request, so no state is kept here.
 */
#include "stand_ins/server/server.h"

namespace stand_ins::geo_block_routes {

namespace {

Answer GetStatus(Call& call) {
    const Value status = call.GetServer().Switch("geo");
    if (RequiredText(status, "type") == "blocked") return Answer::Json(Object{{"error", "Not available here"}}, "application/json", 403);
    return Answer::Json(status);
}

const RouteArea s_area([](Routes& routes) {
    routes.Switch("geo", Object{{"type", "allowed"}, {"country", "GB"}, {"region", ""}},
                  "Where the partner finds the player; the type \"blocked\" is answered with 403");
    routes.Get("/geoblock/v2/status", GetStatus);
});

}  // namespace

}  // namespace stand_ins::geo_block_routes
