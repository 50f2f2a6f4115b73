/*
 * Answers with a fixed table of five exchange rates based on the US dollar, in which only the
 * timestamp follows the call's clock.
 */
#include "stand_ins/server/routes.h"

namespace stand_ins::exchange_rate_routes {

namespace {

Answer GetLatest(Call& call) {
    const Object rates{{"USD", 1.0}, {"EUR", 0.92}, {"GBP", 0.8}, {"JPY", 150.0}, {"SAR", 3.75}};
    return call.Reply("application/json", Object{{"base", "USD"}, {"rates", rates}, {"timestamp", call.Now().ToUnixSeconds()}});
}

const RouteArea s_area([](Routes& routes) { routes.Get("/latest.json", GetLatest); });

}  // namespace

}  // namespace stand_ins::exchange_rate_routes
