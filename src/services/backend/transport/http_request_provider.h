#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/backend/transport/http_request.h"
#include "services/backend/transport/http_response.h"

namespace engine {
class IDeviceClock;
}

namespace backend {

class IHttpTransport;

// Where every service sends its requests.
class IHttpRequestProvider {
public:
    virtual ~IHttpRequestProvider() = default;

    // Sends a request exactly once. Whatever happens on the network is a response; only an address that is none is an error.
    virtual engine::Task<HttpResponse> SendRequest(HttpRequest request) = 0;
};

// One request with its response.
struct HttpReport {
    HttpRequest Request;
    HttpResponse Response;

    // Hears of every exchange of every provider.
    static engine::Listeners<const HttpRequest&, const HttpResponse&>& OnLoggedRequest();

    // The report for logs, without credentials.
    std::string ToString() const;
};

// Sends over the device's transport, times each exchange and reports it.
class EngineHttpRequestProvider : public IHttpRequestProvider, public engine::Living {
public:
    // Square brackets in a query go out as they are, unless they are to be escaped.
    EngineHttpRequestProvider(IHttpTransport& transport, const engine::IDeviceClock& clock, bool uriRequiresEscape = false)
        : m_transport(transport), m_clock(clock), m_uriRequiresEscape(uriRequiresEscape) {}

    engine::Task<HttpResponse> SendRequest(HttpRequest request) override;

private:
    IHttpTransport& m_transport;
    const engine::IDeviceClock& m_clock;
    const bool m_uriRequiresEscape;
};

}  // namespace backend
