#include "stand_ins/server/routes.h"

namespace stand_ins::time_routes {

namespace {

Answer GetTime(Call& call) { return call.Reply(MediaType("time.now-utc.v1"), Object{{"data", Object{{"time", call.Now().ToText()}}}}); }

const RouteArea s_area([](Routes& routes) { routes.Get("/time/now/utc", GetTime); });

}  // namespace

}  // namespace stand_ins::time_routes
