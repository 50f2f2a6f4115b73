#include "engine/draw/image.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/particles/ui_particle.h"
#include "engine/picture_test.h"
#include "test_engine.h"

namespace engine {
namespace {

class ParticleTest : public PictureTest {
protected:
    ParticleSystem& MakeSystem(const ParticleSettings& settings, SceneObject* parent = nullptr) {
        SceneObject& object = stage.Create("Effect", parent);
        auto& system = object.Add<ParticleSystem>();
        system.SetSettings(settings);
        return system;
    }
    static ParticleSettings Burst(int count) {
        ParticleSettings settings;
        settings.main.loop = false;
        settings.main.duration = 1;
        settings.main.startLifetime = 0.5f;
        settings.emission.rateOverTime = 0.f;
        settings.emission.bursts = {{.count = static_cast<float>(count)}};
        return settings;
    }
    void Pass(float seconds) {
        for (float step = 0.05f; seconds > 0.001f; seconds -= step) engine.RunFrame(step);
    }
};

TEST_F(ParticleTest, ABurstComesAfterItsDelayAndReportsItsEnd) {
    struct Witness : Living {
        void OnStopped(ParticleSystem&) { ++count; }
        int count = 0;
    } witness;
    ParticleSettings settings = Burst(20);
    settings.main.startDelay = 0.3f;
    settings.main.stopAction = ParticleStopAction::Callback;
    ParticleSystem& system = MakeSystem(settings);
    system.Stopped.Add(&witness, &Witness::OnStopped);
    EXPECT_FALSE(system.IsAlive());
    system.Play();
    EXPECT_TRUE(system.IsAlive());
    Pass(0.2f);
    EXPECT_EQ(0, system.ParticleCount());
    EXPECT_TRUE(system.IsAlive());
    Pass(0.2f);
    EXPECT_EQ(20, system.ParticleCount());
    Pass(0.6f);
    EXPECT_EQ(0, system.ParticleCount());
    Pass(0.6f);
    EXPECT_FALSE(system.IsAlive());
    EXPECT_EQ(1, witness.count);
}

TEST_F(ParticleTest, SparksLeaveTheGamesChanceAlone) {
    Random expected = engine.Random();
    MakeSystem(Burst(20)).Play();
    Pass(0.2f);
    EXPECT_EQ(engine.Random().Bits(), expected.Bits());
}

TEST_F(ParticleTest, StoppingLetsTheLivingOnesFinishAndNewSettingsClearThem) {
    ParticleSettings settings;
    settings.emission.rateOverTime = 100.f;
    settings.main.startLifetime = 0.4f;
    ParticleSystem& system = MakeSystem(settings);
    ParticleSystem& child = MakeSystem(settings, &system.Object());
    system.Play();
    Pass(1);
    EXPECT_NEAR(40, system.ParticleCount(), 6);
    EXPECT_GT(child.ParticleCount(), 0);
    system.Stop();
    EXPECT_TRUE(system.IsAlive());
    Pass(0.5f);
    EXPECT_FALSE(system.IsAlive());
    system.Play();
    Pass(0.2f);
    system.SetSettings(Burst(3));
    EXPECT_EQ(0, system.ParticleCount());
    EXPECT_FALSE(system.IsAlive(false));
    system.Play(false);
    Pass(0.05f);
    EXPECT_EQ(3, system.ParticleCount());
}

TEST_F(ParticleTest, InTheWorldTheyStayBehindWhenTheEmitterMoves) {
    for (const ParticleSpace space : {ParticleSpace::World, ParticleSpace::Local}) {
        ParticleSettings settings = Burst(1);
        settings.main.startSpeed = 0.f;
        settings.main.startSize = 4.f;
        settings.shape.enabled = false;
        settings.main.simulationSpace = space;
        ParticleSystem& system = MakeSystem(settings);
        MakeCamera();
        system.Play();
        Pass(0.05f);
        system.Object().SetLocalPosition({100, 0, 0});
        Draw();
        EXPECT_EQ(space == ParticleSpace::World, At(50, 50) != '.');
        TearDown();
    }
}

TEST_F(ParticleTest, InACanvasTheyAreDrawnInTheOrderOfTheWidgets) {
    ParticleSettings settings = Burst(1);
    settings.main.startSpeed = 0.f;
    settings.main.startSize = 0.4f;
    settings.shape.enabled = false;
    SceneObject& canvas = MakeCanvas();
    AddWidget<Image>(canvas, {{0, 0}, {100, 100}}, k_red);
    SceneObject& place = MakeWidget(canvas, {{0, 0}, {60, 100}});
    auto& effect = place.Add<UIParticle>();
    MakeSystem(settings, &place);
    effect.Play();
    Pass(0.05f);
    Draw();
    EXPECT_EQ('r', At(5, 50));
    EXPECT_NE('r', At(30, 50));
    EXPECT_EQ('r', At(55, 50));
    AddWidget<Image>(canvas, {{0, 0}, {100, 100}}, k_blue);
    Draw();
    EXPECT_EQ('b', At(30, 50));
}

TEST_F(ParticleTest, ModulesShapeAParticlesLife) {
    ParticleSettings settings = Burst(1);
    settings.main.startLifetime = 1.f;
    settings.main.startSpeed = 1.f;
    settings.main.gravityModifier = 0.f;
    settings.shape.radius = 0;
    settings.shape.angle = 0;
    settings.sizeOverLifetime = {.enabled = true, .size = {1, Curve::Linear(0, 0, 1, 2)}};
    settings.colourOverLifetime = {.enabled = true, .colour = Gradient({{0, k_red}}, {{0, 1}, {1, 0}})};
    settings.rotationOverLifetime = {.enabled = true, .z = 2.f};
    settings.velocityOverLifetime = {.enabled = true, .y = 3.f};
    ParticleSystem& system = MakeSystem(settings);
    system.Play();
    Pass(0.05f);
    Pass(0.5f);
    ASSERT_EQ(1, system.ParticleCount());
    const Particle& particle = system.Particles()[0];
    EXPECT_NEAR(0.5f, particle.Age(), 0.01f);
    EXPECT_NEAR(1, particle.size.x, 0.02f);
    EXPECT_NEAR(0.5f, particle.colour.a, 0.02f);
    EXPECT_EQ(0, particle.colour.g);
    EXPECT_NEAR(1, particle.rotation.z, 0.02f);
    EXPECT_NEAR(0.5f, particle.position.z, 0.02f);
    EXPECT_NEAR(1.5f, particle.position.y, 0.05f);
}

TEST(ParticleSystem, ARingBufferKeepsItsParticlesUntilNewOnesNeedTheRoom) {
    TestEngine engine;
    ParticleSystem& system = engine->GetStage().Create("Footprints").Add<ParticleSystem>();
    system.SetSettings({.main = {.startLifetime = 0.1f,
                                 .startSpeed = 0.f,
                                 .maxParticles = 3,
                                 .ringBufferMode = ParticleRingBufferMode::PauseUntilReplaced},
                        .emission = {.enabled = false},
                        .shape = {.shapeType = ParticleShapeType::Edge, .radiusMode = ParticleArcMode::BurstSpread}});
    system.Play();
    system.Emit(2);
    system.Simulate(1);
    system.Emit(2);
    std::vector<float> places;
    for (const Particle& particle : system.Particles()) places.push_back(particle.position.x);
    EXPECT_EQ(places, std::vector<float>({0, -1, 0}));
}

}  // namespace
}  // namespace engine
