#pragma once

#include <deque>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "services/backend/transport/http_request_provider.h"

namespace promo_play {

class IRetryWaiter {
public:
    virtual ~IRetryWaiter() = default;
    // Waits after the attempt with this number, from 1, has failed.
    virtual engine::Task<> Wait(int attemptNumber) = 0;
};

// Waits one second, then two, then four.
class DefaultRetryWaiterController : public IRetryWaiter {
public:
    explicit DefaultRetryWaiterController(const engine::IDeviceClock& clock) : m_clock(clock) {}

    engine::Task<> Wait(int attemptNumber) override;

private:
    const engine::IDeviceClock& m_clock;
};

class NullRetryWaiter : public IRetryWaiter {
public:
    engine::Task<> Wait(int attemptNumber) override;
};

// Permits so many requests in any span of that length.
class RateLimiter {
public:
    explicit RateLimiter(int maxRequestsPerWindow = 5, engine::TimeSpan window = engine::TimeSpan::Seconds(1))
        : m_maxRequests(maxRequestsPerWindow), m_requestWindow(window) {}

    // Whether a request may go out now. A yes books it.
    bool RequestPermitted(engine::DateTime now);

private:
    const int m_maxRequests;
    const engine::TimeSpan m_requestWindow;
    std::deque<engine::DateTime> m_requestHistory;
};

// Sends the partner's requests no faster than it allows, and again when they fail. It notes the answers for support.
class HttpRequestRetryController : public engine::Living {
public:
    HttpRequestRetryController(backend::IHttpRequestProvider& requests, IRetryWaiter& retryWaiter, RateLimiter& rateLimiter,
                               const engine::IDeviceClock& clock)
        : m_httpRequestProvider(requests), m_retryWaiter(retryWaiter), m_rateLimiter(rateLimiter), m_clock(clock) {}

    // Sends a request and gives the last response, good or not. One of the listed statuses is final.
    engine::Task<backend::HttpResponse> SendRequest(backend::HttpRequest request, int maxRetryCount,
                                                    engine::List<int> blacklistedResultCodes);

    const engine::List<std::string>& GetTnvRequestIds() const { return m_tnvRequestIds; }
    // The answers for support, without the play token.
    const engine::List<std::string>& GetResponseBodies() const { return m_responseBodies; }
    void ClearRequestLogging();

private:
    engine::Task<> PassRateGate(std::string url);
    void Record(const backend::HttpResponse& response);

    backend::IHttpRequestProvider& m_httpRequestProvider;
    IRetryWaiter& m_retryWaiter;
    RateLimiter& m_rateLimiter;
    const engine::IDeviceClock& m_clock;
    engine::List<std::string> m_tnvRequestIds, m_responseBodies;
};

}  // namespace promo_play
