/*
 * Makes a session's input and its regulator when the engine asks for them, and passes the engine's
 * questions and news on to the scene; where the scene has set nothing, a default answers.
 */
#include "game/match_scene/match_game_session_adapter.h"

#include "game/match_scene/board_pointers.h"
#include "game/match_scene/levels/distribution_disposition.h"

namespace match_scene {

match3::IMatchGameSessionInput& MatchGameSessionAdapter::CreateInput() {
    auto& pointers = Match().New<BoardPointers>(m_projectionCamera);
    auto& interactive = Match().New<match3::MGSIInteractive>(Match().New<match3::MouseSimulatedTouchGridInput>(pointers));
    auto& autoplay = Match().New<match3::MGSIHighestPriorityMoveAutoplay>();
    autoplay.SetMinimumTimeBetweenPickingMoves(0.5f);
    // The order gives the index: 0 is the player, 1 the autoplayer, matching k_autoPlayInputIndex.
    auto& input = Match().New<match3::MGSISwitchable>(std::vector<match3::IMatchGameSessionInput*>{&interactive, &autoplay});
    // The flag is read just once here, so changing it later doesn't by itself switch an input
    // already made.
    input.SetActiveInputIndex(s_UseAutoPlayInput ? 1 : 0);
    return input;
}

void MatchGameSessionAdapter::SetDistributionDisposition(account::GameAccount& account,
                                                         const MatchGameDistributionDispositionSpecification& inGame,
                                                         const MatchGameDistributionDispositionSpecification& heroMode) {
    m_account = account;
    m_inGameDistributionDispositionSpecification = inGame;
    m_heroModeDistributionDispositionSpecification = heroMode;
}

match3::IMatchGameRegulator& MatchGameSessionAdapter::CreateDistributionDispositionRegulator(match3::IMatchGameSession& session) {
    // The three members are set together, so an account means that both specifications can be
    // dereferenced below.
    if (!m_account) return LevelSessionAdapter::CreateDistributionDispositionRegulator(session);
    return MatchGameDistributionDispositionUtils::CreateRegulator(Match(), session, Level(), *m_account,
                                                                  *m_inGameDistributionDispositionSpecification,
                                                                  *m_heroModeDistributionDispositionSpecification);
}

match3::NumberVector2 MatchGameSessionAdapter::GetPositionFor(const match3::IObjectiveData& objective) {
    // Calling an empty std::function would throw, so without a listener a default position is
    // returned.
    if (!OnGetPositionForObjective) return {};
    return OnGetPositionForObjective(objective);
}

void MatchGameSessionAdapter::DisableInGameBoostOverlay() {
    // The base class does its part first; listeners hear of it afterwards.
    LevelSessionAdapter::DisableInGameBoostOverlay();
    OnInGameBoostsOverlayDisabled.Raise();
}

}  // namespace match_scene
