#include "game/match_scene/boosts/boost_placement_modes.h"

#include "match3/core/grid/grid.h"
#include "rules/account/game_account_service.h"
#include "rules/inventory/play_on_service.h"

namespace match_scene {

using account::PreGameBoostType;

MatchGameBoostPlacementModeBase::MatchGameBoostPlacementModeBase(ZELKMatchGameSessionModeEnum mode, match3::IMatchGameSession& session,
                                                                 bool& isRequested)
    : ZELKMatchGameSessionModeBase(mode),
      m_isRequested(isRequested),
      m_preGameBoostPlacer(session, PreGameBoostEntityPlacerTypeEnum::PreGameBoost),
      m_preGameBoostSelector(session.Grid()) {}

bool MatchGameBoostPlacementModeBase::CanActivate() {
    const std::size_t count = SelectedPreGameBoosts().size();
    if (count == 0 || !m_isRequested || !Session().GridHasSettled()) return false;
    const bool hasBoardChanged = Session().Time() - Session().SecondsSinceGridActivity() > m_failureTime;
    return hasBoardChanged && m_preGameBoostSelector.TrySelectEntities(count);
}

void MatchGameBoostPlacementModeBase::OnActivation() {
    m_entitiesToPlacePreGameBoostsOnto = *m_preGameBoostSelector.TrySelectEntities(SelectedPreGameBoosts().size());
    m_placementTime = Session().Time() + k_timeBetweenPlacement;
}

void MatchGameBoostPlacementModeBase::Update() {
    if (m_entitiesToPlacePreGameBoostsOnto.empty()) {
        GoToNextMode();
        return;
    }
    if (Session().Time() - m_placementTime <= k_timeBetweenPlacement) return;
    m_placementTime = Session().Time();
    if (!TryPlaceNextBoost()) {
        m_failureTime = Session().Time();
        m_entitiesToPlacePreGameBoostsOnto.clear();
    }
    if (SelectedPreGameBoosts().empty()) m_isRequested = false;
}

bool MatchGameBoostPlacementModeBase::TryPlaceNextBoost() {
    const PreGameBoostType type = SelectedPreGameBoosts().front();
    match3::IEntity& entity = *m_entitiesToPlacePreGameBoostsOnto.front();
    m_entitiesToPlacePreGameBoostsOnto.RemoveAt(0);
    if (!m_preGameBoostPlacer.TryTransformEntityIntoPreGameBoost(entity, type)) return false;
    SelectedPreGameBoosts().RemoveAt(0);
    OnPlaced(type);
    return true;
}

MatchGamePreGameBoostPlacementMode::MatchGamePreGameBoostPlacementMode(match3::IMatchGameSession& session,
                                                                       engine::List<PreGameBoostType> boosts,
                                                                       account::GameAccountService& gameAccountService)
    : MatchGameBoostPlacementModeBase(ZELKMatchGameSessionModeEnum::PreGameBoostPlacement, session,
                                      session.Grid().requestPlacePreGameBoosts),
      m_selectedPreGameBoosts(std::move(boosts)),
      m_gameAccountService(gameAccountService) {}

void MatchGamePreGameBoostPlacementMode::OnPlaced(PreGameBoostType type) {
    using enum account::CurrentMatchGameLevelStatsEnum;
    auto& statistics = m_gameAccountService.Account().CurrentMatchLevelStatsCounter();
    statistics.IncrementStat(BoostsUsed);
    switch (type) {
        case PreGameBoostType::PreGameBoostLineBomb: statistics.IncrementStat(PreGameBoostLineBombsUsed); return;
        case PreGameBoostType::PreGameBoostAreaBomb: statistics.IncrementStat(PreGameBoostAreaBombUsed); return;
        case PreGameBoostType::PreGameBoostColourBomb: statistics.IncrementStat(PreGameBoostColourBombUsed); return;
        case PreGameBoostType::PreGameBoostTargetBomb: return;  // the use of target bombs isn't counted
    }
}

MatchGamePlayOnBoostPlacementMode::MatchGamePlayOnBoostPlacementMode(match3::IMatchGameSession& session,
                                                                     inventory::PlayOnService& playOnService)
    : MatchGameBoostPlacementModeBase(ZELKMatchGameSessionModeEnum::PlayOnBoostPlacement, session, session.Grid().requestPlacePlayOnBoosts),
      m_playOnService(playOnService) {
    m_playOnService.CachedBoosts.clear();
}

engine::List<PreGameBoostType>& MatchGamePlayOnBoostPlacementMode::SelectedPreGameBoosts() { return m_playOnService.CachedBoosts; }

}  // namespace match_scene
