#pragma once

#include <memory>
#include <string_view>

#include "services/promo_play/event_card.h"

namespace engine {
class Random;
}

namespace foundation {
class IResourceLoader;
}

namespace inventory {
class ItemBase;
}

// Translates the partner's names for what a card shows into the game's.
namespace sweepstakes {

struct SweepStakeRewardIdentifierConverter {
    static constexpr const char* PromoPlayTokenZENDRYIdentifier = "SE";

    // For instance "red_2_x1" is "StickerRed2", "rocket_x3" is "PreGameBoostLineBomb", "RED" is "redRedemption".
    static std::optional<std::string> TryConvertBackendIdentifierToClientIdentifier(std::string_view backendId);
    // The game's name for a name of the partner's; one that is unknown stays as it is.
    static std::string ToClientIdentifier(std::string_view backendId) {
        return TryConvertBackendIdentifierToClientIdentifier(backendId).value_or(std::string(backendId));
    }
};

struct PlayRewardUtils {
    // The game's name for a reward, by its type, or else by its id.
    static std::string ToClientRewardIdentifier(const promo_play::PlayReward& reward);
};

struct PlayRewardConverter {
    // Makes an item of a reward. Whatever is no item of the inventory is a sticker.
    static std::shared_ptr<inventory::ItemBase> Convert(const promo_play::PlayReward& playReward);
};

struct SweepStakeEventPossibleRewardsProvider {
    static constexpr const char* k_configPath = "SweepStake/PromoPlayConfig";

    // Decoys for the slots that are still covered, in random order. The card's first possible win is among them.
    static engine::List<promo_play::PlayReward> PossibleRewards(const promo_play::EventCardState& cardState, int count,
                                                                const foundation::IResourceLoader& resources, engine::Random& random);
};

}  // namespace sweepstakes
