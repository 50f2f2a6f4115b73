#pragma once

#include <optional>
#include <string>

namespace engine {
class Value;
}

namespace backend {

class IGMConfigProvider;

enum class SocialNetwork { Facebook, AppleID, FacebookLimited, PlayGames, Zendry };

// The network's name at the backend.
std::string SocialNetworkToString(SocialNetwork network);

// What a sign-in with a network yields.
struct SocialAuth {
    std::optional<std::string> Id;  // the account's id; none for a network whose token says whose it is
    std::string Token;
};

// The bodies in which each network's credentials go to the backend.
struct SocialLoginModelFactory {
    static engine::Value Create(const IGMConfigProvider& config, SocialNetwork network, const SocialAuth& auth);
};

struct SocialLinkModelFactory {
    static constexpr const char* k_contentType = "application/vnd.quorvel.players.social-link.v2+json";

    static engine::Value Create(SocialNetwork network, const SocialAuth& auth);
};

}  // namespace backend
