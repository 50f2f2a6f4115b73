#pragma once

#include <memory>
#include <string>

#include "engine/base/ref.h"
#include "game/rewards/streams/iinventory_stream_service.h"
#include "game/rewards/streams/single_inventory_reward_ceremony_sequence.h"
#include "kit/presentation/currency_stream/currency_stream_service.h"

namespace events {
class EventCurrencyItem;
}

namespace rewards {

class InventoryItemSpriteAtlas;
class ShardBackgroundSpriteAtlas;

class CurrencyStreamSettingsProvider;
class IInventoryStreamDestinationProvider;

// The icons that fly, by the type of stream: the name of an inventory type, or "EventCurrency". A type without icons never flies.
class InventoryStreamServiceMono : public presentation::BaseCurrencyStreamServiceMono<std::string> {
public:
    engine::Shared<InventoryItemSpriteAtlas> InventoryAtlas, SweepStakesItemAtlas;
    engine::Shared<ShardBackgroundSpriteAtlas> ShardBackgroundAtlas;
    engine::Shared<rewards::CurrencyStreamSettingsProvider> DefaultSettings;

    void Describe(engine::Fields& f) override;
};

// Lets what the player has won fly to the place in the HUD that counts it. When a function returns false, nothing flies, and the
// caller counts the reward itself.
class InventoryStreamService : public presentation::CurrencyStreamService<std::string, SingleInventoryRewardCeremonySequence>,
                               public IInventoryStreamService {
public:
    static constexpr const char* k_eventCurrencyStreamType = "EventCurrency";
    // Hears the type and the amount of each installment that lands.
    using OnLanded = engine::Listener<account::InventoryTypeEnum, int>;

    InventoryStreamService(const InventoryStreamServiceMono& mono, hud::WorldHUDService& hud);

    // The settings for screens without any of their own.
    const rewards::CurrencyStreamSettingsProvider& CurrencyStreamSettingsProvider() const { return *m_defaultSettings; }

    // Lets an item fly from a point of the overlay canvases to wherever the provider says: mostly the HUD's view.
    bool TryAddInventoryStream(const glm::vec3& start, const account::IInventoryItem& item,
                               IInventoryStreamDestinationProvider& destinations, const rewards::CurrencyStreamSettingsProvider& settings,
                               const OnLanded& onLanded);
    // Lets an item fly to the HUD. Without settings, by the default ones.
    bool TryAddInventoryStream(engine::SceneObject& from, const account::IInventoryItem& item,
                               engine::Maybe<const rewards::CurrencyStreamSettingsProvider> settings, const OnLanded& onLanded) override;
    // Lets an event's tokens fly to its medallion, which takes in its new progress with each landing.
    bool TryAddEventCurrencyStream(const glm::vec3& start, const events::EventCurrencyItem& item,
                                   const rewards::CurrencyStreamSettingsProvider& settings, const OnLanded& onLanded);

    // Gives the icons of a stream the item's picture. Streams that were made by Request need this.
    void SetSprites(presentation::CurrencyStreamSequence& stream, const account::IInventoryItem& item) const;

    int NumberActiveStreamSequences() const override { return CurrencyStreamService::NumberActiveStreamSequences(); }

private:
    engine::Maybe<SingleInventoryRewardCeremonySequence> TryAddStream(const glm::vec3& start, const std::string& streamType,
                                                                      const account::IInventoryItem& item,
                                                                      presentation::ICeremonyStreamDestination& destination,
                                                                      const rewards::CurrencyStreamSettingsProvider& settings);

    hud::WorldHUDService& m_worldHudService;
    const engine::Shared<const InventoryItemSpriteAtlas> m_spriteAtlas;
    const engine::Shared<const InventoryItemSpriteAtlas> m_sweepStakesItemSpriteAtlas;
    const engine::Shared<const ShardBackgroundSpriteAtlas> m_shardBackgroundSpriteAtlas;
    const engine::Shared<const rewards::CurrencyStreamSettingsProvider> m_defaultSettings;
};

}  // namespace rewards
