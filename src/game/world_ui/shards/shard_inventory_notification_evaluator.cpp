#include "game/world_ui/shards/shard_inventory_notification_evaluator.h"

#include "rules/account/game_account.h"

namespace world_ui {

ShardInventoryNotificationEvaluator::ShardInventoryNotificationEvaluator(account::GameAccountProvider& accounts,
                                                                         account::ShardSystemService& shardSystemService)
    : m_shardSystemService(shardSystemService) {
    accounts.ActiveGameAccountChanged.Add(this, &ShardInventoryNotificationEvaluator::OnActiveGameAccountChanged);
    shardSystemService.ShardRedemptionHandler().ShardRedeemed.Add(this, &ShardInventoryNotificationEvaluator::OnShardsChanged);
}

void ShardInventoryNotificationEvaluator::OnActiveGameAccountChanged(account::GameAccount& account) {
    auto& shardAdded = account.ShardsSystem().ShardAdded;
    shardAdded.Remove(this, &ShardInventoryNotificationEvaluator::OnShardAdded);
    shardAdded.Add(this, &ShardInventoryNotificationEvaluator::OnShardAdded);
}

}  // namespace world_ui
