#include "match_scene/match_game_session_service.h"

#include <limits>

#include "account/game_account_service.h"
#include "account/match_game_manager_service.h"
#include "match3/core/grid.h"
#include "match_scene/hero_mode.h"
#include "match_scene/match_game_observer.h"
#include "match_scene/match_game_session_adapter.h"

namespace match_scene {

using Mode = ZELKMatchGameSessionModeEnum;

MatchGameSessionService::MatchGameSessionService(match3::MatchLife& match, MatchGameSessionAdapter& adapter,
                                                 const match_scene::LevelParameters& levelParameters, const Services& services)
    : m_match(match),
      m_adapter(adapter),
      m_levelParameters(levelParameters),
      m_services(services),
      m_session(
          match.New<match3::MatchGameSession>(match, adapter, nullptr, match3::RNG(match.Random().Int(std::numeric_limits<int>::max())))) {
    m_session.SetConfiguration(match3::MatchGameConfiguration(match3::MatchGameConfiguration::k_Fix2266));
    m_session.AddCommandFilter(m_services.matchGameManagerService.CommandFilterList);
}

void MatchGameSessionService::Initialise() {
    m_session.Initialise();
    m_session.Grid().requestPlacePreGameBoosts = !m_levelParameters.activePreGameBoosts.empty();
    AddModes();
    m_sessionFrames = -1;
}

void MatchGameSessionService::AddModes() {
    m_session.TryAddMode(m_match.New<MatchGameWaitForHeraldMode>(), true);
    m_session.TryAddMode(m_match.New<MatchGameWaitForFTUEMode>(m_services.matchGameManagerService), false);
    m_session.TryAddMode(m_match.New<MatchGameSessionOpenPlayMode>(m_services.matchGameHintService), false);
    m_session.TryAddMode(m_match.New<MatchGameInGameBoostPlacementMode>(), false);
    m_session.TryAddMode(m_match.New<MatchGameShuffleMode>(), false);
    m_session.TryAddMode(m_match.New<MatchGameHeroModeBoostPlacementMode>(m_session, m_services.heroModeService,
                                                                          m_services.matchGameManagerService, m_services.flowService),
                         false);
    m_session.TryAddMode(m_match.New<MatchGameHeroModeBoostActivationMode>(m_services.heroModeService, m_services.flowService), false);
}

bool MatchGameSessionService::IsActiveMode(Mode mode) const {
    const auto* const active = dynamic_cast<const ZELKMatchGameSessionModeBase*>(m_session.Mode().Get());
    return active && active->IsSessionMode(mode);
}

void MatchGameSessionService::Update() {
    if (!m_sessionFrames) return;
    // The counters stand in their places when the HUD has been through one frame.
    if ((*m_sessionFrames)++ == 0) m_session.OnUIReady();
    m_session.Update(m_match.Time().Delta() * m_timeScale);
}

void MatchGameSessionService::OnMatchEnded(MatchOutcome outcome) {
    m_services.matchGameManagerService.OnMatchResult({outcome, m_levelParameters.difficulty});
    m_services.postMatchGameObservationReactor.CollectAndBankEventProgress();
    m_services.gameAccountService.RequestSaveOnActiveAccount(true, false);
}

}  // namespace match_scene
