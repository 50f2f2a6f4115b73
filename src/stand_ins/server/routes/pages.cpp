#include "stand_ins/server/server.h"

// Pages of the studio's to which the game's settings and its notices link.
namespace stand_ins::page_routes {

namespace {

Answer GetPage(Call&) {
    return Answer::Page("<!doctype html><title>A test page</title><p>This is a test page. It takes the place of one of the studio's.</p>");
}

const RouteArea s_area([](Routes& routes) {
    routes.Get("/news/", GetPage);
    routes.Get("/shards", GetPage);
});

}  // namespace

}  // namespace stand_ins::page_routes
