/*
 * Lends out particle systems from a small fixed pool and checks that they come back, whoever
 * borrowed them. The tests ask the service directly, through markers placed in a scene, or through
 * an animation event, and count the active systems to see what is on loan and playing. Markers and
 * listeners need the service to be registered with the scene before they can spawn. The last tests
 * stand apart from the pool: they cover the checks on loaded data, the choice of a sheet's frame
 * and the copying of an effect's settings.
 */
#include <gmock/gmock.h>

#include "engine/draw/particles/particle_system.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/presentation/particles/custom_particle_data.h"
#include "kit/presentation/particles/particle_anim_listener.h"
#include "kit/presentation/particles/particle_service.h"
#include "kit/presentation/particles/particle_shadows.h"
#include "kit/presentation/particles/particles_marker.h"
#include "log_lines.h"
#include "test_engine.h"

namespace presentation {
namespace {

// An effect that ends by itself and emits exactly three particles: the steady rate is zero and a
// single burst has a count of 3. It is over after its duration of 0.1 plus the lifetime of its
// particles.
CustomParticleData Burst(float lifetime = 0.5f) {
    CustomParticleData data;
    data.main.loop = false;
    data.main.duration = 0.1f;
    data.main.startLifetime = lifetime;
    data.emission.rateOverTime = 0.f;
    data.emission.bursts = {{.count = 3.f}};
    return data;
}

// A marker with two child markers, which together need the three systems of the pool. None plays
// on awake, so nothing is borrowed until a test calls Play.
constexpr const char* k_marker = R"({"Type": "Template", "Data": {"Name": "Marker", "Components": [{"Type": "ParticlesMarker",
    "Data": {"ParticleData": {"Main": {"PlayOnAwake": false}}, "ChildParticleMarkers": ["Left:ParticlesMarker", "Right:ParticlesMarker"]}}], "Children": [
        {"Name": "Left", "Components": [{"Type": "ParticlesMarker", "Data": {"ParticleData": {"Main": {"PlayOnAwake": false}}}}]},
        {"Name": "Right", "Components": [{"Type": "ParticlesMarker", "Data": {"ParticleData": {"Main": {"PlayOnAwake": false}}}}]}]}})";

// One main effect and two more. The first two end after at most 0.2 + 0.1 = 0.3 seconds, while the
// third has default data and keeps looping.
constexpr const char* k_event = R"({"Type": "ParticleAnimEvent", "Data": {
    "ParticleData": {"Main": {"Loop": false, "Duration": 0.2, "StartLifetime": {"Max": 0.1}}},
    "SubData": [{"ParticleData": {"Main": {"Loop": false, "Duration": 0.2, "StartLifetime": {"Max": 0.1}}}}, {"ParticleData": {}}]}})";

// A scene whose service has three particle systems.
class ParticlesTest : public testing::Test {
protected:
    void Frames(int count) {
        for (int i = 0; i < count; ++i) engine->RunFrame(0.05f);
    }
    // Counts the active objects in the container. A system that is lent but has not been given an
    // effect is inactive and does not count.
    int Playing() const {
        const auto& items = mono.Container().Children();
        return static_cast<int>(std::count_if(items.begin(), items.end(), [](const auto* item) { return item->IsActive(); }));
    }

    // Each member is built from those above it, so their order must stay: the stage comes from the
    // engine, the container from the scene, and the service from both the scene's life and the
    // container.
    TestEngine engine{{{"Marker.json", k_marker}, {"Event.json", k_event}}};
    engine::Stage& stage = engine->GetStage();
    framework::AppMono& app = stage.Create("App").Add<framework::AppMono>();
    framework::SceneMono& scene = stage.Create("Scene").Add<framework::SceneMono>();
    // The tests rely on this 3: they use up the pool and then expect the next request to fail.
    ParticleServiceMono& mono = ParticleServiceMono::Create(scene.Object(), 3);
    ParticleService& service = scene.GetLife().New<ParticleService>(mono);
    const std::string_view channel = IParticleService::k_channelDefault;
};

