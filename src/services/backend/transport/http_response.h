#pragma once

#include <cstdint>
#include <string>

#include "services/backend/transport/http_headers.h"

namespace backend {

// Whether the server would say no again. Whoever is only too slow (408) or one of too many (429) may ask again.
constexpr bool IsRefusal(int status) { return status >= 400 && status < 500 && status != 408 && status != 429; }

// How one request ended: with an answer of any status, or without one.
struct HttpResponse {
    int ResultCode = 0;  // the HTTP status; 0 when no answer came
    std::string ErrorResultString;
    HttpHeaders Headers;
    std::uint32_t RoundTripTimeMilliseconds = 0;
    std::string Body;
    // For a request that was given up: whether it went out, so that only its answer is missing. An old connection may be dead by then; the
    // next try makes a new one, and tells.
    bool WasSent = false;

    static HttpResponse Answer(int status, HttpHeaders headers = {}, std::string body = {});
    // The response when there was no connection, a time-out, a certificate that isn't trusted, or an answer that broke off.
    static HttpResponse ConnectionError(const std::string& reason) { return {.ErrorResultString = "ConnectionError: " + reason}; }

    bool NetworkSuccess() const { return ResultCode != 0; }
    bool Success() const { return ResultCode >= 200 && ResultCode <= 299; }

    // The response for logs, without credentials.
    std::string ToString() const;
};

}  // namespace backend
