#pragma once

namespace social {

// The player's account of a social network.
class IGameSocialService {
public:
    virtual ~IGameSocialService() = default;
    virtual bool IsSocialNetworkLinked() const = 0;
};

}  // namespace social
