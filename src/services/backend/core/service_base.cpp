#include "services/backend/core/service_base.h"

#include <algorithm>

#include "engine/base/enum_names.h"
#include "kit/foundation/debug.h"
#include "services/backend/core/data_store.h"
#include "services/backend/core/exceptions.h"

namespace backend {

namespace {

const auto s_serviceDebug = foundation::DebugManager::GetDebug<ServiceBase>();

bool IsBlankBody(std::string_view body) { return body.find_first_not_of(" \t\r\n") == body.npos; }

// A route without a key goes by its method and the first word of its path: "GET /player-summary". What follows may hold the player's id.
std::string NameToLog(const RouteDefinition& route) {
    if (route.Key != RouteKeys::Unused) return RouteName(route.Key);
    const std::string path = route.Endpoint();
    return engine::EnumName(route.Method) + " " + path.substr(0, path.find_first_of("/?", 1));
}

void CheckAnswer(const RouteDefinition& route, const HttpResponse& answer) {
    if (!answer.Success()) {
        if (!route.ExpectsError(answer.ResultCode)) s_serviceDebug.WarnFormat("{} failed: {}", NameToLog(route), answer.ErrorResultString);
        return;
    }
    const auto type = answer.Headers.MediaType();
    if (!type || route.AcceptHeader.empty() || std::ranges::count(route.AcceptHeader, *type) > 0) return;
    s_serviceDebug.ErrorFormat("Response for {} included Content-Type '{}' which was not included in the list of permissible content types",
                               NameToLog(route), *type);
}

// What was wrong with an answer, and the answer. The parser's message quotes the text too, so of one that holds secrets only the place is
// told, "content.rewards[2]".
std::pair<std::string, std::string> ErrorAndBodyToLog(const engine::DataError& error, const HttpResponse& answer) {
    std::string masked = MaskedBody(answer.Body), reason = error.what();
    if (masked != answer.Body) reason = (error.HasPlace() ? reason.substr(0, reason.find(": ")) : "") + " ***";
    return {answer.Headers.MediaType().value_or("") + " " + reason, std::move(masked)};
}

}  // namespace

ServiceBase::ServiceBase(RouteDispatcher& dispatcher, backend::DataStore& dataStore, PlayerLife& player)
    : m_dispatcher(dispatcher), m_dataStore(dataStore), m_player(player) {
    player.Bind(this, &ServiceBase::ForgetPlayer);
}

void ServiceBase::ForgetPlayer() { m_dataStore = {.OfflineMode = m_dataStore.OfflineMode, .PlayerID = m_dataStore.PlayerID}; }

RouteDefinition::Builder ServiceBase::Route(RouteKeys key, MethodType method, const std::string& endpoint) const {
    RouteDefinition::Builder builder(HttpDomain());
    builder.WithRouteKey(key).WithMethod(method).WithEndpoint(endpoint);
    return builder.WithAuth(AuthType::SessionAuth).WithAddAcceptAndContentTypeHeaders();
}

RouteDefinition ServiceBase::WithMediaTypes(const RouteDefinition& route) {
    return RouteDefinition::Builder().WithRouteDefinition(route).WithAddAcceptAndContentTypeHeaders().Build();
}

engine::Task<HttpResponse> ServiceBase::Exchange(RouteDefinition route) {
    try {
        HttpResponse answer = co_await m_dispatcher.PerformRoute(route);
        CheckAnswer(route, answer);
        if (!answer.Success() && answer.Body.empty()) answer.Body = answer.ErrorResultString;
        co_return answer;
    } catch (const GMAPIException& error) {
        s_serviceDebug.Error("Network Error Exception follows", engine::Error(std::string(error.what()) + ": " + error.InnerMessage));
        co_return HttpResponse{.Body = error.InnerMessage};
    } catch (const engine::Cancelled&) {
        throw;
    } catch (const std::exception& error) {
        s_serviceDebug.Error("Failed to execute the request: other error", error);
        co_return HttpResponse{.Body = error.what()};
    }
}

engine::Task<ResponseLinks> ServiceBase::PerformManagedRoute(RouteKeys key, RouteCall call,
                                                             std::function<void(const std::string&)> bodyHandler) {
    RouteDefinition route;
    try {
        route = call.AppliedTo(Routes().At(key));
    } catch (const GMMissingURLException& error) {
        s_serviceDebug.Error("Missing URL Exception follows", error);
        co_return BaseResponse::BuildErrorResponse<ResponseLinks>(0, error.what());
    }
    const HttpResponse answer = co_await Exchange(route);
    if (!answer.Success()) co_return BaseResponse::BuildErrorResponse<ResponseLinks>(answer.ResultCode, answer.Body);

    if (bodyHandler) bodyHandler(answer.Body);
    const std::string type = answer.Headers.MediaType().value_or(route.AcceptHeader.empty() ? "" : route.AcceptHeader.front());
    ResponseLinks response;
    bool isRead = IsBlankBody(answer.Body);
    if (isRead) m_dataStore.HandleResponse(type, nullptr, answer.Headers);
    TryRead(answer, [&](const engine::Value& body) {
        foundation::Json::Populate(body, response);
        m_dataStore.HandleResponse(type, body, answer.Headers);
        isRead = true;
    });
    // An answer that can't be read is an error. Otherwise the caller would find an earlier answer in the store, and take it for
    // this one.
    if (!isRead) co_return BaseResponse::BuildErrorResponse<ResponseLinks>(0, k_unreadable);
    Complete(response, answer);
    co_return response;
}

std::optional<std::string> ServiceBase::TrySerialise(const std::function<std::string()>& write) {
    try {
        return write();
    } catch (const engine::DataError& error) {
        s_serviceDebug.ErrorFormat("Data validation failed!Malformed data! Error: '{}'", error.what());
        return std::nullopt;
    }
}

bool ServiceBase::TryRead(const HttpResponse& answer, const std::function<void(const engine::Value&)>& read) {
    try {
        const engine::Value body = IsBlankBody(answer.Body) ? nullptr : engine::ParseForeignJson(answer.Body);
        if (!body.IsNull()) read(body);
        return true;
    } catch (const engine::SyntaxError& error) {
        const auto [reason, body] = ErrorAndBodyToLog(error, answer);
        s_serviceDebug.ErrorFormat("Deserialisation failed! Malformed data! Error: '{}' - Data: {}", reason, body);
    } catch (const engine::DataError& error) {
        const auto [reason, body] = ErrorAndBodyToLog(error, answer);
        s_serviceDebug.ErrorFormat("Data validation failed!Malformed data! Error: '{}' - Data: {}", reason, body);
    }
    return false;
}

void ServiceBase::Complete(BaseResponse& response, const HttpResponse& answer) {
    response.StatusCode = answer.ResultCode;
    response.Headers = answer.Headers;
    response.ResponseContentType = answer.Headers.MediaType().value_or("");
}

}  // namespace backend
