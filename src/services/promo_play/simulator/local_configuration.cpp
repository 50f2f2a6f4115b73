#include "services/promo_play/simulator/local_configuration.h"

#include "engine/base/random.h"
#include "engine/data/fields.h"

namespace promo_play {

void LocalAmoeConfig::Describe(engine::Fields& f) {
    f("TokensGrantedPerAMOERequest", TokensGrantedPerAMOERequest)("AmoeTokenType", AmoeTokenType);
    f("AmoeWindowTokenLimit", AmoeWindowTokenLimit)("AmoeWindowSeconds", AmoeWindowSeconds);
}

void RevealablesConfig::Describe(engine::Fields& f) {
    f("revealables", revealables)("slots", slots)("maxReveals", maxReveals)("requiredMatches", requiredMatches);
    f("numCardRevealables", numCardRevealables);
}

std::string RandomWeights::GetId(engine::Random& random) const {
    std::int64_t total = 0;
    for (const auto& [id, weight] : weights) total += weight;
    if (total == 0) return {};

    const int drawn = random.Int(engine::ToInt(static_cast<double>(total)));
    std::int64_t sum = 0;
    for (const auto& [id, weight] : weights) {
        sum += weight;
        if (sum > drawn) return id;
    }
    return {};
}

void RandomWeights::Describe(engine::Fields& f) { f("weights", weights); }

void LocalPromotionalPlayConfiguration::Describe(engine::Fields& f) {
    f("events", events)("eventAmoeConfigurations", eventAmoeConfigurations)("eventCollectionSetRewards", eventCollectionSetRewards);
    f("collectionSetItems", collectionSetItems)("eventFreeTokensAwarded", eventFreeTokensAwarded)("payoutMode", payoutMode);
    f("entryTokenSelectionMode", entryTokenSelectionMode)("collectableSelectionMode", collectableSelectionMode);
    f("inGameItemSelectionMode", inGameItemSelectionMode)("entryTokenWeights", entryTokenWeights);
    f("eventRewardWeights", eventRewardWeights)("eventCollectableWeights", eventCollectableWeights);
    f("eventInGameItemWeights", eventInGameItemWeights)("eventCardConfig", eventCardConfig)("revealableToReward", revealableToReward);
    f("typeStringToRewardType", typeStringToRewardType);
}

}  // namespace promo_play
