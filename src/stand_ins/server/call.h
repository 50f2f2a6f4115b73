#pragma once

#include <map>

#include "engine/base/date_time.h"
#include "stand_ins/server/database.h"
#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// One request in the hands of its route. What is asked for and isn't there refuses the call, so that a route reads as
// its good case.
class Call {
public:
    using Arguments = std::map<std::string, std::string>;

    Call(Server& server, const Request& request, Arguments arguments);

    Server& GetServer() const { return m_server; }
    Database& Db() const;
    engine::DateTime Now() const;

    // The path and the query.
    const std::string& Target() const { return m_request.target; }
    const std::string& Argument(const std::string& name) const { return m_arguments.at(name); }
    std::optional<std::string> Query(std::string_view name) const;
    // The value of the query's filter[NAME].
    std::optional<std::string> Filter(const std::string& name) const { return Query("filter[" + name + "]"); }
    std::optional<std::string> Header(std::string_view name) const { return FindHeader(m_request.headers, name); }
    const std::string& RawBody() const { return m_request.body; }
    // The request's JSON; refuses the call with 400 when it is none.
    Value Body() const;
    // The request's JSON; refuses the call also with 415, when it is sent as another media type.
    Value Body(std::string_view mediaType) const;

    // Refuses with 403 what a browser sends in a page's name: no page gets to steer the server.
    void RefuseWebPages() const;

    bool Accepts(std::string_view mediaType) const;
    // Answers with JSON; refuses with 406 when the client doesn't accept the media type.
    Answer Reply(const std::string& mediaType, const Value& body, int status = 200) const;

private:
    Server& m_server;
    const Request& m_request;
    const Arguments m_arguments;
};

}  // namespace stand_ins
