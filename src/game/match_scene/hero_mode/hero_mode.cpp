/*
 * Turns the moves left after a won match into specials, then sets these off and pays out their
 * score. The placement mode predicts a score, places specials over the targets it chose in
 * TryBegin, and hands over to the activation mode, which sets off one special after another until
 * the board yields no more. Both are driven by Update and talk to the flow states by messages.
 * They share the HeroModeService, which holds the pending reward, the reward and the score for
 * each cell. Scores are stored there without the multiplier, which is applied when they become a
 * reward.
 */
#include "game/match_scene/hero_mode/hero_mode.h"

#include "engine/base/enum_names.h"
#include "engine/base/numbers.h"
#include "game/match_scene/hero_mode/hero_mode_activation.h"
#include "game/match_scene/hero_mode/hero_mode_placement.h"
#include "game/match_scene/levels/distribution_disposition.h"
#include "game/match_scene/match_game_session_flow.h"
#include "kit/framework/flow/flow_service.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/spawning/regulator.h"
#include "match3/views/bridge/entity_view.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace match_scene {

using match3::IEntity;
using enum ZELKMatchGameSessionModeEnum;

namespace {

// Sends a message to the state on top, if that is a StateType and active; false otherwise.
template <class StateType>
bool TrySend(framework::FlowService& flowService, std::shared_ptr<const framework::IFlowMessage> message) {
    const auto state = engine::Maybe(dynamic_cast<StateType*>(flowService.Stack().Top().Get()));
    // A message that cannot be delivered is dropped, not queued. Callers in Update therefore try
    // again on later calls, and act on the result where it matters.
    if (!state || state->CurrentState() != framework::FlowStateFSMStateEnum::Active) return false;
    state->ReceiveMessage(std::move(message));
    return true;
}

template <class StateType>
bool TrySend(framework::FlowService& flowService, const char* message) {
    return TrySend<StateType>(flowService, std::make_shared<framework::StringFlowMessage>(message));
}

// Calls the method when the special goes off, which it does when it is activated or pressed.
template <class Mode>
void ListenFor(IEntity& special, Mode* mode, void (Mode::*method)(IEntity&)) {
    // A special that can be both activated and pressed gets two registrations, so the handlers
    // begin with StopListening to be called once per special.
    if (special.Activatable()) special.Activatable()->OnActivation.Add(mode, method);
    if (special.Pressable()) special.Pressable()->OnPressed.Add(mode, method);
}

template <class Mode>
void StopListening(IEntity& special, Mode* mode, void (Mode::*method)(IEntity&)) {
    // Mode and method have to be the same pair that was given to ListenFor.
    if (special.Activatable()) special.Activatable()->OnActivation.Remove(mode, method);
    if (special.Pressable()) special.Pressable()->OnPressed.Remove(mode, method);
}

// Valid() is asked first, since the lists of specials are kept from one update to the next and a
// piece may be gone by its turn.
bool CanGoOff(const IEntity& special) {
    return special.Valid() && special.Activatable() && special.Activatable()->Ready() && !special.Activatable()->IsActivated();
}

}  // namespace

MatchGameHeroModeBoostPlacementMode::MatchGameHeroModeBoostPlacementMode(match3::IMatchGameSession& session,
                                                                         account::HeroModeService& heroModeService,
                                                                         account::MatchGameManagerService& matchGameManagerService,
                                                                         framework::FlowService& flowService)
    : ZELKMatchGameSessionModeBase(HeroModeSpecialPlacement),
      m_heroModeService(heroModeService),
      m_flowService(flowService),
      m_preGameBoostPlacer(session, PreGameBoostEntityPlacerTypeEnum::HeroModeBoost) {
    matchGameManagerService.OnMatchResultEvent.Add(this, &MatchGameHeroModeBoostPlacementMode::OnMatchResult);
}

// The prediction is made only for a won match while hero mode is active. OnPlacementSkipped pays
// it out in place of the actual score.
void MatchGameHeroModeBoostPlacementMode::OnMatchResult(const MatchResultData& data) {
    if (data.outcome != MatchOutcome::Won || !m_heroModeService.IsActive()) return;
    m_predictedScore = CalculateScorePrediction();
    m_heroModeService.SetPredictedReward(m_predictedScore);
}

