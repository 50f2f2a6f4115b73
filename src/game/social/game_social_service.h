#pragma once

#include "kit/framework/services/service.h"

namespace social {

// The player's account of a social network.
class IGameSocialService {
public:
    virtual ~IGameSocialService() = default;
    virtual bool IsSocialNetworkLinked() const = 0;
};

// There is no network to link with yet.
class GameSocialService : public framework::IService, public IGameSocialService {
public:
    bool IsSocialNetworkLinked() const override { return false; }
};

}  // namespace social
