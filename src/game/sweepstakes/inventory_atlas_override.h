#pragma once

#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"

namespace sweepstakes {

// Makes tickets, wherever they are shown, look as the running event has them.
class SweepStakesInventoryAtlasOverride : public engine::Living, public rewards::IInventoryItemSpriteAtlasOverride {
public:
    explicit SweepStakesInventoryAtlasOverride(SweepStakesEventProvider& eventProvider) : m_eventProvider(eventProvider) {}

    using IInventoryItemSpriteAtlasOverride::TryGetSprite;
    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override {
        const auto event = item.ItemName() == "SweepStakeCurrency" ? m_eventProvider.TryGetActiveCachedCompositeEvent() : nullptr;
        return event && event->TryGetComponentProxy() ? event->TryGetComponentProxy()->TryGetTokenImage() : nullptr;
    }

private:
    SweepStakesEventProvider& m_eventProvider;
};

}  // namespace sweepstakes
