#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "rules/events/shard.h"

namespace account {

// The shards that the player holds, a stack of each kind.
class ShardInventory {
public:
    using ShardMap = engine::OrderedMap<events::ShardKey, events::Shard>;

    const ShardMap& Shards() const { return m_shards; }
    // The stack itself, until the next kind is added.
    engine::Maybe<events::Shard> TryGetShard(const events::ShardKey& key) { return m_shards.Find(key); }
    int GetShardsCount(const events::ShardKey& key) const;

    void AddShard(const events::Shard& shard);
    // False, and nothing changes, when there are not as many. An empty stack goes.
    bool TryConsumeShards(const events::ShardKey& key, int count);

    // As many as the player has seen arrive. What is still to be shown is not saved.
    int GetDeferredShardsCount(const events::ShardKey& key) const;
    void DeductFromChangeHistoryRecord(const events::ShardKey& key, int count);
    void ClearChangeHistory() { m_deferredShardChanges.Clear(); }

    void Describe(engine::Fields& f);

private:
    ShardMap m_shards;
    engine::OrderedMap<events::ShardKey, int> m_deferredShardChanges;
};

// The account's way to them, which tells of every arrival.
class GameAccountShardsSystem {
public:
    explicit GameAccountShardsSystem(account::ShardInventory& shardInventory) : m_shardInventory(shardInventory) {}

    // With the context of the deferred inventory.
    engine::Listeners<const events::Shard&, CurrencyChangeReason, const std::string&> ShardAdded;

    account::ShardInventory& ShardInventory() const { return m_shardInventory; }
    void AddShard(const events::Shard& shard, CurrencyChangeReason reason, const std::string& context);
    void ClearRecordedShardCountChangesHistory() { m_shardInventory.ClearChangeHistory(); }

private:
    account::ShardInventory& m_shardInventory;
};

// The list with shards of its own. Granting a shard may lower its count, so those of a settings asset are copied first.
engine::List<inventory::ItemPtr> CopyShards(engine::List<inventory::ItemPtr> items);

}  // namespace account
