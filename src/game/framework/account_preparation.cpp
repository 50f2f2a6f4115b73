#include "game/framework/account_preparation.h"

#include "engine/base/undo.h"
#include "game/framework/game_transition_service.h"
#include "rules/account/game_account_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/config/game_configuration_service.h"
#include "rules/experiments/game_experiments_service.h"

namespace account {

// The experiments are applied first: they decide which variant of the game the player gets, and the other steps go by that.
void AccountPreparation::Prepare() {
    engine::Guarded("Experiments", [this] {
        m_experiments.Init();
        m_experiments.ApplyExperiments();
    });
    if (m_accounts.Account().Inventory().InitialValuesSet()) PrepareTutorial();
}

void AccountPreparation::PrepareTutorial() {
    // PreparedEvent is raised at the end of this function, whatever fails in it.
    const engine::Undo prepared([this] { PreparedEvent.RaiseEach("A listener to the prepared account"); });
    m_tutorial.Init();
    m_accounts.Account().CreateFixedFTUESequences(m_tutorial.GetSettings());
}

void AccountPreparation::SettleBeginning() {
    GameAccount& account = m_accounts.Account();
    if (!account.Inventory().InitialValuesSet()) {
        account.OnConfigurationRefreshed(m_configuration);
        engine::Guarded("The tutorial", [this] { PrepareTutorial(); });
    }
    constexpr auto k_levelsKey = framework::NextSceneProvider::k_diversionsKey;
    if (!account.Ints().TryGetValue(k_levelsKey))
        account.Ints().Set(k_levelsKey, m_configuration.Ints().GetValue(config::GameConfigurationIntEnum::StartingMatchGameDiversions));
}

void AccountPreparation::Reload() {
    if (m_accounts.TryLoadAccountLocal()) PreparedEvent();
}

void AccountPreparation::BeginNewGame() {
    m_accounts.LoadOrCreateAccount();
    Prepare();
    SettleBeginning();
    m_accounts.Account().SaveOnDevice();
}

}  // namespace account
