#pragma once

#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// Makes a token of three parts with dots between them, as the partner and social networks issue them. The claim "sub" names the account,
// and "exp", in Unix seconds, ends the token.
std::string SignToken(Server& server, const Value& claims);
// The claims of a token; none when this server hasn't signed it or it has ended.
std::optional<Value> ReadSignedToken(Server& server, std::string_view token);

}  // namespace stand_ins
