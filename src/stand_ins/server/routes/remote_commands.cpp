#include "stand_ins/server/routes.h"
#include "stand_ins/server/sessions.h"

namespace stand_ins::remote_command_routes {

namespace {

// The game only listens here; a tester speaks to the channel "rct".
std::string Admit(Call& call) {
    PlayerOfToken(call, call.Query("token").value_or(""));
    if (call.Query("game_code") != k_gameCode) throw Refusal(400, "There is no such game");
    return "rct";
}

const RouteArea s_area([](Routes& routes) { routes.Socket("/rct", Admit); });

}  // namespace

}  // namespace stand_ins::remote_command_routes
