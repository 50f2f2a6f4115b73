/*
 * Checks how settings from the built-in file and from the backend's catalog are combined, and what
 * their readers get to see. RemoteSettingsService begins with the file and takes in the payloads
 * of SettingsCatalog on a refresh or an update; the tests change these between the calls.
 * OverrideableSettingsProvider lays accepted values over base settings of its own, while
 * SceneRemoteSettingsDataProvider stays with what it found when it was built.
 */
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"
#include "kit/foundation/files/resource_loader.h"
#include "log_lines.h"
#include "services/settings/overrideable_settings_provider.h"
#include "services/settings/remote_content_provider.h"
#include "services/settings/remote_settings_service.h"

namespace settings {
namespace {

struct PaceSettings {
    // A default that Check refuses and no test file contains, so -7 shows that nothing was taken
    // from the file.
    int Pace = -7;
    int Rest = 0;

    void Check() const { Require(Pace >= 0, "Pace"); }
};

struct PaceModel : GameSettingsDataModel, PaceSettings {
    std::string_view GetTargetTypeAndVersion() const override { return "pace.v2"; }
    void Describe(engine::Fields& f) override {
        GameSettingsDataModel::Describe(f);
        f("Pace", Pace)("Rest", Rest);
    }
};

struct SettingsFile : foundation::IResourceLoader {
    explicit SettingsFile(std::string text) : text(std::move(text)) {}
    std::optional<std::string> LoadText(std::string_view) const override { return text; }
    std::string text;
};

// Plays the provider, the content model and the catalog at once by returning itself.
// BuildSettingsList reads payloads without a check, so it may only be called once IsRemote is
// true.
struct SettingsCatalog : IRemoteContentProvider, IContentCatalogModel, IOtaCatalog {
    std::optional<std::vector<std::string>> payloads;  // empty until the backend has answered
    std::string playerId = "anna";

    void UpdateData() override {}
    void SetKnownSettings(const GameSettingsDataModelProvider&) override {}
    const IContentCatalogModel& ContentData() const override { return *this; }
    bool IsRemote() const override { return payloads.has_value(); }
    const std::string& PlayerId() const override { return playerId; }
    const IOtaCatalog& GetOtaCatalog() const override { return *this; }
    DataModelList BuildSettingsList(const GameSettingsDataModelProvider& provider) const override {
        DataModelList models;
        for (const std::string& payload : *payloads) {
            models.push_back(provider.TryGetEntry("pace.v2")->modelClass.Deserialise(engine::ParseJson(payload)));
            models.back()->TypeAndVersion = "pace.v2";
        }
        return models;
    }
};

// "Unknown" belongs to no model class and isn't even an object; it mustn't keep "Pace" from being
// read.
std::string FileWithPace(const std::string& model) { return R"({"UserId": "", "DataModels": {"Unknown": 3, "Pace": )" + model + "}}"; }

TEST(RemoteSettings, WhatIsWrongWithTheBuiltInFileLeavesTheDefaultsAndIsLogged) {
    foundation::DebugManager::Initialise();
    const std::pair<std::string, const char*> cases[] = {
        {FileWithPace(R"({"TypeAndVersion": "pace.v1", "Priority": 0, "Pace": 1})"), "doesn't match the target version"},
        {FileWithPace(R"({"TypeAndVersion": "pace.v2", "Pace": 1})"), "doesn't match the target version"},
        {FileWithPace(R"({"TypeAndVersion": "pace.v2", "Priority": 0, "Pace": "fast"})"), "doesn't match the target version"},
        {R"({"DataModels": {}})", "doesn't match some deserialisation rules"},
        {"{", "The Json is malformed"},
    };
    for (const auto& [text, error] : cases) {
        // Has to exist before the service, which reads the temporary file while it is being built.
        const LogLines log;
        const RemoteSettingsService service(nullptr, {DataModelClass::Of<PaceModel>("Pace")}, SettingsFile(text), "Settings");
        EXPECT_EQ(service.TryGetDataModelCopy<PaceModel>()->Pace, -7) << text;
        EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr(error))) << text;
    }
}

