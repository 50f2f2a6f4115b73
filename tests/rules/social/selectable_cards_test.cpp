#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "engine/base/random.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_selectable_cards.h"

namespace {

using DealAction = social::PosOrNegSocialFeatureActions;
using DealCard = social::PosOrNegSocialFeatureCardData;

TEST(SelectableCardsTest, AHandHasBothActionsAndTheTutorialsHasThemInItsOrder) {
    social::PosOrNegSocialFeatureSelectableCards table;
    for (int tile = 0; tile < 5; ++tile) {
        table.AddItem({{tile, DealAction::Positive}, 10});
        table.AddItem({{tile, DealAction::Negative}, 1});
    }
    engine::Random random(1);
    for (int round = 0; round < 100; ++round) {
        const auto hand = table.GetSelectableCards(3, false, random);
        std::set<std::pair<int, DealAction>> different;
        for (const DealCard& card : hand) different.emplace(card.TileIndex, card.ActionType);
        EXPECT_EQ(different.size(), 3u);
        EXPECT_LT(std::ranges::count(hand, DealAction::Positive, &DealCard::ActionType), 3);

        const auto taught = table.GetSelectableCards(3, true, random);
        EXPECT_EQ(taught[0].ActionType, DealAction::Negative);
        EXPECT_EQ(taught[2].ActionType, DealAction::Positive);
    }
}

TEST(SelectableCardsTest, ATableWithOneCardStillFillsAHand) {
    social::PosOrNegSocialFeatureSelectableCards table;
    table.AddItem({{9, DealAction::Positive}, 1});
    engine::Random random(1);
    EXPECT_EQ(table.GetSelectableCards(3, false, random).Count(), 3);
}

}  // namespace