TEST_F(ParticlesTest, AFixedNumberIsLentAndComesBackBlank) {
    engine::SceneObject& place = stage.Create("Place");
    place.SetPosition({1, 2, 3});
    place.SetLocalScale(glm::vec3(2));
    const auto first = service.TryRequestParticleEffect(channel, place, Burst());
    EXPECT_EQ(first->Object().Position(), glm::vec3(1, 2, 3));
    EXPECT_EQ(first->Object().LocalScale(), glm::vec3(2));
    EXPECT_TRUE(first->System().IsAlive());
    // Without data the system is lent but stays inactive, so Playing remains at 1 although two of
    // the three are taken.
    EXPECT_TRUE(service.RequestParticleEffect(channel, place));
    EXPECT_EQ(Playing(), 1);
    EXPECT_TRUE(service.TryRequestParticleEffect(channel, {}, Burst()));
    // The pool is used up. The answer is empty; no fourth system is made and none is taken from
    // another borrower.
    EXPECT_FALSE(service.TryRequestParticleEffect(channel, place, Burst()));
    EXPECT_FALSE(service.TryRequestParticleEffect(IParticleService::k_channelCanvas, place, Burst()));

    Frames(2);
    EXPECT_EQ(first->System().ParticleCount(), 3);
    first->ReturnToPool();
    // A second return must do nothing. If it put the system into the pool twice, the request after
    // the next one would succeed, and two borrowers would share one system.
    first->ReturnToPool();
    const auto again = service.TryRequestParticleEffect(channel, glm::vec3(5, 0, 0), glm::quat(1, 0, 0, 0), Burst());
    // The system just returned is the one lent again, so these lines show that its old scale of 2
    // and its three particles are gone.
    EXPECT_EQ(again.Get(), first.Get());
    EXPECT_EQ(again->Object().LocalScale(), glm::vec3(1));
    EXPECT_EQ(again->System().ParticleCount(), 0);
    EXPECT_FALSE(service.TryRequestParticleEffect(channel, place, Burst()));

    // A channel's name can be used once; adding it again throws.
    EXPECT_THROW(service.AddChannel(channel, nullptr, 1, place), engine::Error);
    // Release takes back what is still on loan, and requests after it come back empty.
    service.Release();
    EXPECT_EQ(Playing(), 0);
    EXPECT_FALSE(service.TryRequestParticleEffect(channel, place, Burst()));
}

TEST_F(ParticlesTest, AnEffectNeverDestroysTheSystemItBorrowed) {
    CustomParticleData data = Burst(0.1f);
    // Left as it is, this setting would remove the system when the effect ends and leave the pool
    // one short.
    data.main.stopAction = engine::ParticleStopAction::Destroy;
    const auto item = service.TryRequestParticleEffect(channel, {}, data);
    // Ten frames make 0.5 seconds, well past the effect's 0.1 + 0.1.
    Frames(10);
    EXPECT_FALSE(item->System().IsAlive());
    EXPECT_EQ(mono.Container().Children().Count(), 3);
}

TEST_F(ParticlesTest, MarkersGiveBackWhatTheyAndTheirChildrenHold) {
    scene.GetServiceManager().AddService(service);
    auto& marker = *stage.Create(*engine->GetAssets().Load<engine::Template>("Marker")).Find<ParticlesMarker>();
    EXPECT_EQ(Playing(), 0);
    marker.Play();
    EXPECT_EQ(Playing(), 3);
    // The markers hold their systems already, so spawning again must not ask for more; the pool
    // would have none to give.
    marker.Spawn();
    EXPECT_EQ(Playing(), 3);
    marker.Stop();
    EXPECT_EQ(Playing(), 0);
    marker.Play();
    // Switching the object off gives the systems back just as Stop does, for the children as well.
    marker.Object().SetActive(false);
    EXPECT_EQ(Playing(), 0);
}

