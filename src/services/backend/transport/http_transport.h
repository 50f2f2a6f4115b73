#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/base/task.h"
#include "services/backend/transport/http_request.h"
#include "services/backend/transport/http_response.h"

namespace backend {

// Takes the body of a successful answer piece by piece. A transport may call it on a thread of its own.
class IBodyReceiver {
public:
    virtual ~IBodyReceiver() = default;

    // Takes a piece. The total is 0 when the server hasn't told it. False ends the request with a connection error.
    virtual bool Receive(std::string_view piece, std::uint64_t totalBytes) = 0;
    // Called now and then, also while nothing arrives. True ends the request with a connection error.
    virtual bool IsAborted() const = 0;
};

// The device's way to the network. It sends a request once, adds no header of its own and minds the request's time-out.
class IHttpTransport {
public:
    virtual ~IHttpTransport() = default;

    // Sends a request; the task ends in a later frame. Whatever happens on the network is a response; only an address that is none is an
    // error. With a receiver the body of a 2xx answer goes there instead of into the response.
    virtual engine::Task<HttpResponse> Send(HttpRequest request, std::shared_ptr<IBodyReceiver> receiver) = 0;
};

}  // namespace backend
