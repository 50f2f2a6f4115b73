#include "game/world_ui/shards/shard_atlas_overrides.h"

#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "game/rewards/ceremonies/reward_chest.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/events/shard.h"

namespace world_ui {

static const engine::Registered<ShardInventoryAtlasOverride> s_shardInventoryAtlasOverride;
static const engine::Registered<RewardCardDeckInventoryAtlasOverride> s_rewardCardDeckInventoryAtlasOverride;

void ShardInventoryAtlasOverride::Describe(engine::Fields& f) { f("MainAtlas", m_mainAtlas); }

std::shared_ptr<engine::Sprite> ShardInventoryAtlasOverride::TryGetSprite(const inventory::ItemBase& item) {
    const auto* const shard = dynamic_cast<const events::Shard*>(&item);
    return shard ? m_mainAtlas->TryGet(events::ShardSpriteKey::GetBlueprintSpriteKey(*shard)).value_or(nullptr) : nullptr;
}

void RewardCardDeckInventoryAtlasOverride::Describe(engine::Fields& f) { f("FallbackSprite", m_fallbackSprite); }

std::shared_ptr<engine::Sprite> RewardCardDeckInventoryAtlasOverride::TryGetSprite(const inventory::ItemBase& item) {
    const auto* const pouch = dynamic_cast<const account::RewardCardsRewardItem*>(&item);
    if (!pouch || !m_cas) return {};
    const auto skin = rewards::RewardChestSkinProvider(*m_cas).TryGetSkinSpriteAtlas(pouch->DeckName());
    return skin ? skin->TryGet("Icon").value_or(m_fallbackSprite) : m_fallbackSprite;
}

}  // namespace world_ui
