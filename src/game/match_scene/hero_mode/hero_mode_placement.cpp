/*
 * Plays the part of the finale in which the moves that are left fly to the board and become
 * specials. The view runs one routine that launches a trail for each move, and each trail is a
 * routine of its own that tells the placement mode when it arrives. When all have ended and the
 * player has had time to look, the mode is told that placement is complete. An exit message leads
 * on to the activation state, a skip straight to the won popup.
 */
#include "game/match_scene/hero_mode/hero_mode_placement.h"

#include "engine/app/engine.h"
#include "engine/base/undo.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/scene/template.h"
#include "game/match_scene/hero_mode/hero_mode.h"
#include "game/match_scene/hero_mode/hero_mode_activation.h"
#include "game/match_scene/popups/level_won_popup.h"
#include "kit/presentation/audio/audio_data.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/board_space.h"
#include "rules/account/progress/hero_mode_service.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

static const engine::Registered<FMHeroModeBoostPlacement> s_placement;

void FSHeroModeBoostPlacement::StateFirstEntry_Active() { m_services.heroModeService->OnHeroModeStateActiveEntered(); }

void FSHeroModeBoostPlacement::OnViewProvided() {
    FSMatchBase::OnViewProvided();
    if (const auto view = View()) view->SetPlacementMode(m_heroModeBoostPlacementMode);
}

IFlowMessage::ProcessResult FSHeroModeBoostPlacement::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != k_exit && text != k_skip) return FSMatchBase::ProcessMessage(message);
    if (std::exchange(m_isLeaving, true)) return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    // Only a skip reports hero mode as completed here; after an exit the finale goes on, and the
    // activation state reports it.
    if (text == k_exit) {
        Stack()->Swap(NewState<FSHeroModeBoostActivation>());
    } else {
        Skip();
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FSHeroModeBoostPlacement::Skip() {
    m_heroModeBoostPlacementMode.OnPlacementSkipped();
    m_services.heroModeService->OnHeroModeCompleted();
    Stack()->Swap(NewState<FSLevelWonPopup>());
}

void FMHeroModeBoostPlacement::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("BoostSpawnTrailEffect", BoostSpawnTrailEffect)("TrailNotes", TrailNotes);
    f("BoostParent", BoostParent)("MovesCounterTransform", MovesCounterTransform);
    f("TravelDuration", TravelDuration)("DelayBetweenBoostPlacements", DelayBetweenBoostPlacements);
    f("DestroyTrailEffectDelay", DestroyTrailEffectDelay)("SpecialsIdleOnBoardDuration", SpecialsIdleOnBoardDuration);
}

std::unique_ptr<framework::FlowView> FMHeroModeBoostPlacement::CreateFlowView() {
    return std::make_unique<FVHeroModeBoostPlacement>(*this);
}

FVHeroModeBoostPlacement::PreferencesList FVHeroModeBoostPlacement::SharedUIPrefs() const {
    return {{Objectives, 2, true}, {MatchBottomBar, 2, false}};
}

void FVHeroModeBoostPlacement::StateFirstEntry_Interactive() {
    if (m_mono.TrailNotes) m_mono.TrailNotes->SetSequentialClipIndex(0);
    m_ceremony = DeployAllSpecials();
}

// The ceremony advances only here, by one step in each interactive frame, and the trails are
// stepped from within it.
void FVHeroModeBoostPlacement::StateUpdate_Interactive() {
    m_ceremony.Step();
    FVMatchBase::StateUpdate_Interactive();
}

void FVHeroModeBoostPlacement::StateEntry_Dismissing() {
    // Dropping the routine also drops the trails it holds, and their clean-up destroys effects
    // that are still in flight.
    m_ceremony = {};
    FVMatchBase::StateEntry_Dismissing();
}

engine::Routine FVHeroModeBoostPlacement::DeployAllSpecials() {
    // Read once, before the first launch, because each launch lowers Moves. Read anew in the loop,
    // 5 moves would end after 3 launches, when only 2 are left. With 0 moves the loop is passed
    // over and only the idle time remains.
    const int count = std::max(0, m_services->sessionService->Session().Moves());
    engine::List<engine::Routine> trails;
    float sinceLast = 0;
    for (bool areFlying = false; areFlying || trails.Count() < count;) {
        // Launches at most one trail in a frame, and the first waits as well. The time starts
        // again from 0, so with a delay of 0.1 s and frames of 0.04 s a trail leaves on each third
        // frame, 0.12 s apart.
        if (trails.Count() < count && (sinceLast += FrameTime()) >= m_mono.DelayBetweenBoostPlacements) {
            trails.push_back(DeploySpecial(trails.Count()));
            sinceLast = 0;
        }
        areFlying = false;
        // The |= steps every trail; a short-circuiting || would stop at the first one still flying
        // and freeze the others.
        for (engine::Routine& trail : trails) areFlying |= trail.Step();
        co_yield engine::k_nextFrame;
    }
    for (float idle = 0; idle < m_mono.SpecialsIdleOnBoardDuration; idle += FrameTime()) co_yield engine::k_nextFrame;
    m_isComplete = true;
    m_heroModeBoostPlacementMode->OnPlacementCompleted();
}

// Spends one move and sends its trail to the piece with the same index in the mode's list of
// targets.
engine::Routine FVHeroModeBoostPlacement::DeploySpecial(int index) {
    match3::IMatchGameSession& session = m_services->sessionService->Session();
    // Comes before the search for a target, so the move is used up even when no piece is left for
    // it.
    session.SetMoves(session.Moves() - 1);
    const auto target = m_heroModeBoostPlacementMode->GetTargetEntityAtIndex(index);
    if (!target) co_return;

    const engine::Ref trail = m_services->stage->Create(*m_mono.BoostSpawnTrailEffect, m_mono.BoostParent.Get());
    // Runs however the routine ends, at its last line or when it is dropped halfway. It is
    // declared after the trail, so it is destroyed first and can still use the reference.
    const engine::Undo destroy([&trail] {
        if (trail) trail->Destroy();
    });
    const glm::vec3 start = MovesCounterBeforeTheBoard();
    // Taken once at launch, with the depth of the start, so the trail flies at a constant depth
    // and does not follow a piece that moves.
    const glm::vec3 destination(match3::BoardToScene(target->Position().Centre()), start.z);
    trail->SetPosition(start);
    // A TravelDuration of 0 skips the loop, so the division never meets a 0.
    for (float elapsed = 0; elapsed < m_mono.TravelDuration;) {
        co_yield engine::k_nextFrame;
        elapsed += FrameTime();
        trail->SetPosition(glm::mix(start, destination, std::min(1.f, elapsed / m_mono.TravelDuration)));
    }
    co_yield engine::k_nextFrame;
    m_heroModeBoostPlacementMode->TryDeploySpecial(index);
    // The trail lingers after the special is placed. Its routine still counts as flying, so the
    // ceremony waits for this too.
    for (float elapsed = 0; elapsed < m_mono.DestroyTrailEffectDelay; elapsed += FrameTime()) co_yield engine::k_nextFrame;
}

glm::vec3 FVHeroModeBoostPlacement::MovesCounterBeforeTheBoard() const {
    const engine::Camera& camera = *engine::Camera::Main(*m_services->stage);
    // Passing through the screen drops the counter's own depth: the result is a world point that
    // appears at the same place on the screen.
    return camera.ScreenToWorld(glm::vec2(camera.WorldToScreen(m_mono.MovesCounterTransform.GetFirst()->Position())));
}

float FVHeroModeBoostPlacement::FrameTime() const { return m_services->stage->GetEngine().Time().Delta(); }

}  // namespace match_scene
