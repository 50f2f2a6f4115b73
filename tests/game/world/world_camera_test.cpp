#include <gtest/gtest.h>

#include "engine/draw/camera.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_camera_bounds.h"
#include "kit/foundation/json.h"
#include "kit/framework/time/time_augmentation.h"
#include "log_lines.h"
#include "test_engine.h"

namespace {

using namespace world;

const char* const k_cameraRig = R"({"Type": "Template", "Data": {"Components": [
  {"Type": "WorldCameraBoundsMono", "Data": {"SoftMinimum": "C1", "HardMinimum": "Low", "SoftMaximum": "C3", "HardMaximum": "High"}},
  {"Type": "CameraSettingsMono", "Data": {
    "CameraSpeedSettings": {"MinimumFocusSpeed": 2, "MaximumFocusSpeed": 10, "MinimumDistanceBoundary": 4, "DistanceBounds": 10},
    "FollowCameraSettings": {"BoardCorners": ["C0", "C1"]},
    "FramingCameraSettings": {"DistanceEpsilon": 0.25, "Corners": ["C0", "C1", "C2", "C3"], "CornerViewNodes": [
      {"Node": "C0", "Yaw": 0}, {"Node": "C1", "Yaw": 1}, {"Node": "C2", "Yaw": 2}, {"Node": "C3", "Yaw": 3}]}}}],
  "Children": [{"Name": "C0", "Position": [5, 0, -5]}, {"Name": "C1", "Position": [-5, 0, -5]}, {"Name": "C2", "Position": [-5, 0, 5]},
    {"Name": "C3", "Position": [5, 0, 5]}, {"Name": "Low", "Position": [-7, 1, -5]}, {"Name": "High", "Position": [7, 9, 7]}]}})";

struct NotingModule : IWorldCameraControlModule {
    NotingModule(std::string& notes, char name) : notes(notes), name(name) {}
    void OnActivated(WorldCamera&) override { notes += {'+', name}; }
    void OnDeactivated() override { notes += {'-', name}; }
    void Update(float) override { notes += name; }

    std::string& notes;
    const char name;
};

class WorldCameraTest : public testing::Test {
protected:
    void Frames(int count) {
        for (; count > 0; --count) {
            engine->Time().Step(0.1f);
            service.LateUpdate();
        }
    }

    static void ExpectNear(const glm::vec3& actual, const glm::vec3& expected) {
        EXPECT_LT(glm::distance(actual, expected), 0.002f) << actual.x << ", " << actual.y << ", " << actual.z;
    }

    TestEngine engine{{{"Rig.json", k_cameraRig}}};
    engine::SceneObject& rig = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Rig"));
    const CameraSettingsMono& settings = *rig.Find<CameraSettingsMono>();
    engine::SceneObject& eye = engine->GetStage().Create("Eye");
    framework::TimeAugmentation time{engine->Time()};
    WorldCameraService service{eye.Add<engine::Camera>(), time, false, true};
    WorldCameraControlArbitrator& bids = service.ControlArbitrator();
    WorldCameraTweenControlModule tween;
};

TEST_F(WorldCameraTest, TheHighestBidDrivesAndAModuleHandsOverToItselfUnnoticed) {
    std::string notes;
    NotingModule a(notes, 'a'), b(notes, 'b');
    const auto low = BidForCamera(a, 0), present = BidForCamera(b, 3), dismiss = BidForCamera(b, 4), equal = BidForCamera(a, 4, "Named");
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { bids.AddContestant(low); }, "+aa"},       {[&] { bids.AddContestant(present), bids.RemoveContestant(present); }, "a"},
        {[&] { bids.AddContestant(present); }, "-a+bb"}, {[&] { bids.AddContestant(dismiss), bids.RemoveContestant(present); }, "b"},
        {[&] { bids.AddContestant(equal); }, "-b+aa"},   {[&] { bids.RemoveContestantsByName("Named"); }, "-a+bb"},
        {[&] { bids.RemoveAllContestants(); }, "-b"},    {[] {}, ""},
    };
    for (const auto& [change, expected] : steps) {
        notes.clear();
        change();
        Frames(1);
        EXPECT_EQ(notes, expected);
    }
}