float MatchGameHeroModeBoostPlacementMode::CalculateScorePrediction() const {
    const account::HeroModeSettings& settings = m_heroModeService.Settings();
    const std::string type = m_preGameBoostPlacer.GetEntityTypeForPreGameBoost(settings.SpecialToSpawn);
    const int ofMoves = std::max(0, Session().Moves()) * m_heroModeService.GetScoreForSpecialType(type);
    // With 5 moves, 100 points per special, an initial score of 200 and a multiplier of 2, this
    // gives (200 + 5 * 100) * 2 = 1400. Negative moves count as none.
    return (m_heroModeService.GetInitialScore(Session().Grid()) + static_cast<float>(ofMoves)) * settings.SpecialSpawnedScoreMultiplier;
}

void MatchGameHeroModeBoostPlacementMode::OnActivation() {
    // A regulator of another kind is left as it is.
    if (auto* const regulator = dynamic_cast<match3::MGRSwitchable*>(&Session().DistributionRegulator())) {
        regulator->TrySetRegulatorWithKey(MatchGameDistributionDispositionUtils::k_switchableRegulatorKey_HeroMode);
    }
}

void MatchGameHeroModeBoostPlacementMode::Update() {
    // Hero mode is skipped when the service is not active, or when a settled board offers nothing
    // to show. The second reason applies only before the placement has begun, because placing
    // specials uses up what was there to show.
    if (!m_heroModeService.IsActive() || (!m_hasBegun && Session().GridHasSettled() && !HasAnythingToShow())) {
        TrySend<FSMatchGameSession>(m_flowService, std::make_shared<HeroModeSkipMessage>());
    } else if (!m_hasBegun) {
        if (Session().GridHasSettled()) {
            // Sent on each update until TryBegin sets m_hasBegun.
            TrySend<FSMatchGameSession>(m_flowService, std::make_shared<HeroModeBoostPlacementMessage>(*this));
        }
    } else if (m_finished && TrySend<FSHeroModeBoostPlacement>(m_flowService, FSHeroModeBoostPlacement::k_exit)) {
        m_heroModeService.IncreasePendingReward(m_actualScore);
        TrySetMode(HeroModeSpecialActivation);
    }
}

bool MatchGameHeroModeBoostPlacementMode::HasAnythingToShow() const {
    return Session().Moves() > 0 || m_heroModeService.GetLevelDifficultyScore() > 0 ||
           !m_heroModeService.LocateAllSpecialsOnBoard(Session().Grid()).empty();
}

bool MatchGameHeroModeBoostPlacementMode::TryBegin() {
    // exchange returns the old value, so only the first call gets past this line; later ones
    // return false and keep the targets and the score.
    if (std::exchange(m_hasBegun, true)) return false;
    DetermineTargetPositions();
    m_actualScore = m_heroModeService.GetInitialScore(Session().Grid());
    // Without moves there is nothing to place, and the placement counts as finished at once.
    m_finished = Session().Moves() <= 0;
    return true;
}

// Keeps cells rather than pieces, since a piece may have been replaced by the time its index comes
// up. GetTargetEntityAtIndex looks up what is there then.
void MatchGameHeroModeBoostPlacementMode::DetermineTargetPositions() {
    const int moves = std::max(0, Session().Moves());
    const PreGameBoostEntitySelector selector(Session().Grid());
    for (IEntity* target : selector.SelectEntities(static_cast<std::size_t>(moves))) {
        m_targetableEntityCoordinates.Add(target->Position().Coordinates());
    }
}

// When there are more moves than pieces, the later moves go to the same places again.
engine::Maybe<IEntity> MatchGameHeroModeBoostPlacementMode::GetTargetEntityAtIndex(int index) {
    if (m_targetableEntityCoordinates.empty()) return {};
    match3::IGrid& grid = Session().Grid();
    // With 4 cells, the indices 4 and 5 go to cells 0 and 1 again.
    const auto coordinates = m_targetableEntityCoordinates[static_cast<std::size_t>(index % m_targetableEntityCoordinates.Count())];
    const auto location = grid.TryGetLocation(coordinates);
    if (location) {
        for (const match3::IEntityUnit* unit : location->AllUnits()) {
            if (unit->Entity().Swapping()) return unit->Entity();  // the piece itself, and not the bunting that hangs over it
        }
    }
    // A cell without a piece that can swap gets a placeholder, so that there is something to
    // transform into the special.
    const auto placeholder = CreateOnGrid(grid, "Placeholder", coordinates);
    if (!placeholder) return {};
    if (placeholder->View()) placeholder->View()->Update();
    return placeholder;
}

