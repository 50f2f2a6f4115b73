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

    // Prepares the active account; the caller saves it. A new game gets its tutorial only when its beginning is settled.
    void Prepare();
    engine::Listeners<> PreparedEvent;
    // Decides what a new game begins with: the first quantities, the tutorial, and how many levels come before the board. Call it last
    // of all: until the game is entered, the backend's experiments may still arrive. A game that has begun keeps its quantities and its
    // levels before the board; its tutorial may still follow an experiment that arrives later.
    void SettleBeginning();
    // Goes back to the game as it is saved on the device, if there is one, and has the tutorial begin with it.
    void Reload();
    // Begins and saves a new game on a device whose saved game has been deleted.
    void BeginNewGame();

private:
    void PrepareTutorial();

    GameAccountService& m_accounts;
    experiments::GameExperimentsService& m_experiments;
    const config::GameConfigurationService& m_configuration;
    config::FTUESettingsProviderService& m_tutorial;
};

}  // namespace account