TEST(WorldCameraPositionTest, IsStoredShort) {
    EXPECT_EQ(foundation::Json::Serialize(WorldCameraPosition{{1.5f, 0, 2}, 2, 0, 90}), R"x({"f":"(1.5, 0, 2)","d":2.0,"y":90.0})x");
}

TEST_F(WorldCameraTest, ItStandsBehindItsFocusAndAPitchBelowZeroLooksDown) {
    service.Initialise(WorldCameraPosition{{1, 0, 2}, 2, -30, 90});
    ExpectNear(eye.Position(), glm::vec3(1, 0, 2) + 2 * 3.1592182f * glm::vec3(-std::sqrt(0.75f), 0.5f, 0));
    ExpectNear(eye.Euler() * glm::vec3(1, 1, 0), {30, 90, 0});

    // The camera's angles are also right when its focus is right before the lens and far from the origin.
    service.Initialise(WorldCameraPosition{{19, 15, -19}, 0.001f, -47.3f, 12.6f});
    ExpectNear(eye.Euler() * glm::vec3(1, 1, 0), {47.3f, 12.6f, 0});
}

TEST_F(WorldCameraTest, AFlightTakesAsLongAsItsRateSaysAndTurnsTheShorterWay) {
    const LogLines log;
    const std::tuple<TweenRateMode, float, int> cases[] = {{TweenRateMode::Duration, 0.95f, 10},
                                                           {TweenRateMode::Rate, 2.1f, 5},
                                                           {TweenRateMode::Speed, 4.2f, 20},
                                                           {TweenRateMode::Duration, 0, 1},
                                                           {TweenRateMode::Speed, 0, 1}};
    bids.AddContestant(BidForCamera(tween, 1));
    for (const auto& [mode, parameter, frames] : cases) {
        service.Initialise(WorldCameraPosition{{0, 5, 0}, 0.001f, -45, 350});
        tween.SetTween({.FocusPosition = glm::vec3(8, 5, 0), .Yaw = 10, .RateMode = mode, .RateParameter = parameter});
        int flown = 0;
        for (; !tween.Completed() && flown < 50; ++flown) {
            Frames(1);
            EXPECT_GT(eye.Forward().z, 0.69f);
        }
        EXPECT_EQ(flown, frames);
        EXPECT_FALSE(tween.Tweening());
        EXPECT_NEAR(eye.Position().x, 8, 0.01f);
    }
    EXPECT_EQ(log.warnings.size(), 1u);
}

TEST_F(WorldCameraTest, AFlightRoundItsFocusKeepsThatInSight) {
    const glm::vec3 token{1, 0, 0};
    service.Initialise(WorldCameraPosition{{0, 10, -10}, 0.001f, -45, 0});
    bids.AddContestant(BidForCamera(tween, 1));
    tween.SetTweenRoundFocus(
        service.WorldCamera(),
        {.FocusPosition = token, .Distance = 2, .Yaw = 90, .Pitch = -28, .RateMode = TweenRateMode::Duration, .RateParameter = 1});
    while (!tween.Completed()) {
        Frames(1);
        EXPECT_GT(glm::dot(eye.Forward(), glm::normalize(token - eye.Position())), 0.97f);
    }
}

TEST_F(WorldCameraTest, AMovingFocusIsTrackedUntilTheCameraIsPlacedAnew) {
    engine::SceneObject& target = *rig.FindChild("C0");
    bids.AddContestant(BidForCamera(tween, 1));
    tween.SetTween({.Transform = target, .Distance = 1, .RateMode = TweenRateMode::Duration, .RateParameter = 0.2f});
    Frames(3);
    target.SetPosition({1, 0, 1});
    Frames(1);
    EXPECT_TRUE(tween.Completed() && tween.Tweening());
    ExpectNear(service.WorldCamera().CurrentFocusPosition, {1, 0, 1});

    service.Initialise(WorldCameraPosition{});
    tween.SetTween({.FocusPosition = glm::vec3(3, 0, 0), .RateParameter = 0.01f});
    tween.Skip();
    ExpectNear(service.WorldCamera().CurrentFocusPosition, {3, 0, 0});
}