void MatchGameHeroModeBoostPlacementMode::TryDeploySpecial(int index) {
    const auto target = GetTargetEntityAtIndex(index);
    const account::HeroModeSettings& settings = m_heroModeService.Settings();
    // Without a target, or if the transformation fails, the index is passed over and no score is
    // counted.
    const auto special = target ? m_preGameBoostPlacer.TryTransformEntityIntoPreGameBoost(*target, settings.SpecialToSpawn) : nullptr;
    if (!special) return;
    const int score = m_heroModeService.GetScoreForSpecialType(special->EntityType());
    // The cell's total grows with each special placed on it. For a score of 100 and a multiplier
    // of 1.5, the cell gains 100 and m_actualScore 150.
    m_heroModeService.CoordinatesTotalScore[special->Position().Coordinates()] += score;
    m_actualScore += settings.SpecialSpawnedScoreMultiplier * static_cast<float>(score);
    ListenFor(*special, this, &MatchGameHeroModeBoostPlacementMode::OnSpecialWentOff);
}

// Another special has hit this one before its turn, so its score counts at once.
void MatchGameHeroModeBoostPlacementMode::OnSpecialWentOff(IEntity& special) {
    StopListening(special, this, &MatchGameHeroModeBoostPlacementMode::OnSpecialWentOff);
    // Once another mode is in charge, that mode does the scoring, and this handler only
    // unregisters itself.
    if (Session().Mode().Get() != this) return;
    const match3::GridCoordinates cell = special.Position().Coordinates();
    const int* const ofCell = m_heroModeService.CoordinatesTotalScore.Find(cell);
    const int score = ofCell ? *ofCell : m_heroModeService.GetScoreForSpecialType(special.EntityType());
    // The cell's total is used up here, so that it is not given to another special found on that
    // cell later.
    m_heroModeService.CoordinatesTotalScore.Remove(cell);
    const float reward = m_heroModeService.Settings().SpecialSpawnedScoreMultiplier * static_cast<float>(score);
    // Update will add m_actualScore to the pending reward, so the part paid now has to leave it.
    // From 300, a reward of 100 is paid at once and 200 remains for later.
    m_actualScore -= reward;
    m_heroModeService.IncreasePendingReward(reward);
    m_heroModeService.IncreaseReward(reward);
}

void MatchGameHeroModeBoostPlacementMode::OnPlacementSkipped() {
    Session().SetMoves(0);
    // Pending is raised before the reward if it does not cover the prediction: with 100 pending
    // and 500 predicted, it is raised by 500 first.
    if (m_heroModeService.PendingReward() < m_predictedScore) m_heroModeService.IncreasePendingReward(m_predictedScore);
    m_heroModeService.IncreaseReward(m_predictedScore);
}

MatchGameHeroModeBoostActivationMode::MatchGameHeroModeBoostActivationMode(account::HeroModeService& heroModeService,
                                                                           framework::FlowService& flowService)
    : ZELKMatchGameSessionModeBase(HeroModeSpecialActivation), m_heroModeService(heroModeService), m_flowService(flowService) {
    heroModeService.OnRewardCeremonyComplete.Add(this, &MatchGameHeroModeBoostActivationMode::OnRewardCeremonyComplete);
}

// A special keeps the score of the cell on which it was placed, wherever it falls.
void MatchGameHeroModeBoostActivationMode::OnActivation() {
    for (IEntity* special : m_heroModeService.LocateAllSpecialsOnBoard(Session().Grid())) {
        const int* const ofCell = m_heroModeService.CoordinatesTotalScore.Find(special->Position().Coordinates());
        // A cell without a total, such as that of a special which was on the board before, falls
        // back to the score of its type.
        Await(*special, static_cast<float>(ofCell ? *ofCell : m_heroModeService.GetScoreForSpecialType(special->EntityType())));
    }
    // From here on scores belong to pieces, not cells, and the totals would be wrong for whatever
    // falls into those cells next.
    m_heroModeService.CoordinatesTotalScore.Clear();
}

