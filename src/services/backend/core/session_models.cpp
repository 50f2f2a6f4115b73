#include "services/backend/core/session_models.h"

#include <cstdlib>
#include <fmt/core.h>

#include "kit/foundation/hyphenated_naming_strategy.h"

namespace backend {

void LoginRequestModel::Describe(engine::Fields& f) {
    using enum engine::FieldStyle;
    foundation::HyphenatedNamingStrategy names(f);
    names("gameCode", gameCode)("version", version)("platform", platform);
    names("deviceId", deviceId, OmitNull)("deviceSecret", deviceSecret, OmitNull)("deviceToken", deviceToken)("utcOffset", utcOffset);
    names("playerId", playerId, OmitNull)("sessionId", sessionId, OmitNull)("sessionSecret", sessionSecret, OmitNull);
    names("sessionToken", sessionToken, OmitNull)("sessionExpires", sessionExpires);
}

void SessionModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("sessionToken", sessionToken)("sessionSecret", sessionSecret)("sessionId", sessionId)("sessionExpires", sessionExpires);
}

void LoginResponseModel::Describe(engine::Fields& f) {
    SessionModel::Describe(f);
    foundation::HyphenatedNamingStrategy names(f);
    names("gameCode", gameCode)("version", version)("platform", platform)("deviceId", deviceId)("deviceSecret", deviceSecret);
    names("deviceToken", deviceToken)("utcOffset", utcOffset)("playerId", playerId);
}

void PlayerModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("playerId", playerId)("gameCode", gameCode);
}

bool IsValidPlayerId(std::string_view id) {
    return !id.empty() && id.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_") == id.npos;
}

std::string UtcOffsetText(engine::TimeSpan offset) {
    const std::int64_t minutes = offset.ticks / (60 * engine::TimeSpan::k_ticksPerSecond);
    return fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}

}  // namespace backend
