#include "game/world_ui/shards/shard_inventory_screen.h"

#include "game/hud/medallions/medallion_input.h"
#include "game/hud/world_hud_utils.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/world_ui/shards/shard_info_popup.h"
#include "game/world_ui/shards/shard_introductions.h"
#include "game/world_ui/shards/shard_inventory_view.h"
#include "game/world_ui/shards/token_collect_popup.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"

namespace world_ui {

FSShardInventory::FSShardInventory(world::WorldSceneServices& services) : Screen(services, hud::WorldHUDUtils::k_shardInventoryBtn) {}

void FSShardInventory::StateEntry_Attaching() {
    m_services.accountService->Account().ShardsSystem().ClearRecordedShardCountChangesHistory();
    hud::FSTabScreen::StateEntry_Attaching();
}

void FSShardInventory::StateEntry_Active() {
    hud::FSTabScreen::StateEntry_Active();
    ReleaseRedeemedAmounts();
}

void FSShardInventory::StateUpdate_Active() {
    if (m_pendingMessageFromChildState) ReceiveMessage(std::exchange(m_pendingMessageFromChildState, nullptr));
    hud::FSTabScreen::StateUpdate_Active();
}

world::FSWorldBase::ProcessResult FSShardInventory::ProcessMessage(const IFlowMessage& message) {
    if (TryProcess(message)) return ProcessResult::OK_ActionedExclusive;
    const std::string text = message.AsString();
    if (text == k_allShardsButtonPressed) View()->ShowAll();
    if (text == k_tokensButtonPressed) View()->ShowOnlyTokens();
    if (text == k_blueprintsButtonPressed) View()->ShowOnlyBlueprints();
    return hud::FSTabScreen::ProcessMessage(message);
}

bool FSShardInventory::TryProcess(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (const auto* const press = dynamic_cast<const hud::FIEventMedallion::EventMedallionPressedMessage*>(&message))
        return TryLeaveFor(press->TryCreateNextFlowState(m_services));
    if (const auto* const tile = dynamic_cast<const ShardInteractionFlowMessage*>(&message)) {
        if (text == ShardInteractionFlowMessage::k_shardClaimMessage) return TryProcessShardClaimMessage(tile->ShardKey);
        if (text == ShardInteractionFlowMessage::k_shardInfoRequestMessage) return TryProcessShardInfoMessage(tile->ShardKey);
    }
    if (text == ShardInteractionFlowMessage::k_shardLockedMessage) {
        View()->ShowLockedTileToolTip();
    } else if (text == k_infoMessage) {
        Stack()->Push(NewState<FSShardsHowToPopup>());
    } else {
        return false;
    }
    return true;
}

std::optional<events::Shard> FSShardInventory::TryGetShard(const events::ShardKey& key) const {
    const auto& account = m_services.accountService->ActiveAccount();
    const auto shard = account ? account->ShardsSystem().ShardInventory().TryGetShard(key) : nullptr;
    return shard ? std::optional(*shard) : std::nullopt;
}

bool FSShardInventory::TryProcessShardClaimMessage(const events::ShardKey& shardKey) {
    const auto shard = TryGetShard(shardKey);
    if (!shard) return false;
    account::ShardRedemptionHandler& redemption = m_services.shardsService->ShardRedemptionHandler();
    if (shard->ShardType() == events::ShardTypeEnum::Consumable) {
        if (!redemption.TryRedeemSingle(shardKey)) return TryProcessShardInfoMessage(shardKey);
        Stack()->Push(NewState<FSTokenCollectPopup>(*shard));
        return true;
    }
    const int sets = redemption.RedeemAllAvailable(shardKey);
    ReleaseRedeemedAmounts();
    View()->OnShardClaimed(*TryGetShard(shardKey), sets);
    return sets > 0;
}

bool FSShardInventory::TryProcessShardInfoMessage(const events::ShardKey& shardKey) {
    const auto shard = TryGetShard(shardKey);
    if (shard) Stack()->Push(NewState<FSShardInventoryShardInfo>(*shard, *this));
    return shard.has_value();
}

bool FSShardInventory::TryLeaveFor(engine::Maybe<FlowState> eventScreen) {
    if (!eventScreen) return false;
    View()->SetIgnoreSharedUIDismissal(true);
    View()->SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
    Stack()->Swap(*eventScreen);
    return true;
}

// Has the counters show the amounts that were held back, as nothing flies to them from this screen.
void FSShardInventory::ReleaseRedeemedAmounts() {
    m_services.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(
        account::ShardRedemptionHandler::Context.DeferredInventoryContext);
}

void FSShardInventory::PushRewardFlowState(inventory::ItemPtr item) {
    auto builder = rewards::RewardFlowStateBuilder::Create(m_services, account::ShardRedemptionHandler::Context, {std::move(item)});
    Stack()->Push(builder.RequireTapToClaim(true).HandlesInventoryRewarding(false).Build());
}

}  // namespace world_ui
