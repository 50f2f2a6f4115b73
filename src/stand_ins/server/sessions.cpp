#include "stand_ins/server/sessions.h"

#include <fmt/core.h>

#include "kit/foundation/codecs/base64.h"
#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"

namespace stand_ins {

namespace {

const RouteArea s_sessions([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, secret TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS sessions (
            id TEXT PRIMARY KEY, secret TEXT NOT NULL, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE);
        CREATE TABLE IF NOT EXISTS session_tokens (
            token TEXT PRIMARY KEY, expires INTEGER NOT NULL, session TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE);
        CREATE INDEX IF NOT EXISTS tokens_of_session ON session_tokens (session))");
    routes.Switch("session-seconds", 3600, "How long a new session token is good for");
});

std::string Credentials(const Call& call, std::string_view scheme) {
    const std::string header = call.Header("X-Quorvel-Authorization").value_or(call.Header("Authorization").value_or(""));
    if (!header.starts_with(scheme)) throw Refusal(401, fmt::format("This call needs {}authorisation", scheme));
    if (call.Header("X-Game-Code") != k_gameCode) throw Refusal(400, "X-Game-Code names no game");
    return header.substr(scheme.size());
}

}  // namespace

std::string PlayerOf(const Call& call) { return PlayerOfToken(call, Credentials(call, "Bearer ")); }

std::string OwnerOf(const Call& call) {
    const std::string player = PlayerOf(call);
    if (player != call.Argument("player")) throw Refusal(403, "This belongs to another player");
    return player;
}

std::string PlayerOfToken(const Call& call, const std::string& token) {
    const auto session = call.Db().First("SELECT player FROM session_tokens JOIN sessions ON session = id WHERE token = ? AND expires > ?",
                                         {token, call.Now().ToUnixSeconds()});
    if (!session) throw Refusal(401, "The token is unknown or has expired");
    return session->Text("player");
}

std::pair<std::string, std::string> SessionOf(const Call& call) {
    const std::string pair = foundation::FromBase64(Credentials(call, "Basic ")).value_or("");
    const std::size_t colon = pair.find(':');
    const auto session =
        call.Db().First("SELECT * FROM sessions WHERE id = ? AND secret = ?", {pair.substr(0, colon), pair.substr(colon + 1)});
    if (!session) throw Refusal(401, "There is no such session");
    return {session->Text("player"), session->Text("id")};
}

std::string OpenSession(const Call& call, const std::string& player) {
    const std::string session = call.GetServer().NewId();
    call.Db().Run("INSERT INTO sessions VALUES (?, ?, ?)", {session, call.GetServer().NewId(), player});
    return session;
}

// Gives the session a new token. Its id and secret stay as they are: an answer that is lost on its way must not lock the player
// out.
Value IssueSessionToken(const Call& call, const std::string& session) {
    const std::string token = call.GetServer().NewId(48);
    const std::int64_t now = call.Now().ToUnixSeconds();
    const std::int64_t expires = now + call.GetServer().Switch("session-seconds").AsInteger();
    call.Db().Run("DELETE FROM session_tokens WHERE session = ? AND expires <= ?", {session, now});
    call.Db().Run("INSERT INTO session_tokens VALUES (?, ?, ?)", {token, expires, session});
    return Object{{"session-id", session},
                  {"session-secret", call.Db().First("SELECT secret FROM sessions WHERE id = ?", {session})->Text("secret")},
                  {"session-token", token},
                  {"session-expires", engine::DateTime::FromUnixSeconds(expires).ToText()}};
}

std::string PlayerUrl(const std::string& player) { return fmt::format("{}/players/{}", hosts::k_api, player); }

}  // namespace stand_ins
