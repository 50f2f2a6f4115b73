#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/value.h"

namespace stand_ins {

// The server speaks plain JSON and shares no message class with the client: a wrong key on both sides would pass.
using engine::Value;
using Object = engine::Value::Object;
using Array = engine::Value::Array;

using Headers = std::vector<std::pair<std::string, std::string>>;

// The value of a header. Names match in any letter case.
std::optional<std::string> FindHeader(const Headers& headers, std::string_view name);

struct Request {
    std::string method;
    std::string target;  // path and query
    Headers headers;
    std::string body;
};

enum class Trouble {
    None,
    Silence,  // nothing comes back
    Stall,    // half of the body comes, then nothing
    BreakOff  // half of the body comes, then the connection ends
};

// How the server's answer reaches the client: late, slowly or not as a whole. The server's doors, which speak to clients, see to
// it.
struct Delivery {
    double delaySeconds = 0;
    double bytesPerSecond = 0;  // as fast as it goes when 0
    Trouble trouble = Trouble::None;

    // How long the door pauses after each piece, so as not to exceed bytesPerSecond.
    double PauseSeconds() const { return bytesPerSecond > 0 ? 0.05 : 0; }
    std::uint64_t PieceSize(std::uint64_t atMost) const;
};

struct Answer {
    int status = 200;
    Headers headers;
    std::string body;
    std::string file;  // a file that is streamed in place of the body
    Delivery delivery;

    static Answer Json(const Value& body, std::string mediaType = "application/json", int status = 200);
    static Answer Page(std::string html);
    // An error in the backend's form: {"errors": [{"status", "detail", "clientCode"}]}.
    static Answer Error(int status, std::string detail, int clientCode = 0);
};

// Thrown by a route: what the call has written is taken back, and this is the answer.
struct Refusal {
    Refusal(int status, std::string detail, int clientCode = 0) : answer(Answer::Error(status, std::move(detail), clientCode)) {}
    explicit Refusal(Answer answer) : answer(std::move(answer)) {}

    Answer answer;
};

// The server's end of a WebSocket. Both functions may be called on any thread, and never call back into the server.
class ISocket {
public:
    virtual ~ISocket() = default;
    virtual void Send(std::string text) = 0;
    virtual void Close() = 0;
};

// A media type of the backend: "application/vnd.quorvel.NAME+json".
std::string MediaType(std::string_view name);

// A link in an answer: {"rel", "href"}.
Value Link(std::string rel, std::string href);

// A member that must be there. Throws an engine::DataError, which a route answers with 422, when it is missing or null.
const Value& Required(const Value& object, std::string_view name);
const std::string& RequiredText(const Value& object, std::string_view name);
Value MemberOr(const Value& object, std::string_view name, Value otherwise);

}  // namespace stand_ins
