#include "rules/events/shard.h"

#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace events {

static const engine::Registered<Shard> s_shard;

static constexpr std::string_view k_timedShardPrefix = "Infinite_";

std::string ShardKey::ToString() const { return fmt::format("{} x {}", RewardID, Value); }

bool Shard::TryConsume(int count) {
    if (m_count < count) return false;
    m_count -= count;
    return true;
}

std::string Shard::ToString() const { return fmt::format("{}, {} x {}", engine::EnumName(m_shardType), m_key.ToString(), m_count); }

void Shard::Describe(engine::Fields& f) {
    f("ShardType", m_shardType, engine::FieldStyle::ByName)("ShardKey", m_key)("Count", m_count);
    f("Theme", m_theme, engine::FieldStyle::OmitNull);
}

bool TimedInventoryItemShard::IsTimedInventoryItem(const Shard& shard) { return shard.Key().RewardID.starts_with(k_timedShardPrefix); }

std::optional<std::string> TimedInventoryItemShard::TryGetInventoryItemType(const Shard& shard) {
    if (shard.ShardType() != ShardTypeEnum::InventoryItem || !shard.Key().IsDefined()) return std::nullopt;
    return shard.Key().RewardID.substr(IsTimedInventoryItem(shard) ? k_timedShardPrefix.size() : 0);
}

std::string ShardSpriteKey::GetSpriteKey(const Shard& shard) {
    if (shard.ItemName() == "Infinite_Lives") return "InfiniteLives";
    return TimedInventoryItemShard::TryGetInventoryItemType(shard).value_or(shard.ItemName());
}

}  // namespace events

void engine::DataForm<events::ShardKey>::Read(events::ShardKey& target, const Value& from, DataReader& reader) {
    struct Members {
        events::ShardKey& key;
        void Describe(Fields& f) { f("RewardID", key.RewardID)("Value", key.Value); }
    };
    target = {};
    if (from.IsNull()) return;
    Members members{target};
    DataForm<Members>::Read(members, from, reader);
    if (target.Value == 0) target.Value = 1;
}

engine::Value engine::DataForm<events::ShardKey>::Write(const events::ShardKey& source, FieldStyle) {
    return Value::Object{{"RewardID", source.RewardID}, {"Value", source.Value}};
}
