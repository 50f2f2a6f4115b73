/*
 * Plays the part of the finale in which the specials go off. The state connects its view to the
 * session's activation mode, and the view turns each score it hears of into particles that fly to
 * the hero mode progress bar. A score is added to the service's reward only when its particle
 * lands, and once none is left in flight the view reports the ceremony as complete. An exit or
 * skip message ends the state and puts the won popup in its place.
 */
#include "game/match_scene/hero_mode/hero_mode_activation.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/scene/template.h"
#include "game/match_scene/hero_mode/hero_mode.h"
#include "game/match_scene/hud/match_hud.h"
#include "game/match_scene/popups/level_won_popup.h"
#include "kit/foundation/scene/camera_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/board_space.h"
#include "match3/core/grid/grid.h"
#include "rules/account/progress/hero_mode_service.h"

namespace match_scene {

using framework::IFlowMessage;
using match3::EntityMovementUtils;
using enum framework::MatchHUDTypes;

static const engine::Registered<FMHeroModeBoostActivation> s_activation;

// The session must already run the activation mode when this state is made: for another mode the
// cast yields null, and OnViewProvided dereferences the result.
FSHeroModeBoostActivation::FSHeroModeBoostActivation(MatchGameSceneServices& services)
    : Screen(services),
      m_matchGameHeroModeBoostActivationMode(
          dynamic_cast<MatchGameHeroModeBoostActivationMode*>(services.sessionService->Session().Mode().Get())) {}

void FSHeroModeBoostActivation::OnViewProvided() {
    FSMatchBase::OnViewProvided();
    const auto view = View();
    if (view) view->Init(*m_matchGameHeroModeBoostActivationMode, m_services.sessionService->Session().Grid());
}

IFlowMessage::ProcessResult FSHeroModeBoostActivation::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != k_exit && text != k_skip) return FSMatchBase::ProcessMessage(message);
    // The first exit or skip marks the state as leaving. A repeat, or a skip right after an exit,
    // is swallowed here, so the steps below run only once.
    if (std::exchange(m_isLeaving, true)) return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    // A skip can leave particles in the air, and the view reports completion only when the last
    // has landed, so the state reports it instead.
    if (text == k_skip) {
        m_matchGameHeroModeBoostActivationMode->OnActivationSkipped();
        m_services.heroModeService->OnRewardCeremonyComplete();
    }
    m_services.heroModeService->OnHeroModeCompleted();
    Stack()->Swap(NewState<FSLevelWonPopup>());
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

void FMHeroModeBoostActivation::Describe(engine::Fields& f) {
    FMMatchBase::Describe(f);
    f("ScoreParticlePrefab", ScoreParticlePrefab)("ParticleParent", ParticleParent)("TravelRate", TravelRate);
    f("ParticleSpawnDelay", ParticleSpawnDelay)("ParticleSpawnTravelDelay", ParticleSpawnTravelDelay);
    f("TravelEaseFunction", TravelEaseFunction)("CurveControl1", CurveControl1)("CurveControl2", CurveControl2);
    f("FlipCurveDependingOnBoardPos", FlipCurveDependingOnBoardPos)("MaxParticlesPerSpecial", MaxParticlesPerSpecial);
}

std::unique_ptr<framework::FlowView> FMHeroModeBoostActivation::CreateFlowView() {
    return std::make_unique<FVHeroModeBoostActivation>(*this);
}

FVHeroModeBoostActivation::PreferencesList FVHeroModeBoostActivation::SharedUIPrefs() const {
    return {{Objectives, 2, true}, {MatchBottomBar, 2, false}};
}

void FVHeroModeBoostActivation::Init(MatchGameHeroModeBoostActivationMode& mode, const match3::IGrid& grid) {
    // Integer division: a board 9 wide gives 4, so the middle column, x = 4, counts as the right
    // half when curves are flipped.
    m_boardMidpoint = grid.Width() / 2;
    // Listening comes before the start, or a special could go off with nobody to fly its score.
    mode.OnSpecialActivated.Add(this, &FVHeroModeBoostActivation::OnSpecialActivated);
    mode.StartActivatingSpecials();
}

// Splits a score into at most two particles whose parts add up to it. With MaxParticlesPerSpecial
// at 3, a score of 5 flies as 3 and 2, a score of 10 as 8 and 2, and a score of 3 in one piece. A
// part of 0 gets no particle.
void FVHeroModeBoostActivation::OnSpecialActivated(match3::IEntity& special, float score) {
    const match3::BezierCurveData curve = CreateCurve(special);
    const auto largest = static_cast<float>(m_mono.MaxParticlesPerSpecial);
    const float second = score > largest ? largest - 1 : 0;
    for (const float part : {score - second, second}) {
        if (part > 0) m_activeParticles.push_back({part, curve, m_mono.ParticleSpawnDelay});
    }
}

