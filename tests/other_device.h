#pragma once

#include "rules/account/game_account.h"
#include "stand_ins/server/server.h"

// Turns the game that was just sent into one that the player's other device has saved since.
inline void SaveOnOtherDevice(stand_ins::Server& server, account::GameAccount& account) {
    server.Db().Run("UPDATE player_states SET data = replace(data, ?, 'TheOtherDevices_123456789'), tag = 'other'",
                    {account.ClientSaveTag().Tag().value()});
}
