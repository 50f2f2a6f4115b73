#pragma once

#include <string>

#include "rules/social/pos_or_neg_social_feature_actions.h"

namespace backend {
class GameManagerService;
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
