#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "services/backend/core/responses.h"

namespace backend {

// What a login says about the game and the device. A device that has logged in before also says which one it is.
struct LoginRequestModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.login.v1+json";

    std::string gameCode;
    std::string version;
    std::string platform;
    std::optional<std::string> deviceId;
    std::optional<std::string> deviceSecret;
    std::string deviceToken;  // for push notifications
    std::string utcOffset;
    std::optional<std::string> playerId;
    std::optional<std::string> sessionId;
    std::optional<std::string> sessionSecret;
    std::optional<std::string> sessionToken;
    engine::DateTime sessionExpires;

    void Describe(engine::Fields& f);
};

struct SessionModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.session.v1+json";

    std::string Href;
    std::string sessionToken;
    std::string sessionSecret;
    std::string sessionId;
    engine::DateTime sessionExpires;

    void Describe(engine::Fields& f);
    bool IsComplete() const { return !sessionId.empty() && !sessionSecret.empty() && !sessionToken.empty(); }
};

// The answer to a login: a player, a device and a first session.
struct LoginResponseModel : BaseResponse, SessionModel {
    static constexpr const char* k_contentType = LoginRequestModel::k_contentType;

    std::string gameCode;
    std::string version;
    std::string platform;
    std::string deviceId;
    std::string deviceSecret;
    std::string deviceToken;
    std::string utcOffset;
    std::string playerId;

    void Describe(engine::Fields& f);
};

struct PlayerModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.player.v2+json";

    std::string Href;
    std::string playerId;
    std::string gameCode;

    void Describe(engine::Fields& f);
};

// A player's id becomes part of addresses and of file names, so it is made of letters, digits, "-" and "_" only.
bool IsValidPlayerId(std::string_view id);

// The offset as the backend reads it: "+01:00"
std::string UtcOffsetText(engine::TimeSpan offset);

}  // namespace backend
