#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/data/value.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/responses.h"

namespace backend {

struct BanModel {
    std::string expireAt;
    std::string id;
    std::string updatedAt;

    void Describe(engine::Fields& f);
};

struct PlayerNameChangedModel {
    std::string id;
    std::string updatedAt;

    void Describe(engine::Fields& f);
};

struct ClanNameChangedModel {
    std::string clanId;
    std::string id;
    std::string updatedAt;

    void Describe(engine::Fields& f);
};

// What others see of a player, and what the moderators have done about it.
struct GetPlayerProfileResponse : BaseResponse, IRemoteState {
    static constexpr const char* k_acceptHeader = "application/vnd.quorvel.player-profiles.profile.v3+json";

    engine::Value data;  // the game's own part of the profile; null when there is none
    std::uint64_t updated_at = 0;
    std::string clanId;
    std::string clanName;
    bool flagged = false;
    std::optional<BanModel> chatBan;
    std::optional<BanModel> customNameBan;
    std::optional<BanModel> reportBan;
    std::optional<PlayerNameChangedModel> playerNameChanged;
    std::optional<ClanNameChangedModel> clanNameChanged;

    bool WasNon404Error() const override { return WasError && StatusCode != 404; }
    bool IsNullData() const override { return data.IsNull(); }
    void Describe(engine::Fields& f);
};

struct PutPlayerProfileResponse : BaseResponse {
    std::uint64_t updatedAt = 0;

    void Describe(engine::Fields& f);
};

using DeletePlayerProfileResponse = SimpleResponse;

// What a comparison of the device's profile with the backend's has found. Of the first three flags the first that is set counts.
struct ProfileMergeOperation {
    bool DeleteRequested = false;
    bool LocalOutdated = false;
    bool RemoteOutdated = false;
    bool AskPlayer = false;
    engine::Value local;
    GetPlayerProfileResponse remote;
};

}  // namespace backend