// The path is fixed when the special goes off and is kept in the particle, which does not need the
// special again.
match3::BezierCurveData FVHeroModeBoostActivation::CreateCurve(match3::IEntity& special) const {
    const auto& hud = dynamic_cast<const MatchHUDService&>(*m_services->sharedUIService);
    const bool isFlipped = m_mono.FlipCurveDependingOnBoardPos && special.Position().Coordinates().x >= m_boardMidpoint;
    // Mirrors the control points sideways only: (0.3, 0.3) becomes (-0.3, 0.3).
    const glm::vec2 side(isFlipped ? -1 : 1, 1);
    const glm::vec2 start = OnCanvas(glm::vec3(match3::BoardToScene(special.Position().Centre()), 0));
    const glm::vec2 end = OnCanvas(hud.HeroModeProgressBarFillPosition());
    const auto control =
        EntityMovementUtils::CreateCurveControlPoints(start, end, m_mono.CurveControl1 * side, m_mono.CurveControl2 * side);
    return {start, control.first, control.second, end};
}

void FVHeroModeBoostActivation::StateUpdate_Interactive() {
    FVMatchBase::StateUpdate_Interactive();
    // Without this return, completion would be reported in every frame with nothing in flight, not
    // just when the last particle lands.
    if (m_activeParticles.empty()) return;
    const float frameTime = m_services->stage->GetEngine().Time().Delta();
    std::erase_if(m_activeParticles, [&](SpecialScoreParticle& particle) { return !UpdateParticle(particle, frameTime); });
    if (m_activeParticles.empty()) m_services->heroModeService->OnRewardCeremonyComplete();
}

// Takes a particle through its stages: wait unseen, appear at the start, rest there, travel,
// arrive. With the default settings that is 0.5 s of waiting, 1 s of rest and, at 0.1 of the way
// per second, about 10 s of travel.
bool FVHeroModeBoostActivation::UpdateParticle(SpecialScoreParticle& particle, float frameTime) {
    const match3::BezierCurveData& curve = particle.BezierCurveData;
    if (!particle.ParticleObject) {
        if ((particle.SpawnDelay -= frameTime) > 0) return true;
        particle.ParticleObject = TakeParticleObject();
        particle.ParticleObject->SetLocalPosition(glm::vec3(curve.startPoint, 0));
        return true;
    }
    particle.Lifetime += frameTime;
    if (particle.Lifetime <= m_mono.ParticleSpawnTravelDelay) return true;
    particle.TravelProgress += frameTime * m_mono.TravelRate;
    // TravelProgress grows evenly and decides the arrival; easing changes only the place shown.
    // The clamp keeps a long last frame from asking for a point beyond the end.
    const float way = m_mono.TravelEaseFunction.Evaluate(std::min(1.f, particle.TravelProgress));
    const glm::vec2 place =
        EntityMovementUtils::GetLineCoordinatesAtPosition(curve.startPoint, curve.controlPoint1, curve.controlPoint2, curve.endPoint, way);
    particle.ParticleObject->SetLocalPosition(glm::vec3(place, 0));
    if (particle.TravelProgress < 1) return true;

    // Switched off rather than destroyed, the object is free for TakeParticleObject to use again.
    particle.ParticleObject->SetActive(false);
    m_services->heroModeService->IncreaseReward(particle.Score);
    m_services->heroModeService->OnRewardIncreased();
    return false;
}

// Takes a particle for a flight: one that has ended its own, or else a new one.
engine::SceneObject& FVHeroModeBoostActivation::TakeParticleObject() {
    // Any inactive child counts as free, so ParticleParent must hold nothing but particles.
    for (engine::SceneObject* particle : m_mono.ParticleParent->Children()) {
        if (particle->IsActive()) continue;
        particle->SetActive(true);
        return *particle;
    }
    return m_services->stage->Create(*m_mono.ScoreParticlePrefab, m_mono.ParticleParent.Get());
}

// Gives the point in the local space of ParticleParent, because particles are placed with
// SetLocalPosition. Needs a canvas above the view's object and a main camera.
glm::vec2 FVHeroModeBoostActivation::OnCanvas(const glm::vec3& worldPoint) const {
    const engine::Canvas& canvas = *m_mono.Object().FindInParents<engine::Canvas>();
    const engine::Camera& camera = *engine::Camera::Main(*m_services->stage);
    return m_mono.ParticleParent->ToLocal(foundation::CanvasUtils::ConvertWorldPositionToCanvas(camera, canvas, worldPoint));
}

}  // namespace match_scene
