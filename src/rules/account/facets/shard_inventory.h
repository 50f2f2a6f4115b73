#pragma once

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "rules/account/account_parts.h"
#include "rules/events/shard.h"

namespace account {

// The shards that the player holds, a stack of each kind.
class ShardInventory {
public:
    using ShardMap = engine::OrderedMap<events::ShardKey, events::Shard>;

    const ShardMap& Shards() const { return m_shards; }
    // The stack itself. It may move when another kind is added, so don't keep it.
    engine::Maybe<events::Shard> TryGetShard(const events::ShardKey& key) { return m_shards.Find(key); }
    int GetShardsCount(const events::ShardKey& key) const;

    void AddShard(const events::Shard& shard);
    // Takes shards from a stack, which goes when it is empty. When there are not as many, it is false, and nothing changes.
    bool TryConsumeShards(const events::ShardKey& key, int count);

    // The number of shards without those whose arrival the player is yet to be shown. What is yet to be shown is not saved.
    int GetDeferredShardsCount(const events::ShardKey& key) const;
    void DeductFromChangeHistoryRecord(const events::ShardKey& key, int count);
    void ClearChangeHistory() { m_deferredShardChanges.Clear(); }

    void ListBelongings(Belongings& belongings) const;
    void Describe(engine::Fields& f);

private:
    ShardMap m_shards;
    engine::OrderedMap<events::ShardKey, int> m_deferredShardChanges;
};

// The account's way to the player's shards, which tells of every arrival.
class GameAccountShardsSystem {
public:
    explicit GameAccountShardsSystem(account::ShardInventory& shardInventory) : m_shardInventory(shardInventory) {}

    // Listeners hear the shard, why it came, and the context of the deferred inventory.
    engine::Listeners<const events::Shard&, CurrencyChangeReason, const std::string&> ShardAdded;

    account::ShardInventory& ShardInventory() const { return m_shardInventory; }
    void AddShard(const events::Shard& shard, CurrencyChangeReason reason, const std::string& context);
    void ClearRecordedShardCountChangesHistory() { m_shardInventory.ClearChangeHistory(); }

private:
    account::ShardInventory& m_shardInventory;
};

// Copies the list, its shards too: granting a shard may lower its count, which must not change a settings asset.
engine::List<inventory::ItemPtr> CopyShards(engine::List<inventory::ItemPtr> items);

}  // namespace account
