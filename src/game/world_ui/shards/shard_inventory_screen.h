#pragma once

#include "game/hud/tab_page.h"
#include "rules/events/shard.h"

namespace world_ui {

class FVShardInventory;

// The tab in which the player sees their shards, and turns whole sets in.
class FSShardInventory : public framework::Screen<hud::FSTabScreen, class FMShardInventory, FVShardInventory> {
public:
    static constexpr const char* k_allShardsButtonPressed = "AllShardsButtonPressed";
    static constexpr const char* k_tokensButtonPressed = "TokensButtonPressed";
    static constexpr const char* k_blueprintsButtonPressed = "BlueprintsButtonPressed";
    static constexpr const char* k_infoMessage = "Info";

    explicit FSShardInventory(world::WorldSceneServices& services);

    // Keeps a message from a popup above this screen, for when it is active again.
    void SetPendingMessage(std::shared_ptr<const IFlowMessage> message) { m_pendingMessageFromChildState = std::move(message); }
    // Opens the ceremony for an item that has been credited already.
    void PushRewardFlowState(inventory::ItemPtr item);

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "player_choice"; }
    void StateEntry_Attaching() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    std::optional<events::Shard> TryGetShard(const events::ShardKey& key) const;
    bool TryProcess(const IFlowMessage& message);
    bool TryProcessShardClaimMessage(const events::ShardKey& shardKey);
    bool TryProcessShardInfoMessage(const events::ShardKey& shardKey);
    bool TryLeaveFor(engine::Maybe<FlowState> eventScreen);
    void ReleaseRedeemedAmounts();

    std::shared_ptr<const IFlowMessage> m_pendingMessageFromChildState;
};

}  // namespace world_ui
