#include "rules/social/pos_or_neg/pos_or_neg_social_feature_selectable_cards.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/base/random.h"
#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace social {
namespace {

constexpr int k_maxWhileLoopIterations = 20;  // how often a card is drawn again when it is in the hand already
constexpr int k_maxDrawsForOneCard = 1000;    // ends the draws for a table that has only one action

}  // namespace

void PosOrNegSocialFeatureCardData::Describe(engine::Fields& f) { f("TileIndex", TileIndex)("ActionType", ActionType); }

engine::List<PosOrNegSocialFeatureCardData> PosOrNegSocialFeatureSelectableCards::GetSelectableCards(int numberRequired,
                                                                                                     bool tutorialActive,
                                                                                                     engine::Random& random) const {
    engine::List<Card> hand;
    engine::List<const Card*> used;
    for (int position = 0; position < numberRequired; ++position) {
        const Card* card = nullptr;
        for (int draws = 0, retries = 0; draws < k_maxDrawsForOneCard; ++draws) {
            card = &Draw(position, tutorialActive, random);
            if (2 * std::ranges::count(hand, card->ActionType, &Card::ActionType) > numberRequired) continue;
            if (!used.Contains(card) || retries++ == k_maxWhileLoopIterations) break;
        }
        hand.Add(*card);
        used.Add(card);
    }
    return hand;
}

const PosOrNegSocialFeatureCardData& PosOrNegSocialFeatureSelectableCards::Draw(int position, bool tutorialActive,
                                                                                engine::Random& random) const {
    if (tutorialActive && position == 0) return GetRandomCardWithActionType(PosOrNegSocialFeatureActions::Negative, random);
    if (tutorialActive && position == 2) return GetRandomCardWithActionType(PosOrNegSocialFeatureActions::Positive, random);
    return TryGetRandomItem(random)->Item();
}

const PosOrNegSocialFeatureCardData& PosOrNegSocialFeatureSelectableCards::GetRandomCardWithActionType(
    PosOrNegSocialFeatureActions actionType, engine::Random& random) const {
    engine::List<const Card*> fitting;
    for (const auto& entry : Items()) {
        if (entry.Item().ActionType == actionType) fitting.Add(&entry.Item());
    }
    if (fitting.empty()) foundation::LogUtils::ErrorLog(fmt::format("No {} selectable card", engine::EnumName(actionType)));
    return *fitting[random.Int(fitting.Count())];
}

}  // namespace social
