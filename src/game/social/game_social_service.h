#pragma once

#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "kit/framework/services/service.h"
#include "services/backend/core/contracts.h"
#include "services/backend/social/social_network.h"

namespace account {
class ConflictOptionBase;
}

namespace backend {
class SocialLinkingProvider;
}

namespace social {

// The player's account of a social network.
class IGameSocialService {
public:
    virtual ~IGameSocialService() = default;
    virtual bool IsSocialNetworkLinked() const = 0;
};

// Signing in with the partner. It has no provider of its own yet, so nothing is linked until one is registered.
class GameSocialService : public engine::Living, public framework::IService, public IGameSocialService {
public:
    // It lives as long as the service.
    void RegisterLinkingProvider(backend::SocialLinkingProvider& provider) { m_provider = provider; }
    bool IsSocialNetworkLinked() const override;

    // The device becomes the player whom the network's account belongs to, with the game that was chosen.
    engine::Task<backend::ResponseType> ResolveSocialLinkingConflict(backend::SocialNetwork network,
                                                                     const account::ConflictOptionBase& option);

private:
    engine::Maybe<backend::SocialLinkingProvider> m_provider;
};

}  // namespace social
