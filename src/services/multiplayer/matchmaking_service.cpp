/*
 * Wraps the matchmaking requests in results that callers can use without looking at responses. A
 * missing response, an error and an answer without data all count as no success, so callers can't
 * tell them apart. Arguments that are refused end the call before a request is made.
 */
#include "services/multiplayer/matchmaking_service.h"

#include "engine/base/enum_names.h"

namespace multiplayer {

engine::Task<std::optional<std::string>> MatchmakingService::TryRegister(RegisterOpponentRequestData data) {
    const auto response = co_await m_service.Register(std::move(data));
    if (!response || response->WasError || !response->data) co_return std::nullopt;
    co_return response->data->id;
}

engine::Task<bool> MatchmakingService::TryUpdate(std::string id, ParamName paramName, UpdateOperation operation, int operandValue) {
    // An increment of strParam01 and a noop on intParam01, for example, both give false here.
    if (!IsIntParam(paramName) || (operation != UpdateOperation::increment && operation != UpdateOperation::decrement)) co_return false;
    const auto response = co_await m_service.Update(std::move(id), engine::EnumName(operation), engine::EnumName(paramName), operandValue);
    co_return response && !response->WasError && response->data;
}

engine::Task<MatchmakingGetOpponentResults> MatchmakingService::TryGetOpponents(std::string group, int groupSize,
                                                                                FilterParameters filterParameters) {
    MatchmakingGetOpponentResults results;
    // The result still has success at false, so to a caller this looks like a failed search.
    if (filterParameters.Empty()) co_return results;
    const auto response = co_await m_service.GetOpponents(std::move(group), groupSize, std::move(filterParameters));
    results.success = response && !response->WasError && response->data && response->data->opponents;
    if (!results.success) co_return results;
    // A missing profile becomes null, from which ProfileToObject makes a default T. The values go
    // by position, in the order of the result's members.
    for (const MatchmakingOpponentResult& found : *response->data->opponents)
        results.opponents.Add({found.id, found.playerId, found.playerProfile ? found.playerProfile->data : nullptr, found.parameters});
    co_return results;
}

}  // namespace multiplayer
