/*
 * Gives a route what it needs from one request and turns unmet demands into refusals. Body,
 * RefuseWebPages and Reply throw a Refusal with its HTTP status, while Query returns no value for
 * a missing name and leaves the decision to the route.
 */
#include "stand_ins/server/call.h"

#include "engine/base/text.h"
#include "kit/foundation/codecs/url.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

// The request is kept by reference and must outlive the call; the arguments are owned.
Call::Call(Server& server, const Request& request, Arguments arguments)
    : m_server(server), m_request(request), m_arguments(std::move(arguments)) {}

Database& Call::Db() const { return m_server.Db(); }

engine::DateTime Call::Now() const { return m_server.Now(); }

std::optional<std::string> Call::Query(std::string_view name) const {
    const std::size_t mark = m_request.target.find('?');
    if (mark == std::string::npos) return std::nullopt;
    for (const auto& [key, value] : foundation::ParseQuery(m_request.target.substr(mark + 1))) {
        if (key == name) return value;
    }
    return std::nullopt;
}

Value Call::Body() const {
    try {
        return engine::ParseJson(m_request.body);
    } catch (const engine::DataError&) {
        throw Refusal(400, "The body is no JSON");
    }
}

Value Call::Body(std::string_view mediaType) const {
    // The whole header is compared, so a missing one is refused, and so is one with an added ";
    // charset=utf-8".
    if (Header("Content-Type") != mediaType) throw Refusal(415, "The body must be sent as " + std::string(mediaType));
    return Body();
}

void Call::RefuseWebPages() const {
    if (Header("Origin")) throw Refusal(403, "The server is not steered from web pages");
}

bool Call::Accepts(std::string_view mediaType) const {
    for (std::string accepted : engine::Split(Header("Accept").value_or("*/*"), ',')) {
        std::erase(accepted, ' ');
        accepted = accepted.substr(0, accepted.find(';'));
        if (accepted == mediaType || accepted == "*/*") return true;
    }
    return false;
}

Answer Call::Reply(const std::string& mediaType, const Value& body, int status) const {
    if (!Accepts(mediaType)) throw Refusal(406, "The answer would be " + mediaType);
    return Answer::Json(body, mediaType, status);
}

}  // namespace stand_ins
