#include "game/rewards/ceremonies/reward_collection_ceremony.h"

#include "engine/scene/scene_object.h"
#include "game/rewards/streams/iinventory_stream_service.h"
#include "rules/account/game_account.h"

namespace rewards {

engine::Routine RewardCollectionCeremony::Play(engine::List<engine::Ref<engine::SceneObject>> startPositions,
                                               account::RewardHandler::Items rewards,
                                               engine::Maybe<const CurrencyStreamSettingsProvider> settings) {
    const std::shared_ptr<account::GameAccount> account = m_gameAccountService.ActiveAccount();
    for (std::size_t i = 0; i < std::min(rewards.size(), startPositions.size()); ++i) {
        const auto* const item = dynamic_cast<const account::IInventoryItem*>(rewards[i].get());
        if (item && startPositions[i]) {
            m_streams.TryAddInventoryStream(*startPositions[i], *item, settings, {this, &RewardCollectionCeremony::OnUnitArrived});
        }
    }
    while (m_streams.NumberActiveStreamSequences() > 0) co_yield engine::k_nextFrame;

    for (const inventory::ItemPtr& reward : rewards) {
        const auto* const item = dynamic_cast<const account::IInventoryItem*>(reward.get());
        if (!item) continue;
        const auto heldBack = account->DeferredInventory().TryGetDeferredTransaction(m_deferredInventoryContext, item->InventoryType());
        if (heldBack) heldBack->DeductAll();
    }
}

void RewardCollectionCeremony::OnUnitArrived(account::InventoryTypeEnum type, int amount) {
    OnReachedDestination(type, amount);
    const auto heldBack = m_gameAccountService.Account().DeferredInventory().TryGetDeferredTransaction(m_deferredInventoryContext, type);
    if (heldBack) heldBack->Deduct(amount);
}

}  // namespace rewards
