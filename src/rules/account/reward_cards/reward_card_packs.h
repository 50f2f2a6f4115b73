#pragma once

#include "engine/assets/asset.h"
#include "kit/foundation/utils/weighted_item_collection.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/events/shard.h"

// What decks of reward cards are built from. Live events bring packs of their own; the classes here are the board's files.
namespace account {

using RewardCards = IRewardCardDeckService::Cards;

class IRewardCardCollection {
public:
    virtual ~IRewardCardCollection() = default;
    virtual std::string Name() const = 0;
    virtual RewardCards ConstantCards() const = 0;
};

// A deck holds all its constant cards, and those of its token packs that the player still needs.
class IRewardCardPack : public IRewardCardCollection {
public:
    virtual engine::List<const IRewardCardCollection*> TokenPacks() const = 0;
    // How many figures the player collects at a time.
    virtual int UniqueTokenCount() const = 0;
};

using RewardCardPackPtr = std::shared_ptr<const IRewardCardPack>;

struct RewardCardPackQueries {
    static bool ContainsShard(const IRewardCard& card, const events::ShardKey& key);
    static bool ContainsShard(const IRewardCardPack& pack, const events::ShardKey& key);
};

class RewardCard : public engine::Described, public IRewardCard {
public:
    explicit RewardCard(std::string name = {}, inventory::ItemPtr item = {}) : m_name(std::move(name)), m_item(std::move(item)) {}

    std::string Name() const override { return m_name; }
    inventory::ItemPtr Item() const override { return m_item; }
    void Describe(engine::Fields& f) override;

private:
    std::string m_name;
    inventory::ItemPtr m_item;
};

class TokenRewardCard : public engine::Described, public IRewardCard {
public:
    std::string Name() const override { return m_name; }
    inventory::ItemPtr Item() const override { return std::make_shared<events::Shard>(m_tokenShards); }
    void Describe(engine::Fields& f) override;

private:
    std::string m_name;
    events::Shard m_tokenShards;
};

// The cards of one figure.
class TokenRewardCardPack : public IRewardCardCollection {
public:
    std::string Name() const override { return m_name; }
    RewardCards ConstantCards() const override;
    void Describe(engine::Fields& f);

private:
    std::string m_name;
    engine::List<TokenRewardCard> m_constantCards;
};

// A pack in a file of its own, whose name its decks bear.
class RewardCardPack : public engine::Asset, public IRewardCardPack {
public:
    int DrawCount = 1;  // the cards in one pouch
    RewardCardPackSize Size = RewardCardPackSize::None;

    std::string Name() const override { return Asset::Name(); }
    RewardCards ConstantCards() const override;
    engine::List<const IRewardCardCollection*> TokenPacks() const override;
    int UniqueTokenCount() const override { return m_uniqueTokenCount; }
    void Describe(engine::Fields& f) override;

private:
    engine::List<RewardCard> m_constantCards;
    engine::List<TokenRewardCardPack> m_tokenPacks;
    int m_uniqueTokenCount = 3;
};

class RewardCardPackCollection : public engine::Asset {
public:
    std::shared_ptr<const RewardCardPack> TryGetPack(std::string_view name) const;
    void Describe(engine::Fields& f) override;

private:
    engine::List<std::shared_ptr<RewardCardPack>> m_rewardCardPacks;
};

class WeightedRewardCardPackCollection : public engine::Asset {
public:
    foundation::WeightedItemCollection<foundation::BaseWeightedItem<engine::Shared<RewardCardPack>>> WeightedPacks;

    std::shared_ptr<const RewardCardPack> TryGetPack(std::string_view name) const;
    // The index of a pack drawn by weight from all but those given; none when no other has a weight.
    std::optional<int> TryGetItemWithIgnoredIndices(const engine::List<int>& ignoredIndices, engine::Random& random) const;
    void Describe(engine::Fields& f) override;
};

}  // namespace account
