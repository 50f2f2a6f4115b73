#pragma once

#include "account/game_account_facets.h"
#include "account/game_account_inventory.h"
#include "foundation/account/account_service.h"
#include "foundation/account/game_account_base.h"

namespace account {

// All that is saved of a player.
class GameAccountData : public foundation::BaseData {};

// A player's whole progress. Each facet reads and writes its own part of the data.
class GameAccount : public foundation::BaseGameAccount<GameAccountData> {
public:
    using BaseGameAccount::BaseGameAccount;

    GameAccountInventory& Inventory() { return m_inventory; }
    GameAccountDeferredInventory& DeferredInventory() { return m_deferredInventory; }
    account::MatchGameProgress& MatchGameProgress() { return m_matchGameProgress; }
    GameAccountPlayerProfile& PlayerProfile() { return m_playerProfile; }
    GameAccountPlayerToken& PlayerToken() { return m_playerToken; }

private:
    GameAccountInventory m_inventory{*this};
    GameAccountDeferredInventory m_deferredInventory{m_inventory};
    account::MatchGameProgress m_matchGameProgress{*this};
    GameAccountPlayerProfile m_playerProfile{*this};
    GameAccountPlayerToken m_playerToken{*this};
};

// Knows the active account and tells when another one takes its place.
using GameAccountProvider = foundation::AccountService<GameAccount>;

}  // namespace account
