#pragma once

#include <string>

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

class IZendryPlayerDeletionService {
public:
    virtual ~IZendryPlayerDeletionService() = default;
    // Sends the request; true when the partner has accepted it. The game chooses the request's id, and uses the same one for every
    // attempt.
    virtual engine::Task<bool> RequestDeletion(std::string accessToken, std::string requestId) = 0;
};

// Tells the partner to delete what it knows of the player.
class ZendryPlayerDeletionService : public engine::Living, public foundation::IService, public IZendryPlayerDeletionService {
public:
    ZendryPlayerDeletionService(ZendryConfiguration configuration, const foundation::BuildData& build,
                                backend::IHttpRequestProvider& requests, const framework::ITimeProvider& timeProvider,
                                engine::Maybe<const IOAuthTokenStore> tokenStore = {});

    engine::Task<bool> RequestDeletion(std::string accessToken, std::string requestId) override;
    // Sends the request with the token store's token.
    engine::Task<bool> RequestDeletion(std::string requestId);

private:
    const ZendryConfiguration m_configuration;
    const foundation::BuildData& m_build;
    backend::IHttpRequestProvider& m_requestProvider;
    const framework::ITimeProvider& m_timeProvider;
    const engine::Maybe<const IOAuthTokenStore> m_tokenStore;
};

}  // namespace promo_play
