#pragma once

#include "stand_ins/server/call.h"

namespace stand_ins {

constexpr const char* k_gameCode = "kq";

// The player whose session token the call carries; refuses the call with 401 without a good one.
std::string PlayerOf(const Call& call);
// The player as PlayerOf gives him, for what is private: refuses the call also with 403, unless he is the "{player}" of the path.
std::string OwnerOf(const Call& call);
// The player of a token, for sockets, which carry it in their address.
std::string PlayerOfToken(const Call& call, const std::string& token);

// The player whose session id and secret the call carries, and the session's id; refuses the call with 401 without good ones.
std::pair<std::string, std::string> SessionOf(const Call& call);
// Opens a session for the player and answers its id.
std::string OpenSession(const Call& call, const std::string& player);
// The members of an answer that give a session a new token.
Value IssueSessionToken(const Call& call, const std::string& session);

std::string PlayerUrl(const std::string& player);

}  // namespace stand_ins
