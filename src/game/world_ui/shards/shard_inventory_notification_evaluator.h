#pragma once

#include "kit/framework/widgets/notifications.h"
#include "rules/account/game_account_provider.h"
#include "rules/account/shards/shard_system_service.h"

namespace world_ui {

// Counts for the badge of the shards' tab: the full sets that wait to be claimed.
class ShardInventoryNotificationEvaluator : public engine::Living, public framework::INotificationEvaluator {
public:
    ShardInventoryNotificationEvaluator(account::GameAccountProvider& accounts, account::ShardSystemService& shardSystemService);

    int GetPendingNotificationsCount() const override { return m_shardSystemService.TotalClaimableCount(); }

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);
    void OnShardAdded(const events::Shard& shard, account::CurrencyChangeReason, const std::string&) { OnShardsChanged(shard); }
    void OnShardsChanged(const events::Shard&) { NotificationsCountChanged.Raise(GetPendingNotificationsCount()); }

    const account::ShardSystemService& m_shardSystemService;
};

}  // namespace world_ui
