#include "services/content/cas_overrides.h"

#include "game_on_device.h"
#include "log_lines.h"
#include "services/content/game_content_service.h"

namespace content {
namespace {

struct OverrideSettings : settings::IRemoteSettingsService {
    CASOverrideDataModel model;

    // The list is stored before the event is raised, because FindDataModel hands out the model as
    // it is at that moment.
    void Send(engine::List<CASOverrideFileInfo> files) {
        model.Files = std::move(files);
        OnRemoteSettingsUpdated.Raise();
    }
    engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
};

TEST(ContentOverrides, ReplaceAndHideFilesForAsLongAsTheyAreSent) {
    const TempFolder folder;
    engine::Engine engine({.dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    bootstrap::Game game(engine);
    ContentAbstractionSystem& cas = game.Content().CAS();
    const LogLines log;
    OverrideSettings settings;
    const RemoteContentOverrides overrides(cas, settings);
    const auto data = &CASRemoteSettingsUtils::CreateDataStringFromBytes;
    const auto original = cas.LoadAllText("DATA/Experiments.json");
    // Without this stop, the later comparison could hold between two missing files.
    ASSERT_TRUE(original);

    settings.Send({{"DATA/Experiments.json", data("first")},
                   {"DATA/Experiments.json", data("second")},
                   {"DISABLE DATA/BoostSettings.json"},
                   {"Top.json", data("")},
                   {"DATA/Broken.json", "no gzip"}});
    EXPECT_EQ(cas.LoadAllText("DATA/Experiments.json"), "first");
    EXPECT_EQ(engine.GetAssets().ReadText("DATA/Experiments"), "first");
    EXPECT_EQ(log.errors.size(), 1u) << "the path that is listed twice";
    EXPECT_FALSE(cas.LoadAllText("DATA/BoostSettings.json"));
    EXPECT_EQ(cas.LoadAllText("Top.json"), "");
    // Data that can't be unpacked gives no file. Unlike the path listed twice, it logs no error,
    // as the last count shows.
    EXPECT_FALSE(cas.LoadAllText("DATA/Broken.json"));

    settings.Send({});
    EXPECT_EQ(cas.LoadAllText("DATA/Experiments.json"), original);
    EXPECT_TRUE(cas.LoadAllText("DATA/BoostSettings.json"));

    settings.Send({{"DATA/Experiments.json", data("again")}});
    EXPECT_EQ(cas.LoadAllText("DATA/Experiments.json"), "again");
    EXPECT_EQ(log.errors.size(), 1u);
}

}  // namespace
}  // namespace content
