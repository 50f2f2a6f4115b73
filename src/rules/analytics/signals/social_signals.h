#pragma once

#include <string>

namespace backend {
class GameManagerService;
}

namespace social {
enum class PosOrNegSocialFeatureActions;
}

// What the player does to others.
namespace analytics {

struct PosOrNegSocialFeatureSignal {
    social::PosOrNegSocialFeatureActions Action{};
    std::string PlayerName;  // the other player's
    const backend::GameManagerService& GameManagerService;
};

struct SocialInteractionSignal {
    std::string Context;
    std::string Outcome;
    std::string CardPlayed;  // may be empty
};

}  // namespace analytics