TEST(RemoteSettings, TheHigherPriorityCountsAndProvidersKeepWhatTheyTook) {
    const LogLines log;
    SettingsCatalog catalog;
    RemoteSettingsService service(catalog, {DataModelClass::Of<PaceModel>("Pace")},
                                  SettingsFile(FileWithPace(R"({"TypeAndVersion": "pace.v2", "Priority": 0, "Pace": 1})")), "Settings");
    const OverrideableSettingsProvider<PaceSettings, PaceSettings, PaceModel> provider(std::make_shared<PaceSettings>(100, 3), service);
    const SceneRemoteSettingsDataProvider scene(service);
    EXPECT_FALSE(service.RefreshSettingsFromContentEngine());

    struct Case {
        std::vector<std::string> payloads;
        int stored, provided;
        const char* player = "anna";
    };
    // The file gives Pace 1 at Priority 0, and the provider's base is 100. A payload needs a
    // higher Priority than the file, and the first of two equals wins: 4, not 5. Each refresh
    // starts from the file again, so Priority 1 can follow Priority 2, and an empty list brings
    // back 1. The provider refuses -1 and keeps 7, even when the payloads are gone, until the
    // player changes to "ben" and it falls back to 100.
    for (const Case& c : {Case{{R"({"Priority": 0, "Pace": 2})"}, 1, 100},
                          {{R"({"Pace": 3})"}, 1, 100},
                          {{R"({"Priority": 2, "Pace": 4})", R"({"Priority": 2, "Pace": 5})", R"({"Priority": 1, "Pace": 6})"}, 4, 4},
                          {{R"({"Priority": 1, "Pace": 7})"}, 7, 7},
                          {{R"({"Priority": 1, "Pace": -1})"}, -1, 7},
                          {{}, 1, 7},
                          {{}, 1, 100, "ben"},
                          {{R"({"Priority": 1, "Pace": 8})"}, 8, 8, "ben"},
                          {{}, 1, 8, "ben"}}) {
        SCOPED_TRACE(fmt::format("{}: {}", c.player, fmt::join(c.payloads, " ")));
        catalog.payloads = c.payloads;
        catalog.playerId = c.player;
        EXPECT_TRUE(service.RefreshSettingsFromContentEngine());
        EXPECT_EQ(service.TryGetDataModelCopy<PaceModel>()->Pace, c.stored);
        EXPECT_EQ(provider.GetSettings().Pace, c.provided);
        // No payload names Rest, so the base's 3 has to win over the model's default of 0.
        EXPECT_EQ(provider.GetSettings().Rest, 3) << "nobody has changed it";
        EXPECT_EQ(scene.GetSettingsData<PaceModel>()->Pace, 1);
    }
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::AllOf(testing::HasSubstr("pace.v2"), testing::HasSubstr("Pace"))));
}

TEST(RemoteSettings, APlayersFirstSettingsAreTakenInHoweverLateAndStayUntilTheNextBoard) {
    SettingsCatalog catalog;
    RemoteSettingsService service(catalog, {DataModelClass::Of<PaceModel>("Pace")},
                                  SettingsFile(FileWithPace(R"({"TypeAndVersion": "pace.v2", "Priority": 0, "Pace": 1})")), "Settings");
    const auto paceAfter = [&](const char* player, const char* payload) {
        catalog.playerId = player;
        if (payload) catalog.payloads = {payload};
        service.HandleUpdate(0);
        return service.TryGetDataModelCopy<PaceModel>()->Pace;
    };
    EXPECT_EQ(paceAfter("anna", nullptr), 1);
    EXPECT_EQ(paceAfter("anna", R"({"Priority": 1, "Pace": 2})"), 2);
    // The settings for "anna" are already in, so a later payload has to wait.
    EXPECT_EQ(paceAfter("anna", R"({"Priority": 1, "Pace": 3})"), 2);
    // The first TakeNewSettings comes before NoteNewCatalog and changes nothing. The second
    // follows it and takes the 3 that has been waiting in the catalog.
    for (const int expected : {2, 3}) {
        service.TakeNewSettings();
        EXPECT_EQ(service.TryGetDataModelCopy<PaceModel>()->Pace, expected);
        service.NoteNewCatalog(catalog);
    }
    // Another player's first settings come in with the update itself, without TakeNewSettings.
    EXPECT_EQ(paceAfter("ben", R"({"Priority": 1, "Pace": 4})"), 4);
}

}  // namespace
}  // namespace settings