// Takes the score without the multiplier and applies it here. The reward is stored under the
// piece's address, so OnUpdateScore finds it wherever the piece has moved.
void MatchGameHeroModeBoostActivationMode::Await(IEntity& special, float score) {
    m_specialsOnBoard.Add(&special);
    m_scores.Set(&special, m_heroModeService.Settings().SpecialSpawnedScoreMultiplier * score);
    ListenFor(special, this, &MatchGameHeroModeBoostActivationMode::OnUpdateScore);
}

void MatchGameHeroModeBoostActivationMode::Update() {
    // The end phase: exit messages go out on every update. The activation state is told to leave
    // only when the pending reward rounds to 0, so a remainder of 0.5 passes and 0.6 does not.
    if (!m_shouldActivateBoosts) {
        TrySend<FSHeroModeBoostPlacement>(m_flowService, FSHeroModeBoostPlacement::k_exit);
        if (engine::RoundHalfEven(m_heroModeService.PendingReward()) == 0) {
            TrySend<FSHeroModeBoostActivation>(m_flowService, FSHeroModeBoostActivation::k_exit);
        }
        return;
    }
    // At most one special is set off per update, so they go off in sequence.
    if (TrySetOffNext()) {
        m_messageSent =
            m_messageSent || TrySend<FSMatchGameSession>(m_flowService, std::make_shared<HeroModeBoostActivationMessage>(*this));
        return;
    }
    // New specials are looked for only after the pieces have come to rest and the scores on their
    // way have arrived.
    if (!Session().GridHasSettled() || m_areScoresInFlight) return;
    // The score of specials that could not go off, or were gone before.
    m_heroModeService.IncreaseReward(m_heroModeService.PendingReward());
    // Specials formed by the falling pieces start another round; if there are none, the next
    // update enters the end phase.
    m_shouldActivateBoosts = TryLocateNewSpecials();
}

bool MatchGameHeroModeBoostActivationMode::TrySetOffNext() {
    while (!m_specialsOnBoard.empty()) {
        IEntity& special = *m_specialsOnBoard.back();
        // Taken off the list before it is activated, because activation can call OnUpdateScore,
        // which changes the same list. Specials that cannot go off are dropped here, and their
        // share stays in the pending reward until Update pays it.
        m_specialsOnBoard.pop_back();
        if (CanGoOff(special) && special.Activatable()->TryActivate({})) return true;
    }
    return false;
}

bool MatchGameHeroModeBoostActivationMode::TryLocateNewSpecials() {
    const account::HeroModeSettings& settings = m_heroModeService.Settings();
    for (IEntity* special : m_heroModeService.LocateAllSpecialsOnBoard(Session().Grid())) {
        if (!CanGoOff(*special)) continue;
        if (settings.DisableRewardsOnSpecialsFormedByAutoMatches) {
            // With rewards disabled, the special is still set off but gets neither a score nor a
            // listener, so it earns nothing.
            m_specialsOnBoard.Add(special);
            continue;
        }
        const auto score = static_cast<float>(m_heroModeService.GetScoreForSpecialType(special->EntityType()));
        // The pending reward grows by the multiplied score, while Await gets the plain one and
        // multiplies it itself.
        m_heroModeService.IncreasePendingReward(settings.SpecialSpawnedScoreMultiplier * score);
        Await(*special, score);
    }
    return !m_specialsOnBoard.empty();
}

void MatchGameHeroModeBoostActivationMode::OnUpdateScore(IEntity& special) {
    StopListening(special, this, &MatchGameHeroModeBoostActivationMode::OnUpdateScore);
    // A special hit by another before its turn leaves the list here, so it is not tried again.
    m_specialsOnBoard.Remove(&special);
    const float* const score = m_scores.Find(&special);
    if (!score || *score <= 0) return;
    // With no one listening to show the score, it is paid directly.
    if (OnSpecialActivated.IsEmpty()) {
        m_heroModeService.IncreaseReward(*score);
        return;
    }
    // Set before the event is raised, so that handlers already find it set; Update holds back the
    // next round while it is.
    m_areScoresInFlight = true;
    OnSpecialActivated(special, *score);
}

void MatchGameHeroModeBoostActivationMode::OnActivationSkipped() {
    // Skipping pays whatever is still pending in one sum, without waiting for the remaining
    // specials.
    m_heroModeService.IncreaseReward(m_heroModeService.PendingReward());
    TrySetMode(WaitForHerald);
}

}  // namespace match_scene
