#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "kit/foundation/utils/weighted_item_collection.h"
#include "services/inventory/items.h"

namespace social {

// How many shards the player gives for how many.
struct SocialTradeItem {
    int GiveItemAmount = 0;
    int TakeItemAmount = 0;

    void Describe(engine::Fields& f);
};

// Whom the player is matched with, and what they trade.
class MatchmakingSettings : public engine::Asset {
public:
    bool Enabled = false;  // without it the player is registered, but looks for nobody and reads no trade
    std::string GroupId;
    int GroupSize = 0;
    int OpponentLevelsRange = 0;  // to either side of the player's level
    std::string ChannelSuffix;
    engine::List<inventory::ItemPtr> Tradables;  // what bots trade; only shards can change hands
    foundation::WeightedItemCollection<foundation::BaseWeightedItem<SocialTradeItem>> TradeRatios;

    void Describe(engine::Fields& f) override;
};

}  // namespace social
