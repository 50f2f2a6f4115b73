#pragma once

#include "engine/base/listeners.h"
#include "kit/framework/services/service.h"

namespace config {
class FTUESettingsProviderService;
class GameConfigurationService;
}  // namespace config

namespace experiments {
class GameExperimentsService;
}

namespace account {

class GameAccountService;

// Makes the active account ready to be played, whenever another one has become active: at the start, when the player has chosen
// another saved game, and for a new player.
class AccountPreparation : public framework::IService {
public:
    AccountPreparation(GameAccountService& accounts, experiments::GameExperimentsService& experiments,
                       const config::GameConfigurationService& configuration, config::FTUESettingsProviderService& tutorial)
        : m_accounts(accounts), m_experiments(experiments), m_configuration(configuration), m_tutorial(tutorial) {}

    // Prepares the active account; the caller saves it.
    void Prepare();
    engine::Listeners<> PreparedEvent;
    // Decides how many levels a new player sees before the board. Call it once for each account, and last of all: until the game is
    // entered, an experiment may still change their number.
    void SetLevelsBeforeBoard();
    // Begins a new game on a device that holds none any more, and saves it.
    void BeginNewGame();

private:
    GameAccountService& m_accounts;
    experiments::GameExperimentsService& m_experiments;
    const config::GameConfigurationService& m_configuration;
    config::FTUESettingsProviderService& m_tutorial;
};

}  // namespace account
