#pragma once

#include "stand_ins/server/exchange.h"

namespace stand_ins {

class Server;

// Tokens of three parts with dots between them, as the partner and social networks issue them. The claim "sub" names the
// account, and "exp", in Unix seconds, ends the token.
std::string SignToken(Server& server, const Value& claims);
// None when this server hasn't signed it or it has ended.
std::optional<Value> ReadSignedToken(Server& server, std::string_view token);

}  // namespace stand_ins