TEST_F(ParticlesTest, AnAnimationEventStartsAllItsEffectsAndReturnsThoseThatEnded) {
    struct Witness : engine::Living {
        void OnSpawned(engine::ParticleSystem&) { ++count; }
        int count = 0;
    } witness;
    const auto event = engine->GetAssets().Load<ParticleAnimEvent>("Event");
    auto& listener = stage.Create("Listener").Add<ParticleAnimListener>();
    listener.OnParticlesSpawned.Add(&witness, &Witness::OnSpawned);
    listener.SpawnAttached(event);
    EXPECT_EQ(witness.count, 0);  // nothing is spawned while there is no service
    scene.GetServiceManager().AddService(service);
    listener.SpawnAttached(event);
    EXPECT_EQ(witness.count, 3);
    // The three systems are still in use, so nothing can be spawned and the witness hears nothing.
    listener.SpawnUnattached(event);
    EXPECT_EQ(witness.count, 3);
    // After 0.5 seconds the two effects that last at most 0.3 have ended and gone back.
    Frames(10);
    EXPECT_EQ(Playing(), 1);  // only the looping one still plays
    listener.SetEnabled(false);
    EXPECT_EQ(Playing(), 0);
}

TEST(ParticleAnimEvent, ReportsBurstsThatCannotBe) {
    LogLines log;
    // The first burst breaks all three rules. The second keeps them, with a probability of 1 and a
    // cycle count of 0 right on the limits, so it adds no message. The asset loads in spite of the
    // errors, which arrive as one entry in the log.
    TestEngine engine{{{"Event.json", R"({"Type": "ParticleAnimEvent", "Data": {"SubData": [{"ParticleData": {"Emission": {"Bursts": [
        {"Probability": 1.5, "CycleCount": -1, "RepeatInterval": 0}, {"Probability": 1, "CycleCount": 0, "RepeatInterval": 0.1}]}}}]}})"}}};
    EXPECT_TRUE(engine->GetAssets().Load<ParticleAnimEvent>("Event"));
    EXPECT_THAT(log.errors, testing::ElementsAre(
                                "Event.json:\n    probability must be between 0.0f and 1.0f: 1.5\n    cycleCount must be at least 0: -1\n"
                                "    repeatInterval must be greater than 0.0f: 0"));
}

TEST(ParticleUtils, ASheetsFirstPictureFollowsItsStartFrame) {
    using Sheet = engine::ParticleSheetAnimation;
    // The sheet has 4 × 2 tiles and uses row 1. For a single row, 0.5 × 4 = 2 is added to the 4
    // tiles of row 0, which makes 6. For the whole sheet it is 0.5 × 8 = 4, and the same when both
    // limits are 0.5. A start given as a curve yields frame 0.
    const struct {
        Sheet animation;
        engine::MinMaxCurve start;
        int frame;
    } cases[] = {{Sheet::SingleRow, 0.5f, 6},
                 {Sheet::WholeSheet, 0.5f, 4},
                 {Sheet::WholeSheet, {0.5f, 0.5f}, 4},
                 {Sheet::WholeSheet, {1, engine::Curve::Constant(0.5f)}, 0}};
    for (const auto& each : cases) {
        engine::ParticleTextureSheet sheet{.numTilesX = 4, .numTilesY = 2, .animation = each.animation, .rowIndex = 1};
        sheet.startFrame = each.start;
        EXPECT_EQ(ParticleUtils::GetStartFrameIndex(7, sheet), each.frame);
    }
}

TEST(ParticleSystemConversion, AConvertedEffectLooksTheSameOnAnotherSystem) {
    TestEngine engine;
    auto& authored = engine->GetStage().Create("Effect").Add<engine::ParticleSystem>();
    authored.Settings().emission.bursts.Add({.cycleCount = 3});
    // The sorting order is set on the system and not in its settings, so the conversion has to
    // carry it separately.
    authored.SetSortingOrder(7);
    CustomParticleData data;
    ParticleSystemConversionUtils::Convert(authored, data);
    auto& blank = engine->GetStage().Create("Effect").Add<engine::ParticleSystem>();
    data.Apply(blank);
    EXPECT_EQ(blank.Settings().emission.bursts.at(0).cycleCount, 3);
    EXPECT_EQ(blank.SortingOrder(), 7);
}

}  // namespace
}  // namespace presentation