TEST_F(WorldCameraTest, OtherModulesTurnItOrHaveItCarriedAndHandItBackAsItIs) {
    WorldCameraTweenDirectionControlModule turning(5, {1, 0, 0}, EaseCurve::Linear);
    WorldCameraParentNodeControlModule carried(*rig.FindChild("High"));
    bids.AddContestant(BidForCamera(turning, 1));
    Frames(3);
    EXPECT_TRUE(turning.Completed());
    bids.AddContestant(BidForCamera(carried, 2));
    Frames(1);
    EXPECT_NEAR(service.WorldCamera().CurrentYaw, 90, 0.01f);
    rig.FindChild("High")->SetPosition({1, 2, 3});
    service.Release();
    EXPECT_FALSE(eye.Parent());
    ExpectNear(eye.Position(), {1, 2, 3});
}

TEST_F(WorldCameraTest, AGlideFadesAlikeAtEveryFrameRateAndEnds) {
    WorldCamera camera(*eye.Find<engine::Camera>(), 1, 0, 0, false, true);
    for (const int frames : {10, 120}) {
        camera.CurrentFocusVelocity = {10, 0, 0};
        for (int frame = 0; frame < frames; ++frame) camera.ApplyDampingToCurrentVelocities(0.1f, 1.f / static_cast<float>(frames));
        EXPECT_NEAR(camera.CurrentFocusVelocity.x, 1, 0.001f);
    }
    camera.ApplyDampingToCurrentVelocities(0.1f, 3.1f);
    EXPECT_EQ(camera.CurrentFocusVelocity.x, 0);
    camera.CalculateVelocitiesFromPreviousToCurrentPositions();
    EXPECT_EQ(camera.CurrentFocusVelocity, glm::vec3(0)) << "no time has passed";
}

TEST_F(WorldCameraTest, BoundsResistAndDrawBack) {
    const WorldCameraBounds bounds(*rig.Find<WorldCameraBoundsMono>());
    const float held = 2 * std::log(2.f) * 0.7943f;
    ExpectNear(bounds.EnforceBoundsWithTimeDelta({4, 30, -4}, 1, false), {4, 30, -4});
    ExpectNear(bounds.EnforceBoundsWithTimeDelta({6, 0, 7}, 1, false), {5.1f, 0, 5.2f});
    ExpectNear(bounds.EnforceBoundsWithTimeDelta({-70, 0, 70}, 0.1f, true), {-5 - held, 0, 5 + held});
    ExpectNear(bounds.EnforceBoundsWithTimeDelta({0, 0, -6}, 0.1f, true), {0, 0, -5});
}

TEST_F(WorldCameraTest, SettingsKnowHowFarRoundTheTokenIs) {
    const std::tuple<glm::vec3, glm::vec3, float, float> cases[] = {
        // the token's place and facing, its progress round the board, and the yaw expected of the framing camera
        {{5, 0, -5}, {-1, 0, 0}, 0, 0},     {{0, 3, -5}, {-1, 0, 0}, 0.125f, 0}, {{-4, 0, -5}, {-1, 0, 0}, 0.2324f, 0},
        {{-5, 0, -5}, {0, 0, 1}, 0.25f, 1}, {{0, 0, 5}, {1, 0, 0}, 0.625f, 2},   {{5, 0, 0}, {0, 0, -1}, 0.875f, 3}};
    for (const auto& [place, facing, progress, corner] : cases) {
        const float found = settings.FollowCameraSettings.GetPlayerPositionOnBoardAsCircle(place).normalisedCircleProgress;
        EXPECT_NEAR(std::remainder(found - progress, 1), 0, 0.001f);
        EXPECT_EQ(settings.FramingCameraSettings.GetSettingsForCamera(place, facing).Yaw, corner);
    }
    for (const auto& [length, speed] : {std::pair{1.f, 2.f}, {3.f, 6.f}, {30.f, 10.f}}) {
        TweenSpecification flight;
        EXPECT_FLOAT_EQ(settings.CameraSpeedSettings.ApplyTweenRateSettingsBasedOnDistance(flight, {0, 0, 0}, {length, 0, 0}).RateParameter,
                        speed);
    }
}

}  // namespace
