#pragma once

#include <memory>

#include "services/backend/transport/http_transport.h"

namespace backend {

// The real network. All requests share one thread and its open connections, so no frame waits for a name, a handshake or a disk.
// Certificates are always checked against the system's trust store. A redirect is followed, but credentials and bodies stay
// with the server that they were meant for.
class CurlTransport : public IHttpTransport, public engine::Living {
public:
    explicit CurlTransport(std::string userAgent);
    // Drops the requests that are under way.
    ~CurlTransport() override;

    engine::Task<HttpResponse> Send(HttpRequest request, std::shared_ptr<IBodyReceiver> receiver) override;

private:
    class Worker;

    const std::string m_userAgent;
    std::unique_ptr<Worker> m_worker;  // made with the first request
};

}  // namespace backend
