#include "services/backend/transport/http_request_provider.h"

#include "engine/app/device_clock.h"
#include "kit/foundation/debug.h"
#include "services/backend/transport/http_transport.h"

namespace backend {

namespace {

const auto s_providerDebug = foundation::DebugManager::GetDebug<HttpRequest>();

std::string WithEscapedBrackets(std::string url) {
    for (std::size_t at = url.find('?'); (at = url.find_first_of("[]", at)) != url.npos;)
        url.replace(at, 1, url[at] == '[' ? "%5B" : "%5D");
    return url;
}

}  // namespace

engine::Listeners<const HttpRequest&, const HttpResponse&>& HttpReport::OnLoggedRequest() {
    static engine::Listeners<const HttpRequest&, const HttpResponse&> listeners;
    return listeners;
}

std::string HttpReport::ToString() const {
    return fmt::format("----- Request {}\n----- Response -----\n{}", Request.ToString(), Response.ToString());
}

engine::Task<HttpResponse> EngineHttpRequestProvider::SendRequest(HttpRequest request) {
    if (request.Url.empty()) throw engine::Error("The request has no URL");
    if (m_uriRequiresEscape) request.Url = WithEscapedBrackets(request.Url);

    const std::int64_t start = m_clock.MonotonicTicks();
    HttpResponse response = co_await m_transport.Send(request, nullptr);
    response.RoundTripTimeMilliseconds =
        static_cast<std::uint32_t>((m_clock.MonotonicTicks() - start) / engine::TimeSpan::k_ticksPerMillisecond);

    HttpReport::OnLoggedRequest().RaiseEach("A listener to the HTTP traffic", request, response);
    if (s_providerDebug.IsVerboseEnabled()) s_providerDebug.Verbose(HttpReport{request, response}.ToString());
    co_return response;
}

}  // namespace backend
