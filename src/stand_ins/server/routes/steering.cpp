#include "engine/base/enum_names.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/signed_tokens.h"

namespace stand_ins::steering_routes {

namespace {

Server& Steered(const Call& call) {
    call.RefuseWebPages();
    return call.GetServer();
}

Answer MoveClock(Call& call) {
    Steered(call).MoveClock(engine::TimeSpan::Seconds(Required(call.Body(), "seconds").AsNumber()));
    return Answer::Json(Object{{"now", call.Now().ToText()}});
}

Answer AddFault(Call& call) {
    const Value body = call.Body();
    const auto trouble = engine::ParseEnum<Trouble>(MemberOr(body, "trouble", "None").AsText(), true);
    if (!trouble) throw Refusal(422, "The troubles are Silence, Stall and BreakOff");
    Steered(call).AddFault({.path = RequiredText(body, "path"),
                            .method = MemberOr(body, "method", "").AsText(),
                            .times = static_cast<int>(MemberOr(body, "times", 1).AsInteger()),
                            .status = static_cast<int>(MemberOr(body, "status", 0).AsInteger()),
                            .body = body.Find("body") ? WriteJson(*body.Find("body")) : "",
                            .delivery = {.delaySeconds = MemberOr(body, "delay-seconds", 0).AsNumber(),
                                         .bytesPerSecond = MemberOr(body, "bytes-per-second", 0).AsNumber(),
                                         .trouble = *trouble}});
    return {.status = 204};
}

Answer ClearFaults(Call& call) {
    Steered(call).ClearFaults();
    return {.status = 204};
}

Answer ListSwitches(Call& call) {
    Value switches;
    for (const auto& [name, info] : Routes::All().Switches()) {
        switches.Set(name, Object{{"value", Steered(call).Switch(name)}, {"meaning", info.meaning}});
    }
    return {.headers = {{"Content-Type", "application/json"}}, .body = WriteJson(switches, true) + "\n"};
}

Answer SetSwitch(Call& call) {
    Steered(call).SetSwitch(call.Argument("name"), call.Body());
    return {.status = 204};
}

Answer PushToSockets(Call& call) { return Answer::Json(Object{{"sockets", Steered(call).Push(call.Argument("channel"), call.RawBody())}}); }

Answer CloseSockets(Call& call) { return Answer::Json(Object{{"sockets", Steered(call).CloseSockets(call.Argument("channel"))}}); }

Answer IssueToken(Call& call) {
    Value claims = call.Body();
    claims.Set("exp", MemberOr(claims, "exp", call.Now().ToUnixSeconds() + 3600));
    return Answer::Json(Object{{"token", SignToken(Steered(call), claims)}});
}

const RouteArea s_area([](Routes& routes) {
    routes.Post("/stand-in/clock", MoveClock);
    routes.Post("/stand-in/faults", AddFault);
    routes.Delete("/stand-in/faults", ClearFaults);
    routes.Get("/stand-in/switches", ListSwitches);
    routes.Put("/stand-in/switches/{name}", SetSwitch);
    routes.Post("/stand-in/sockets/{channel}", PushToSockets);
    routes.Delete("/stand-in/sockets/{channel}", CloseSockets);
    routes.Post("/stand-in/tokens", IssueToken);
});

}  // namespace

}  // namespace stand_ins::steering_routes
