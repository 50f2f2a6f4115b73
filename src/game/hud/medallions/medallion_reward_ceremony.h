#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "game/events/core/medallion_contracts.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "rules/account/game_account_provider.h"
#include "rules/events/event_items.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class InventoryStreamService;
class RewardUIElementMono;
}  // namespace rewards

namespace hud {

class WorldHUDService;

// Something that a level brought for the medallions of one type.
struct IMedallionCeremonyItem {
    explicit IMedallionCeremonyItem(events::MedallionCeremonyType type) : CeremonyType(type) {}
    virtual ~IMedallionCeremonyItem() = default;

    const events::MedallionCeremonyType CeremonyType;
};

// Progress in an event, for that event's medallion.
struct MedallionCeremonyEventItem : IMedallionCeremonyItem {
    MedallionCeremonyEventItem(events::IEventMedallionCeremonyHandler& handler,
                               std::shared_ptr<const events::EventCurrencyItem> currencyItem)
        : IMedallionCeremonyItem(handler.MedallionCeremonyType()),
          EventMedallionCeremonyHandler(handler),
          CurrencyItem(std::move(currencyItem)) {}

    const engine::Ref<events::IEventMedallionCeremonyHandler> EventMedallionCeremonyHandler;
    const std::shared_ptr<const events::EventCurrencyItem> CurrencyItem;
};

// Things that are held back since the level, for a feature's medallion.
struct MedallionCeremonyInventoryItem : IMedallionCeremonyItem {
    MedallionCeremonyInventoryItem(events::MedallionCeremonyType type, account::InventoryTypeEnum inventoryType, int quantity)
        : IMedallionCeremonyItem(type), InventoryType(inventoryType), Quantity(quantity) {}

    const account::InventoryTypeEnum InventoryType;
    const int Quantity;
};

using MedallionCeremonyItems = engine::List<std::shared_ptr<const IMedallionCeremonyItem>>;

class GenericMedallionRewardCeremonySettings : public engine::Asset {
public:
    rewards::BaseCurrencyStreamSettings TweenSettings;
    float MedallionStaggerDelay = 0;  // in seconds, from one item to the next
    float EventCollectionNumberLingerTime = 0;

    void Describe(engine::Fields& f) override;
};

// The icons that show how much was won, before it flies.
class GenericMedallionRewardCeremonyMono : public engine::Component {
public:
    engine::Shared<GenericMedallionRewardCeremonySettings> FlowStateSettings;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;

    void ResetAllRewards();
    // An icon that is free; none when all are shown.
    engine::Maybe<rewards::RewardUIElementMono> TryGetAvailableRewardElement() const;

    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<rewards::RewardUIElementMono>> m_rewardMonos;
};

// Shows after a won level what it brought for the events: that appears beside their medallions and flies in, one event after the other.
class GenericMedallionRewardCeremony {
public:
    GenericMedallionRewardCeremony(GenericMedallionRewardCeremonyMono& mono, rewards::InventoryStreamService& inventoryStreamService,
                                   WorldHUDService& worldHUDService, account::GameAccountProvider& gameAccountService);
    ~GenericMedallionRewardCeremony();

    void PlayCeremony(const MedallionCeremonyItems& items);
    // Ends the ceremony. Icons that fly already go on, as they belong to the streams.
    void Stop();
    void Update();
    bool IsPlaying() const { return m_isPlaying; }

    // Whether the last ceremony had an item without a medallion.
    bool FailedToPlayCeremony() const { return m_failedToPlayCeremony; }
    void SetFailedToPlayCeremony(bool hasFailed) { m_failedToPlayCeremony = hasFailed; }

private:
    class Collection;

    const engine::Ref<GenericMedallionRewardCeremonyMono> m_mono;
    rewards::InventoryStreamService& m_inventoryStreamService;
    WorldHUDService& m_worldHUDService;
    account::GameAccountProvider& m_gameAccountService;

    std::vector<std::unique_ptr<Collection>> m_collectionSequences;  // all are kept until the last icon has landed
    bool m_isPlaying = false;
    bool m_failedToPlayCeremony = false;
};

}  // namespace hud
