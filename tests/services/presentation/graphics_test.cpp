#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/app_pack.h"
#include "services/presentation/game_graphics_quality_service.h"
#include "services/settings/iremote_settings_service.h"
#include "temp_folder.h"

namespace presentation {
namespace {

using Rules = ScreenResolutionPreserveRules;

TEST(ScreenResolutionTest, AProfileCapsTheSizeInTheShapeOfTheScreen) {
    struct Case {
        glm::vec2 maximum;
        Rules preserve;
        glm::ivec2 expected;
    };
    TempFolder folder;
    for (const auto& [maximum, preserve, expected] :
         {Case{{1080, 1920}, Rules::None, {1080, 1920}}, Case{{1080, 1920}, Rules::Height, {864, 1920}},
          // 1440 by 2560 is more than the screen has
          Case{{1080, 1920}, Rules::Width, {1080, 2400}}, Case{{1440, 2560}, Rules::Width, {1080, 2400}},
          Case{{1920, 1080}, Rules::None, {1920, 1080}}}) {
        engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true, .width = 1080, .height = 2400});
        ScreenResolutionController controller(engine.GetScreen(), {});
        controller.SetResolution(ScreenResolutionSetting{maximum, preserve});
        EXPECT_EQ(engine.GetScreen().Size(), expected);
    }
}

TEST(ScreenResolutionTest, TheSizeThatThePlayerChoseLastIsTheUsualOne) {
    TempFolder folder;
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    engine::Screen& screen = engine.GetScreen();
    ScreenResolutionController controller(
        screen, {.defaultIsNativeResolution = true, .fullScreenMode = ScreenResolutionPlayerSettings::Mode::Windowed});
    const glm::ivec2 unfolded(1000, 1080), split(600, 800);
    screen.SetSize(unfolded);
    controller.SetResolution(controller.GetDefaultScreenSize());
    EXPECT_EQ(screen.Size(), unfolded) << "the unfolded size must stay";
    controller.SetResolution(ScreenResolutionSetting{{720, 1280}, Rules::Width});
    EXPECT_EQ(screen.Size(), glm::ivec2(720, 777));
    EXPECT_EQ(controller.GetDefaultScreenSize(), unfolded) << "a cap isn't his choice";
    screen.SetSize(split);
    EXPECT_EQ(controller.GetDefaultScreenSize(), split);
}

class GraphicsQualityTest : public testing::Test {
protected:
    class RemoteSettings : public settings::IRemoteSettingsService {
    public:
        GraphicsQualityRemoteSettings model;

    protected:
        engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
    };
    class Resolver : public content::IClientQualityResolver {
    public:
        void InitForPlatform(content::ContentPlatform) override {}
        content::ContentQuality GetClientQuality() override { return content::ContentQuality::High; }
    };

    TempFolder folder;
    engine::Engine engine{{.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true}};
    content::BaseContentService content{engine, std::make_unique<Resolver>()};
    Resolver resolver;
    RemoteSettings remote;
};

TEST_F(GraphicsQualityTest, TheFirstProfileThatFitsIsAppliedAndRemoteOnesComeFirst) {
    content::AppPack::Mount(content.PackManager(), "assets");
    GameGraphicsQualityService service(engine, content.CAS(), resolver, remote);
    EXPECT_EQ(service.CurrentQualitySettingsName(), "Default");
    service.Init();
    EXPECT_EQ(service.CurrentQualitySettingsName(), "High");
    EXPECT_EQ(engine.Quality().antiAliasing, 4);

    remote.model.QualitySettings.qualitySettings.Add({.name = "Remote", .targetFrameRate = 30});
    remote.OnRemoteSettingsUpdated.Raise();
    EXPECT_EQ(service.CurrentQualitySettingsName(), "High");  // remote settings without a priority don't count
    remote.model.Priority = 1;
    remote.OnRemoteSettingsUpdated.Raise();
    EXPECT_EQ(service.CurrentQualitySettingsName(), "Remote");
    EXPECT_EQ(engine.Quality().targetFrameRate, 30);
    EXPECT_EQ(engine.Quality().antiAliasing, 4);  // the remote settings leave this out, so it stays
    service.Init();
    EXPECT_EQ(service.CurrentQualitySettingsName(), "Remote");

    remote.model.QualitySettings.qualitySettings.clear();
    service.Init();
    EXPECT_EQ(service.CurrentQualitySettingsName(), "High") << "the remote settings have no profile for this device";
}

TEST_F(GraphicsQualityTest, ADeviceShortOfMemoryKeepsItsPicturesAtHalfTheSize) {
    const engine::Sprite sprite(engine.GetDrawing(), R"(<svg xmlns="http://www.w3.org/2000/svg" width="64" height="32"/>)", true);
    EXPECT_EQ(sprite.At(1).whole, glm::ivec2(64, 32));
    engine.Quality().textureMipmapLimit = 1;
    EXPECT_EQ(sprite.At(1).whole, glm::ivec2(32, 16));
}

}  // namespace
}  // namespace presentation
