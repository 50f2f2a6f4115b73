#pragma once

#include "services/promo_play/simulator/local_collections.h"

namespace promo_play {

// Decides what the next card pays, by the modes and weights of the configuration. Where those lead to no reward, the card pays
// nothing.
class RewardChoice {
public:
    RewardChoice(LocalEvents& events, LocalCollections& collections, engine::Random& random)
        : m_events(events), m_collections(collections), m_random(random) {}

    RewardType GetNextRewardType();
    // Makes a reward of that type; it has no rewardType when it is nothing.
    PlayReward BuildReward(RewardType rewardType);

private:
    using WeightTables = engine::OrderedMap<std::string, RandomWeights>;

    PlayReward GetRewardById(std::string_view id) const;

    std::string DetermineEntryTokenId();
    std::string DetermineInGameRewardId();
    std::string DetermineCollectableRewardId();
    // Chooses one of the active event's ids: by their weights, with equal chances, or in turn, for which `next` counts on.
    std::string DetermineId(ItemSelectionMode mode, const WeightTables& tables, int& next);
    std::string GetWeightedRewardId(const WeightTables& tables);
    // The item that the player has fewest of.
    std::string GetNextCollectableRewardId();
    std::string GetRandomCollectableRewardId();

    LocalEvents& m_events;
    LocalCollections& m_collections;
    engine::Random& m_random;
    int m_resultSelector = -1;
    int m_nextEntryTokenItemIdIndex = 0, m_nextInGameItemIdIndex = 0;
};

}  // namespace promo_play
