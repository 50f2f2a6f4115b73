#include "game/account/account_preparation.h"

#include "engine/base/undo.h"
#include "game/framework/game_transition_service.h"
#include "rules/account/game_account_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/config/game_configuration_service.h"
#include "rules/experiments/game_experiments_service.h"

namespace account {

// The experiments decide which variant of the game the player gets; what follows them goes by that.
void AccountPreparation::Prepare() {
    const engine::Undo prepared([this] { PreparedEvent.RaiseEach("A listener to the prepared account"); });  // whatever fails
    m_experiments.Init();
    m_experiments.ApplyExperiments();
    GameAccount& account = m_accounts.Account();
    account.OnConfigurationRefreshed(m_configuration);
    m_tutorial.Init();
    account.CreateFixedFTUESequences(m_tutorial.GetSettings());
}

void AccountPreparation::SetLevelsBeforeBoard() {
    constexpr auto k_key = framework::NextSceneProvider::k_diversionsKey;
    GameAccount& account = m_accounts.Account();
    if (!account.Ints().TryGetValue(k_key))
        account.Ints().Set(k_key, m_configuration.Ints().GetValue(config::GameConfigurationIntEnum::StartingMatchGameDiversions));
}

void AccountPreparation::BeginNewGame() {
    m_accounts.LoadOrCreateAccount();
    Prepare();
    SetLevelsBeforeBoard();
    m_accounts.Account().RequestSave(true, false);
}

}  // namespace account
