/*
 * Sends the matchmaking requests and maps their bodies to and from JSON. Each request first checks
 * for a connection and ends with no value when there is none. Otherwise it builds a route from
 * method, path, headers and expected errors, adds a serialized body where there is one, and awaits
 * the typed answer. The Describe methods hold the JSON names, so renaming one changes the exchange
 * with the backend.
 */
#include "services/multiplayer/gm_matchmaking_service.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/json.h"
#include "kit/foundation/records/lenient_list.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/service_base.h"

namespace multiplayer {

static const std::string k_opponentsEndpoint = "/multiplayer/matchmaking/opponents";

int& MatchmakingParameters::operator[](ParamName name) {
    // The check has to come before the subtraction. intParam03 is 3 in the enum and intParam01 is
    // 1, which gives index 2; for playerId, which is 0, the unsigned difference would wrap round
    // to a huge index.
    if (!IsIntParam(name)) throw engine::Error("Invalid param name");
    return m_intParams[static_cast<std::size_t>(name) - static_cast<std::size_t>(ParamName::intParam01)];
}

void MatchmakingParameters::Describe(engine::Fields& f) {
    // Built once and kept until the program ends, so the c_str() pointers passed below stay valid.
    // names[i] belongs to m_intParams[i] only as long as EnumValues gives the parameters in their
    // declared order.
    static const std::vector<std::string> names = [] {
        std::vector<std::string> found;
        for (const ParamName name : engine::EnumValues<ParamName>()) {
            if (IsIntParam(name)) found.push_back(engine::EnumName(name));
        }
        return found;
    }();
    for (std::size_t i = 0; i < names.size(); ++i) f(names[i].c_str(), m_intParams[i]);
}

void RegisterOpponentRequestData::Describe(engine::Fields& f) {
    f("group", group);
    intParams.Describe(f);
    f("strParam01", strParam01)("boolParam01", boolParam01);
}

void RegisterOpponentRequestModel::Describe(engine::Fields& f) { f("data", data); }

void MatchmakingOperation::Describe(engine::Fields& f) { f("op", op)("field", field)("value", value); }

void MatchmakingOpponentUpdateData::Describe(engine::Fields& f) { f("operations", operations); }

void MatchmakingOpponentUpdateRequestModel::Describe(engine::Fields& f) { f("data", data); }

void MatchmakingOpponentData::Describe(engine::Fields& f) {
    // This Describe hides the one of the base, which isn't virtual, so the base's members have to
    // be listed by this call. Without it the group and the parameters would be missing.
    RegisterOpponentRequestData::Describe(f);
    f("id", id)("playerId", playerId);
}

void MatchmakingOpponentResponse::Describe(engine::Fields& f) { f("data", data); }

void MatchmakingOpponentResult::PlayerProfile::Describe(engine::Fields& f) { f("data", data); }

void MatchmakingOpponentResult::Describe(engine::Fields& f) {
    f("id", id)("playerId", playerId)("playerProfile", playerProfile)("parameters", parameters);
}

void MatchmakingOpponentResultsData::Describe(engine::Fields& f) { f("opponents", opponents, foundation::LenientList(opponents)); }

void MatchmakingOpponentResultsResponse::Describe(engine::Fields& f) { f("data", data); }

auto GMMatchmakingService::Register(RegisterOpponentRequestData opponentData) -> Answer<MatchmakingOpponentResponse> {
    using Response = MatchmakingOpponentResponse;
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    const RegisterOpponentRequestModel request{std::move(opponentData)};
    auto route = m_gmService.Route(backend::MethodType::PUT, k_opponentsEndpoint + "/me");
    route.AddAcceptHeaders({Response::k_contentType}).AddExpectedErrors({401, 403, 422});
    route.WithOutboundContentType(Response::k_contentType).WithBody(foundation::Json::Serialize(request));
    co_return co_await m_gmService.PerformManagedRoute<Response>(route.Build());
}

auto GMMatchmakingService::Update(std::string id, std::string operation, std::string field, int value)
    -> Answer<MatchmakingOpponentResponse> {
    using Response = MatchmakingOpponentResponse;
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    MatchmakingOpponentUpdateRequestModel request;
    // The list holds just this operation. Adding 2 to intParam03 is sent as
    // {"data":{"operations":[{"op":"increment","field":"intParam03","value":2}]}}.
    request.data.operations.Add({std::move(operation), std::move(field), value});
    auto route = m_gmService.Route(backend::MethodType::PATCH, k_opponentsEndpoint + "/" + foundation::PathSegment(id));
    // 404 is expected here besides the statuses of Register, because the path names a record by
    // id, and there may be none.
    route.AddAcceptHeaders({Response::k_contentType}).AddExpectedErrors({401, 403, 404, 422});
    route.WithOutboundContentType(Response::k_contentType).WithBody(foundation::Json::Serialize(request));
    co_return co_await m_gmService.PerformManagedRoute<Response>(route.Build());
}

auto GMMatchmakingService::GetOpponents(std::string group, int size, FilterParameters filterParameters)
    -> Answer<MatchmakingOpponentResultsResponse> {
    using Response = MatchmakingOpponentResultsResponse;
    if (!m_onlineAuthenticator.AuthenticatedAndOnline()) co_return std::nullopt;
    // Each filter brings its own "&", so the filters follow the size directly: group "duel", size
    // 5 and intParam01 of at least 3 give "?group=duel&size=5&intParam01=ge:3". Without filters
    // the query ends after the size.
    const std::string query = fmt::format("?group={}&size={}{}", group, size, filterParameters.BuildFilter());
    auto route = m_gmService.Route(backend::MethodType::GET, k_opponentsEndpoint + query);
    route.AddAcceptHeaders({Response::k_contentType}).AddExpectedErrors({401, 403, 422});
    co_return co_await m_gmService.PerformManagedRoute<Response>(route.Build());
}

}  // namespace multiplayer
