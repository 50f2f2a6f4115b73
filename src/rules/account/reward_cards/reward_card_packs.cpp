#include "rules/account/reward_cards/reward_card_packs.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace account {

namespace {

const engine::Registered<RewardCardPack> s_rewardCardPack;
const engine::Registered<RewardCardPackCollection> s_rewardCardPackCollection;
const engine::Registered<WeightedRewardCardPackCollection> s_weightedRewardCardPackCollection;

template <class Card>
RewardCards SharedCopiesOf(const engine::List<Card>& cards) {
    RewardCards copies;
    for (const Card& card : cards) copies.Add(std::make_shared<Card>(card));
    return copies;
}

}  // namespace

bool RewardCardPackQueries::ContainsShard(const IRewardCard& card, const events::ShardKey& key) {
    const auto shard = std::dynamic_pointer_cast<events::Shard>(card.Item());
    return shard && shard->Key() == key;
}

bool RewardCardPackQueries::ContainsShard(const IRewardCardPack& pack, const events::ShardKey& key) {
    const auto hasIt = [&key](const IRewardCardCollection* collection) {
        return std::ranges::any_of(collection->ConstantCards(), [&key](const auto& card) { return ContainsShard(*card, key); });
    };
    return hasIt(&pack) || std::ranges::any_of(pack.TokenPacks(), hasIt);
}

void RewardCard::Describe(engine::Fields& f) { f("Name", m_name)("Item", m_item); }

void TokenRewardCard::Describe(engine::Fields& f) { f("Name", m_name)("TokenShards", m_tokenShards); }

RewardCards TokenRewardCardPack::ConstantCards() const { return SharedCopiesOf(m_constantCards); }

void TokenRewardCardPack::Describe(engine::Fields& f) { f("Name", m_name)("ConstantCards", m_constantCards); }

RewardCards RewardCardPack::ConstantCards() const { return SharedCopiesOf(m_constantCards); }

engine::List<const IRewardCardCollection*> RewardCardPack::TokenPacks() const {
    engine::List<const IRewardCardCollection*> packs;
    for (const TokenRewardCardPack& pack : m_tokenPacks) packs.Add(&pack);
    return packs;
}

void RewardCardPack::Describe(engine::Fields& f) {
    f("DrawCount", DrawCount)("Size", Size)("ConstantCards", m_constantCards)("TokenPacks", m_tokenPacks)("UniqueTokenCount",
                                                                                                          m_uniqueTokenCount);
}

std::shared_ptr<const RewardCardPack> RewardCardPackCollection::TryGetPack(std::string_view name) const {
    const auto found = std::ranges::find_if(m_rewardCardPacks, [name](const auto& pack) { return pack && pack->Name() == name; });
    return found == m_rewardCardPacks.end() ? nullptr : *found;
}

void RewardCardPackCollection::Describe(engine::Fields& f) { f("RewardCardPacks", m_rewardCardPacks); }

std::shared_ptr<const RewardCardPack> WeightedRewardCardPackCollection::TryGetPack(std::string_view name) const {
    for (const auto& entry : WeightedPacks.Items()) {
        if (entry.Item() && entry.Item()->Name() == name) return entry.Item();
    }
    return nullptr;
}

std::optional<int> WeightedRewardCardPackCollection::TryGetItemWithIgnoredIndices(const engine::List<int>& ignoredIndices,
                                                                                  engine::Random& random) const {
    foundation::WeightedItemCollection<foundation::BaseWeightedItem<int>> places;
    for (int place = 0; place < WeightedPacks.Items().Count(); ++place) {
        const auto& entry = WeightedPacks.Items()[place];
        if (entry.Item() && entry.Weight() > 0 && !ignoredIndices.Contains(place)) places.AddItem({place, entry.Weight()});
    }
    const auto drawn = places.TryGetRandomItem(random);
    return drawn ? std::optional(drawn->Item()) : std::nullopt;
}

void WeightedRewardCardPackCollection::Describe(engine::Fields& f) { f("WeightedPacks", WeightedPacks); }

}  // namespace account
