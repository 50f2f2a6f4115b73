#include "rules/social/pos_or_neg/pos_or_neg_social_feature_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace social {
namespace {

const engine::Registered<PosOrNegSocialFeatureRewardsSO> s_posOrNegRewards;

// Draws an entry from the tile's table for that action; none when there is nothing to draw.
template <class Table>
auto DrawTileReward(const TileRewardTables<Table>* tables, PosOrNegSocialFeatureActions action, engine::Random& random)
    -> decltype(tables->UnaffectedRewards.TryGetRandomItem(random)) {
    if (!tables) return {};
    switch (action) {
        case PosOrNegSocialFeatureActions::None: return tables->UnaffectedRewards.TryGetRandomItem(random);
        case PosOrNegSocialFeatureActions::Negative: return tables->NegativeRewards.TryGetRandomItem(random);
        case PosOrNegSocialFeatureActions::Positive: return tables->PositiveRewards.TryGetRandomItem(random);
    }
    return {};
}

}  // namespace

auto IPosOrNegSocialFeatureRewards::GetRewards(int tileIndex, Action actionType, Action actionResult, engine::Random& random) const
    -> Items {
    if (actionType == Action::Positive) return TryGetRewards(tileIndex, Action::None, random).value_or(Items());
    const bool hasStolen = actionType == Action::Negative && actionResult == Action::Positive;
    return hasStolen ? TryGetRewards(tileIndex, Action::Positive, random).value_or(Items()) : Items();
}

auto PosOrNegSocialFeatureRewardsSO::TryGetRewards(int tileIndex, Action actionType, engine::Random& random) const -> std::optional<Items> {
    const auto bundle = DrawTileReward(m_rewards.Find(tileIndex), actionType, random);
    return bundle ? std::optional(bundle->Item()) : std::nullopt;
}

void PosOrNegSocialFeatureRewardsSO::Describe(engine::Fields& f) { f("Rewards", m_rewards); }

auto PosOrNegSocialFeatureRewardsJson::TryGetRewards(int tileIndex, Action actionType, engine::Random& random) const
    -> std::optional<Items> {
    const auto bundle = DrawTileReward(RewardsDict.Find(tileIndex), actionType, random);
    return bundle ? std::optional(bundle->Items()) : std::nullopt;
}

void PosOrNegSocialFeatureRewardsJson::Describe(engine::Fields& f) { f("RewardsDict", RewardsDict); }

}  // namespace social
