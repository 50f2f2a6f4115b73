#include "services/backend/transport/http_response.h"

#include <fmt/core.h>

namespace backend {

HttpResponse HttpResponse::Answer(int status, HttpHeaders headers, std::string body) {
    return {.ResultCode = status,
            .ErrorResultString = status >= 400 ? fmt::format("ProtocolError: HTTP {}", status) : "",
            .Headers = std::move(headers),
            .Body = std::move(body)};
}

std::string HttpResponse::ToString() const {
    std::string text = fmt::format("Round Trip Time: {} seconds\nResponse Code: {}\n", RoundTripTimeMilliseconds / 1000.0, ResultCode);
    if (!ErrorResultString.empty()) text += "Error: " + ErrorResultString + "\n";
    text += "Body: " + MaskedBody(Body) + "\nHeaders:\n";
    for (const auto& [name, value] : Headers.Masked()) text += name + ": " + value + "\n";
    return text;
}

}  // namespace backend
