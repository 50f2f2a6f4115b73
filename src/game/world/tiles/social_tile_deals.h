#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/list.h"
#include "game/social/pos_or_neg_social_feature_actions.h"
#include "services/inventory/items.h"

namespace engine {
class Sprite;
}

namespace world {

// What a tile asks of the feature in which other players leave deals on it.
class ISocialTileDeals {
public:
    struct Deal {
        social::PosOrNegSocialFeatureActions action = social::PosOrNegSocialFeatureActions::None;
        std::string playerGUID;
    };
    struct Participant {
        std::string Name;
        std::shared_ptr<engine::Sprite> AvatarImage;
    };

    virtual ~ISocialTileDeals() = default;

    virtual Deal GetTileStatus(int tileIndex) const = 0;
    // Takes the deal off the tile.
    virtual void ConsumeStatus(int tileIndex) = 0;
    // None when the board's own count.
    virtual std::optional<engine::List<inventory::ItemPtr>> TryGetRewards(int tileIndex,
                                                                          social::PosOrNegSocialFeatureActions action) const = 0;
    virtual std::optional<Participant> TryFindParticipant(const std::string& playerGUID) const = 0;
};

}  // namespace world
