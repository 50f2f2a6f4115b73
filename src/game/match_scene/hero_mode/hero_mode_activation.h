#pragma once

#include "engine/base/curve.h"
#include "game/match_scene/match_flow_bases.h"
#include "match3/core/entities/movement_curves.h"

namespace engine {
class SceneObject;
class Template;
}  // namespace engine

namespace match3 {
class IEntity;
}

namespace match_scene {

class MatchGameHeroModeBoostActivationMode;

// Shows how the specials go off, and what each is worth flies to the counter.
class FSHeroModeBoostActivation : public framework::Screen<FSMatchBase, class FMHeroModeBoostActivation, class FVHeroModeBoostActivation> {
public:
    static constexpr const char* k_exit = "ExitHeroModeBoostActivation";
    static constexpr const char* k_skip = "SkipHeroMode";

    explicit FSHeroModeBoostActivation(MatchGameSceneServices& services);

protected:
    void OnViewProvided() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

private:
    const engine::Maybe<MatchGameHeroModeBoostActivationMode> m_matchGameHeroModeBoostActivationMode;
    bool m_isLeaving = false;
};

class FMHeroModeBoostActivation : public FMMatchBase {
public:
    engine::Shared<engine::Template> ScoreParticlePrefab;
    engine::Ref<engine::SceneObject> ParticleParent;  // holds all particles, also those that wait to fly again
    float TravelRate = 0.1f;                          // shares of the way per second
    float ParticleSpawnDelay = 0.5f;                  // seconds
    float ParticleSpawnTravelDelay = 1;               // seconds that a particle waits where it appeared
    engine::Curve TravelEaseFunction = engine::Curve::Linear(0, 0, 1, 1);
    glm::vec2 CurveControl1{0.3f, 0.3f};
    glm::vec2 CurveControl2{0.1f, 0.1f};
    bool FlipCurveDependingOnBoardPos = false;  // particles from the right half of the board curve to the other side
    int MaxParticlesPerSpecial = 3;             // a score above it flies in two parts

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVHeroModeBoostActivation : public FVMatchBase {
public:
    explicit FVHeroModeBoostActivation(FMHeroModeBoostActivation& mono) : FVMatchBase(mono), m_mono(mono) {}

    void Init(MatchGameHeroModeBoostActivationMode& mode, const match3::IGrid& grid);

protected:
    PreferencesList SharedUIPrefs() const override;
    void StateUpdate_Interactive() override;

private:
    // A part of a special's score on its way. Points are those of the world on the canvas.
    struct SpecialScoreParticle {
        float Score = 0;
        match3::BezierCurveData BezierCurveData;
        float SpawnDelay = 0;
        engine::Ref<engine::SceneObject> ParticleObject = {};  // none until it appears
        float Lifetime = 0;                                    // seconds since the particle appeared
        float TravelProgress = 0;
    };

    void OnSpecialActivated(match3::IEntity& special, float score);
    match3::BezierCurveData CreateCurve(match3::IEntity& special) const;
    // Moves a particle; false when it has arrived.
    bool UpdateParticle(SpecialScoreParticle& particle, float frameTime);
    engine::SceneObject& TakeParticleObject();
    glm::vec2 OnCanvas(const glm::vec3& worldPoint) const;

    FMHeroModeBoostActivation& m_mono;
    engine::List<SpecialScoreParticle> m_activeParticles;
    int m_boardMidpoint = 0;
};

}  // namespace match_scene
