#include "stand_ins/server/hosts.h"
#include "stand_ins/server/server.h"
#include "stand_ins/server/sessions.h"
#include "stand_ins/server/signed_tokens.h"

namespace stand_ins::player_routes {

namespace {

std::string NewPlayer(const Call& call) {
    const std::string player = call.GetServer().NewId(24);
    call.Db().Run("INSERT INTO players VALUES (?, ?)", {player, call.GetServer().NewId()});
    return player;
}

// The device that the login names, if the login also has its secret; otherwise a new device.
Row DeviceOf(const Call& call, const Value& login) {
    const auto known = call.Db().First("SELECT * FROM devices WHERE id = ? AND secret = ?",
                                       {MemberOr(login, "device-id", ""), MemberOr(login, "device-secret", "")});
    if (known) return *known;
    return *call.Db().First("INSERT INTO devices VALUES (?, ?, ?, ?, ?) RETURNING *",
                            {call.GetServer().NewId(), call.GetServer().NewId(), RequiredText(login, "platform"),
                             MemberOr(login, "device-token", ""), MemberOr(login, "utc-offset", "+00:00")});
}

// The caller's account at the social network, as the token in the body proves.
std::string SocialAccount(const Call& call, const std::string& network, const Value& body) {
    if (std::ranges::count(call.GetServer().Switch("social-networks").AsArray(), Value(network)) == 0) {
        throw Refusal(400, "This network is not offered");
    }
    const char* member = network == "google" ? "auth-code" : network == "facebook" || network == "apple" ? "auth-token" : "jwt-token";
    const auto claims = ReadSignedToken(call.GetServer(), RequiredText(body, member));
    if (!claims) throw Refusal(403, "The network doesn't know this token");
    return RequiredText(*claims, "sub");
}

// The player to whom the social account belongs. An account that is nobody's is linked to this player. That is refused if he has
// another account at the network: its owner would be locked out.
std::string ClaimAccount(const Call& call, const std::string& network, const std::string& account, const std::string& player) {
    const auto link = call.Db().First("SELECT player FROM social_links WHERE network = ? AND account = ?", {network, account});
    if (link) return link->Text("player");
    if (call.Db().Run("INSERT OR IGNORE INTO social_links VALUES (?, ?, ?)", {player, network, account}) == 0)
        throw Refusal(422, "This player has another account at the network");
    return player;
}

std::string SocialPlayer(const Call& call, const Value& login) {
    const std::string player = PlayerOf(call);
    const std::string& network = RequiredText(login, "social-platform");
    return ClaimAccount(call, network, SocialAccount(call, network, login), player);
}

Answer Login(Call& call) {
    const std::string type = MediaType("players.login.v1");
    const Value login = call.Body(type);
    if (RequiredText(login, "game-code") != k_gameCode) throw Refusal(422, "There is no such game");
    const std::string player = login.Find("social-platform") ? SocialPlayer(call, login) : NewPlayer(call);
    const Row device = DeviceOf(call, login);

    Value answer = IssueSessionToken(call, OpenSession(call, player));
    answer.Set("player-id", player);
    answer.Set("game-code", k_gameCode);
    answer.Set("version", RequiredText(login, "version"));
    answer.Set("platform", RequiredText(login, "platform"));
    answer.Set("device-id", device["id"]);
    answer.Set("device-secret", device["secret"]);
    answer.Set("links", Array{Link("self", PlayerUrl(player))});
    return call.Reply(type, answer);
}

// Renews the player's session. Players who have asked to be removed are removed at this point, and refused.
Answer RenewSession(Call& call) {
    const std::string& asked = call.Argument("player");
    const Answer removed = Answer::Error(410, "This player has been removed");
    const bool isToGo = call.Db().First("SELECT id FROM removal_requests WHERE player = ?", {asked}).has_value();
    // the player is gone already, and his sessions with him, so SessionOf would find none
    if (isToGo && !call.Db().First("SELECT id FROM players WHERE id = ?", {asked})) return removed;
    const auto [player, session] = SessionOf(call);
    if (player != asked) throw Refusal(401, "The session is another player's");
    if (isToGo) {
        call.Db().Run("DELETE FROM players WHERE id = ?", {player});
        return removed;
    }
    Value answer = IssueSessionToken(call, session);
    answer.Set("links", Array{Link("player", PlayerUrl(player))});
    return call.Reply(MediaType("players.session.v1"), answer);
}

Answer GetPlayer(Call& call) {
    const std::string player = OwnerOf(call);
    const Array links{Link("self", PlayerUrl(player)), Link("social-networks", PlayerUrl(player) + "/social-links"),
                      Link("inventory", hosts::k_api + std::string("/inventory/definitions"))};
    return call.Reply(MediaType("players.player.v2"), Object{{"player-id", player}, {"game-code", k_gameCode}, {"links", links}});
}

Answer Associate(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string other = RequiredText(call.Body(), "associatedPlayerId");
    if (other == player || !call.Db().First("SELECT id FROM players WHERE id = ?", {other}))
        throw Refusal(422, "There is no such other player");
    if (call.Db().Run("INSERT OR IGNORE INTO associations VALUES (?, ?)", {player, other}) == 0) throw Refusal(422, "Already associated");
    return call.Reply(MediaType("players.player-association.v1"), Object{{"associatedPlayerId", other}});
}

Answer PutDevice(Call& call) {
    PlayerOf(call);
    const Value body = call.Body();
    const auto device = call.Db().First(
        "UPDATE devices SET token = ?, utc_offset = ? WHERE id = ? AND secret = ? RETURNING *",
        {RequiredText(body, "token"), RequiredText(body, "utc-offset"), call.Argument("device"), RequiredText(body, "device-secret")});
    if (!device) throw Refusal(403, "The secret is not this device's");
    return call.Reply(MediaType("devices.device.v2"),
                      Object{{"platform", (*device)["platform"]}, {"utc-offset", (*device)["utc_offset"]}, {"token", (*device)["token"]}});
}

Answer ListSocialLinks(Call& call) {
    const std::string player = OwnerOf(call);
    const Value offered = call.GetServer().Switch("social-networks");
    Array networks;
    for (const Value& name : offered.AsArray()) {
        const bool isLinked =
            call.Db().First("SELECT account FROM social_links WHERE player = ? AND network = ?", {player, name}).has_value();
        networks.push_back(Object{{"id", name}, {"name", name}, {"is-linked", isLinked}});
    }
    return call.Reply(MediaType("players.social-list.v2"), Object{{"networks", networks}});
}

Answer LinkSocial(Call& call) {
    const std::string player = OwnerOf(call);
    const std::string type = MediaType("players.social-link.v2");
    const std::string& network = call.Argument("network");
    if (ClaimAccount(call, network, SocialAccount(call, network, call.Body(type)), player) != player) {
        throw Refusal(422, "This account is linked to another player");
    }
    return call.Reply(type, Object{{"links", Array{Link("player", PlayerUrl(player))}}});
}

Answer UnlinkSocial(Call& call) {
    call.Db().Run("DELETE FROM social_links WHERE player = ? AND network = ?", {OwnerOf(call), call.Argument("network")});
    return {.status = 204};
}

const RouteArea s_area([](Routes& routes) {
    routes.Tables(R"(
        CREATE TABLE IF NOT EXISTS devices (
            id TEXT PRIMARY KEY, secret TEXT NOT NULL, platform TEXT NOT NULL, token TEXT NOT NULL, utc_offset TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS associations (
            player TEXT REFERENCES players ON DELETE CASCADE, other TEXT REFERENCES players ON DELETE CASCADE,
            PRIMARY KEY (player, other));
        CREATE TABLE IF NOT EXISTS social_links (
            player TEXT REFERENCES players ON DELETE CASCADE, network TEXT, account TEXT NOT NULL,
            PRIMARY KEY (player, network), UNIQUE (network, account)))");
    routes.Switch("social-networks", Array{Value("zendry")}, "The networks that a player can link");
    routes.Post("/players/login", Login);
    routes.Put("/session/{player}", RenewSession);
    routes.Get("/players/{player}", GetPlayer);
    routes.Put("/players/{player}/associations", Associate);
    routes.Put("/devices/{device}", PutDevice);
    routes.Get("/players/{player}/social-links", ListSocialLinks);
    routes.Put("/players/{player}/social-link/{network}", LinkSocial);
    routes.Delete("/players/{player}/social-link/{network}", UnlinkSocial);
});

}  // namespace

}  // namespace stand_ins::player_routes
