#pragma once

#include "stand_ins/server/call.h"

namespace stand_ins {

constexpr const char* k_gameCode = "kq";

// The player whose session token the call carries; 401 without a good one.
std::string PlayerOf(const Call& call);
// The same, and 403 unless that is the "{player}" of the path: for what is private.
std::string OwnerOf(const Call& call);
// For sockets, which carry the token in their address.
std::string PlayerOfToken(const Call& call, const std::string& token);

// The player whose session id and secret the call carries, and the session's id; 401 without good ones.
std::pair<std::string, std::string> SessionOf(const Call& call);
// Its id.
std::string OpenSession(const Call& call, const std::string& player);
// The members of an answer that give a session a new token.
Value IssueSessionToken(const Call& call, const std::string& session);

std::string PlayerUrl(const std::string& player);

}  // namespace stand_ins
