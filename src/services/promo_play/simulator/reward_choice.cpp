/*
 * Picks a reward in two steps: GetNextRewardType chooses the kind by the payout mode, then
 * BuildReward chooses an id of that kind by the kind's own selection mode and looks it up in
 * revealableToReward. Where a weight table or a matching reward is missing, an empty reward
 * results, for which the scratch cards deal a losing card. The turns of the cyclic modes are kept
 * in memory only, so a new object begins them again.
 */
#include "services/promo_play/simulator/reward_choice.h"

#include "engine/base/random.h"

namespace promo_play {

RewardType RewardChoice::GetNextRewardType() {
    constexpr int k_kinds = static_cast<int>(RewardType::NumTypes);
    switch (m_events.configuration.payoutMode) {
        // The selector starts at -1, so the first card gets the kind with value 0; the modulo
        // leads back to 0 after the last kind.
        case PayoutMode::CyclicType: m_resultSelector = (m_resultSelector + 1) % k_kinds; return static_cast<RewardType>(m_resultSelector);
        case PayoutMode::RandomEqual: return static_cast<RewardType>(m_random.Int(k_kinds));
        case PayoutMode::RandomWeighted: {
            const RandomWeights* const weights = m_events.FindForActiveEvent(m_events.configuration.eventRewardWeights);
            return weights ? weights->TryGet<RewardType>(m_random).value_or(RewardType::Nothing) : RewardType::Nothing;
        }
        case PayoutMode::EntryToken: return RewardType::EntryTokens;
        case PayoutMode::Collectable: return RewardType::CollectableItem;
        case PayoutMode::InGameItem: return RewardType::InGameItem;
        default: return RewardType::Nothing;
    }
}

PlayReward RewardChoice::BuildReward(RewardType rewardType) {
    switch (rewardType) {
        case RewardType::EntryTokens: return GetRewardById(DetermineEntryTokenId());
        case RewardType::CollectableItem: return GetRewardById(DetermineCollectableRewardId());
        case RewardType::InGameItem: return GetRewardById(DetermineInGameRewardId());
        default: return GetRewardById("");
    }
}

PlayReward RewardChoice::GetRewardById(std::string_view id) const {
    // The map is keyed by symbol, hence the walk; of several rewards with this id the first
    // counts.
    for (const auto& [symbol, reward] : m_events.configuration.revealableToReward) {
        if (reward.id == id) return reward;
    }
    return {};
}

std::string RewardChoice::DetermineEntryTokenId() {
    const auto& configuration = m_events.configuration;
    return DetermineId(configuration.entryTokenSelectionMode, configuration.entryTokenWeights, m_nextEntryTokenItemIdIndex);
}

std::string RewardChoice::DetermineInGameRewardId() {
    const auto& configuration = m_events.configuration;
    return DetermineId(configuration.inGameItemSelectionMode, configuration.eventInGameItemWeights, m_nextInGameItemIdIndex);
}

std::string RewardChoice::DetermineCollectableRewardId() {
    // Cyclic and equal choice draw on the collections themselves; the weight table serves only
    // RandomWeighted, unlike in DetermineId.
    switch (m_events.configuration.collectableSelectionMode) {
        case ItemSelectionMode::Cyclic: return GetNextCollectableRewardId();
        case ItemSelectionMode::RandomEqual: return GetRandomCollectableRewardId();
        case ItemSelectionMode::RandomWeighted: return GetWeightedRewardId(m_events.configuration.eventCollectableWeights);
        default: return {};
    }
}

std::string RewardChoice::DetermineId(ItemSelectionMode mode, const WeightTables& tables, int& next) {
    if (mode == ItemSelectionMode::RandomWeighted) return GetWeightedRewardId(tables);
    // For the cyclic and equal modes the table is merely the list of ids; the weights themselves
    // don't count.
    const RandomWeights* const weights = m_events.FindForActiveEvent(tables);
    if (!weights || weights->weights.empty()) return {};
    const int count = weights->weights.Count();
    switch (mode) {
        // The counter runs on past the end of the table: with 3 ids, the values 0 to 4 give places
        // 0, 1, 2, 0, 1.
        case ItemSelectionMode::Cyclic: return (weights->weights.begin() + next++ % count)->first;
        case ItemSelectionMode::RandomEqual: return (weights->weights.begin() + m_random.Int(count))->first;
        default: return {};
    }
}

std::string RewardChoice::GetWeightedRewardId(const WeightTables& tables) {
    const RandomWeights* const weights = m_events.FindForActiveEvent(tables);
    return weights ? weights->GetId(m_random) : "";
}

std::string RewardChoice::GetNextCollectableRewardId() {
    std::string fewest;
    int fewestHeld = 0;
    for (const RedeemableSet& set : m_collections.TryGetActiveRedeemableSets().value.Sets) {
        for (const auto& [id, held] : set.ItemBalances.SetItemBalances) {
            // Ties keep the earlier item, and a balance below 0 counts as 0. With a at 2, b at 0
            // and c at 0, a is taken first, b replaces it, and c is passed over.
            if (!fewest.empty() && std::max(held, 0) >= fewestHeld) continue;
            fewest = id;
            fewestHeld = std::max(held, 0);
        }
    }
    return fewest;
}

std::string RewardChoice::GetRandomCollectableRewardId() {
    const engine::List<std::string> ids = m_collections.GetAllCollectableIds();
    return ids.empty() ? "" : ids[static_cast<std::size_t>(m_random.Int(ids.Count()))];
}

}  // namespace promo_play
