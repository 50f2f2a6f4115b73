#pragma once

#include "kit/foundation/account/account_service.h"
#include "rules/account/facets/game_account_inventory.h"
#include "rules/account/game_account_provider.h"

namespace events {
class Shard;
}

namespace board {

// Notes what the player has gained since the board began. The biasing of dice and cards compares it with the board's targets.
class BoardGameStatsInventoryListener : public engine::Living {
public:
    explicit BoardGameStatsInventoryListener(account::GameAccountProvider& gameAccountService);

private:
    using Info = account::CurrencyTransactionInfo;

    void OnGameAccountChanged(account::GameAccount& account);
    void OnInventoryChanged(account::InventoryTypeEnum type, std::int64_t quantity, std::int64_t delta, const Info& info);
    void OnTimedInventoryChanged(account::InventoryTypeEnum type, std::int64_t secondsBefore, std::int64_t delta, const Info& info);
    void OnShardAdded(const events::Shard& shard, account::CurrencyChangeReason reason, const std::string& context);

    account::GameAccountProvider& m_gameAccountService;
    std::weak_ptr<account::GameAccount> m_watchedAccount;
};

}  // namespace board
