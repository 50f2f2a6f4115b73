#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/task.h"
#include "kit/foundation/service_manager.h"
#include "services/promo_play/zendry_configuration.h"

namespace backend {
class IHttpRequestProvider;
}

namespace framework {
class ITimeProvider;
}

namespace promo_play {

class IOAuthTokenStore;

struct PlayerProfileData {
    std::string firstName, lastName, pictureUrl, playerId;

    std::string ToText() const { return firstName + " " + lastName + " - " + pictureUrl + " - " + playerId; }
    bool operator==(const PlayerProfileData&) const = default;
    void Describe(engine::Fields& f);
};

using FriendProfileData = PlayerProfileData;

struct PlayerProfileResponse {
    PlayerProfileData profile;
    engine::List<FriendProfileData> friends;

    std::string ToText() const;
    bool operator==(const PlayerProfileResponse&) const = default;
    void Describe(engine::Fields& f);
};

// Fetches the player's name, picture and friends from the partner, and keeps them for a while, for that account alone.
class ZendrySocialStoreService : public engine::Living, public foundation::IService {
public:
    ZendrySocialStoreService(ZendryConfiguration configuration, const foundation::BuildData& build, backend::IHttpRequestProvider& requests,
                             const framework::ITimeProvider& timeProvider, int cacheExpirySeconds,
                             engine::Maybe<const IOAuthTokenStore> tokenStore = {});

    // The player's profile; none when it can't be had.
    engine::Task<std::optional<PlayerProfileResponse>> GetPlayerProfile(std::string accessToken);
    // The player's profile, asked for with the token store's token.
    engine::Task<std::optional<PlayerProfileResponse>> GetPlayerProfile();
    bool IsCacheValid() const;

private:
    const ZendryConfiguration m_configuration;
    const foundation::BuildData& m_build;
    backend::IHttpRequestProvider& m_requestProvider;
    const framework::ITimeProvider& m_timeProvider;
    const int m_cacheExpirySeconds;
    const engine::Maybe<const IOAuthTokenStore> m_tokenStore;

    std::optional<PlayerProfileResponse> m_cachedResponse;
    std::string m_cachedAccount;
    engine::DateTime m_cachedResponseExpiry;
};

}  // namespace promo_play
