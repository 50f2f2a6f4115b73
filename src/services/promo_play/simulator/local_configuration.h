#pragma once

#include "engine/base/enum_names.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"

namespace engine {
class Random;
}

// The rules of simulated sweepstakes, as a tester writes them. The order in its maps counts.
namespace promo_play {

// The kind of reward that the next cards pay, or how the kind is chosen.
enum class PayoutMode { CyclicType, RandomEqual, RandomWeighted, Nothing, EntryToken, Collectable, InGameItem };

// How one of several rewards of a kind is chosen.
enum class ItemSelectionMode { Cyclic, RandomEqual, RandomWeighted };

struct LocalAmoeConfig {
    int TokensGrantedPerAMOERequest = 0;
    std::string AmoeTokenType;
    int AmoeWindowTokenLimit = 0;  // how many requests are granted in one window, however many tokens each brings
    int AmoeWindowSeconds = 0;     // windows follow each other from the event's start on

    void Describe(engine::Fields& f);
};

// The layout of an event's cards.
struct RevealablesConfig {
    engine::List<std::string> revealables;
    int slots = 0;
    int maxReveals = 0;  // the number of symbols on a card that wins nothing
    int requiredMatches = 0;
    int numCardRevealables = 0;  // the number of different symbols on a card that wins

    void Describe(engine::Fields& f);
};

struct RandomWeights {
    engine::OrderedMap<std::string, int> weights;

    // Draws an id; empty when nothing has any weight.
    std::string GetId(engine::Random& random) const;
    // Draws a member of the enumeration; none when the drawn id is no member's exact name or number.
    template <class Enum>
    std::optional<Enum> TryGet(engine::Random& random) const {
        return engine::ParseEnum<Enum>(GetId(random));
    }

    void Describe(engine::Fields& f);
};

struct LocalPromotionalPlayConfiguration {
    template <class T>
    using ByEvent = engine::OrderedMap<std::string, T>;

    ByEvent<PromotionalPlayEvent> events;  // the key is the event's id
    ByEvent<LocalAmoeConfig> eventAmoeConfigurations;
    ByEvent<EventCollectionSetRewards> eventCollectionSetRewards;
    engine::OrderedMap<std::string, CollectionSetItems> collectionSetItems;  // by the collection's id
    ByEvent<int> eventFreeTokensAwarded;                                     // the tokens with which the player begins each event

    PayoutMode payoutMode = PayoutMode::RandomWeighted;
    ItemSelectionMode entryTokenSelectionMode = ItemSelectionMode::RandomWeighted;
    ItemSelectionMode collectableSelectionMode = ItemSelectionMode::RandomWeighted;
    ItemSelectionMode inGameItemSelectionMode = ItemSelectionMode::RandomWeighted;
    ByEvent<RandomWeights> entryTokenWeights, eventCollectableWeights, eventInGameItemWeights;
    ByEvent<RandomWeights> eventRewardWeights;  // how likely each RewardType is, by its name

    ByEvent<RevealablesConfig> eventCardConfig;
    engine::OrderedMap<std::string, PlayReward> revealableToReward;      // what each symbol of a card pays
    engine::OrderedMap<std::string, RewardType> typeStringToRewardType;  // how a reward is credited, by its rewardType

    void Describe(engine::Fields& f);
};

}  // namespace promo_play
