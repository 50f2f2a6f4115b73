#include "game/rewards/streams/inventory_stream_service.h"

#include "engine/base/enum_names.h"
#include "engine/data/type_registry.h"
#include "game/events/core/medallion_contracts.h"
#include "game/hud/world_hud.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "rules/events/end_of_content_event.h"
#include "rules/events/event_items.h"

namespace rewards {

namespace {

const engine::Registered<InventoryStreamServiceMono> s_inventoryStreamServiceMono;

constexpr int k_itemImageTag = 0;
constexpr int k_shardBackgroundImageTag = 1;

}  // namespace

void InventoryStreamServiceMono::Describe(engine::Fields& f) {
    BaseCurrencyStreamServiceMono::Describe(f);
    f("InventoryAtlas", InventoryAtlas)("SweepStakesItemAtlas", SweepStakesItemAtlas)("ShardBackgroundSpriteAtlas", ShardBackgroundAtlas);
    f("CurrencyStreamSettingsProvider", DefaultSettings);
}

InventoryStreamService::InventoryStreamService(const InventoryStreamServiceMono& mono, hud::WorldHUDService& hud)
    : CurrencyStreamService(mono),
      m_worldHudService(hud),
      m_spriteAtlas(mono.InventoryAtlas),
      m_sweepStakesItemSpriteAtlas(mono.SweepStakesItemAtlas),
      m_shardBackgroundSpriteAtlas(mono.ShardBackgroundAtlas),
      m_defaultSettings(mono.DefaultSettings) {}

bool InventoryStreamService::TryAddInventoryStream(const glm::vec3& start, const account::IInventoryItem& item,
                                                   IInventoryStreamDestinationProvider& destinations,
                                                   const rewards::CurrencyStreamSettingsProvider& settings, const OnLanded& onLanded) {
    const auto destination = destinations.TryGetInventoryStreamDestination(item);
    if (!destination) return false;
    const auto stream = TryAddStream(start, std::string(engine::EnumName(item.InventoryType())), item, *destination, settings);
    if (stream) stream->ReachedDestination.Add(onLanded);
    return static_cast<bool>(stream);
}

bool InventoryStreamService::TryAddInventoryStream(engine::SceneObject& from, const account::IInventoryItem& item,
                                                   engine::Maybe<const rewards::CurrencyStreamSettingsProvider> settings,
                                                   const OnLanded& onLanded) {
    return TryAddInventoryStream(from.Position(), item, m_worldHudService.View(), settings ? *settings : *m_defaultSettings, onLanded);
}

bool InventoryStreamService::TryAddEventCurrencyStream(const glm::vec3& start, const events::EventCurrencyItem& item,
                                                       const rewards::CurrencyStreamSettingsProvider& settings, const OnLanded& onLanded) {
    if (!item.Event()) return false;
    const auto medallion = m_worldHudService.View().MedallionViews().TryGetMedallionCeremonyStreamDestination(item.Event()->Id());
    const auto stream = medallion ? TryAddStream(start, k_eventCurrencyStreamType, item, *medallion, settings) : nullptr;
    if (!stream) return false;
    stream->ReachedDestination.Add(onLanded);
    if (auto* handler = dynamic_cast<events::IEventCurrencyProgressChangeMessageHandler*>(item.Event().Get())) {
        stream->ConsumeProgressOf(*handler);
    }
    return true;
}

engine::Maybe<SingleInventoryRewardCeremonySequence> InventoryStreamService::TryAddStream(
    const glm::vec3& start, const std::string& streamType, const account::IInventoryItem& item,
    presentation::ICeremonyStreamDestination& destination, const rewards::CurrencyStreamSettingsProvider& settings) {
    const BaseCurrencyStreamSettings& flight = settings.Get(streamType);
    const int count = flight.IconCountFor(item.Amount());
    if (count < 1) return {};

    engine::SceneObject& target = destination.StreamDestinationPosition();
    const auto stream = Request(streamType, target, count, flight.DelayBetweenItems, flight.BuildTweens(count, start, target));
    if (!stream) return {};
    stream->Init(m_worldHudService, item, count, destination);
    SetSprites(*stream, item);
    return stream;
}

void InventoryStreamService::SetSprites(presentation::CurrencyStreamSequence& stream, const account::IInventoryItem& item) const {
    const auto& atlas = dynamic_cast<const account::SweepStakeStickerItem*>(&item) ? m_sweepStakesItemSpriteAtlas : m_spriteAtlas;
    if (const auto sprite = atlas->TryGetSpriteForItem(dynamic_cast<const inventory::ItemBase*>(&item)))
        stream.SetSprite(sprite, k_itemImageTag);
    if (const auto* shard = dynamic_cast<const events::Shard*>(&item)) {
        stream.SetSprite(m_shardBackgroundSpriteAtlas->GetSprite(shard), k_shardBackgroundImageTag);
    }
}

}  // namespace rewards
