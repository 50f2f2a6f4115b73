#include "app/debug/experiments_debug_page.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "journey.h"
#include "rules/config/game_configuration_service.h"

namespace debug {
namespace {

class SettingsPages : public Journey {
protected:
    void Open(const std::string& name) {
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
        Wait(1);
        engine::Engine& engine = Game().Engine();
        const auto canvas = engine.GetAssets().Load<engine::Template>("Debug/Pages/" + name);
        engine::SceneObject& page =
            engine.GetStage().Create(*canvas, engine.GetStage().Find<framework::AppMono>()->Object().FindChild("Cover").Get());
        page.SetActive(true);
        page.Find<DebugMenuPage>()->OnPageOpened();
    }
};

TEST_F(SettingsPages, ATesterPutsThePlayerIntoAGroup) {
    server.Content().Put("settings/Experiments.json", R"({"type": "kq.experiment-settings-model.v1", "payload": {"Priority": 1,
        "Experiments": [{"Profile": {"Name": "Tiles", "Groups": [{"Name": "Old"}, {"Name": "New", "Weight": 0, "GameModifications": [
            {"Type": "ExperimentGameConfigurationModification", "Data": {"ConfigurationOverride": {
                "Name": "New", "m_strings": {"GoTileBehaviourVariation": "NewVariation"}}}}]}]}},
            {"Profile": {"Name": "Start", "Groups": [{"Name": "Levels", "GameModifications": [
            {"Type": "ExperimentGameConfigurationModification", "Data": {"ConfigurationOverride": {
                "Name": "Levels", "m_ints": {"StartingMatchGameDiversions": 3}}}}]}]}}]}})");
    Open("Experiments");
    ASSERT_TRUE(Until([&] { return Sees("Tiles | New") && Sees("Active Experiments"); }));
    Wait(0.2f);
    SavePicture("ExperimentsPage");
    const auto variation = [&] {
        return Service<config::GameConfigurationService>().TryGetValue(config::GameConfigurationStringEnum::GoTileBehaviourVariation);
    };
    EXPECT_FALSE(variation());

    // The last group stands first.
    auto buttons = Game().Engine().GetStage().Find<ExperimentsDebugPage>()->Object().FindAllInChildren<engine::Button>();
    ASSERT_EQ(buttons.size(), 3u);
    buttons[1]->Clicked().Raise();
    EXPECT_EQ(variation(), "NewVariation");
    EXPECT_EQ(Account().Strings().TryGetValue("EXPE_Tiles"), "New");
}

TEST_F(SettingsPages, ATesterReadsAndCopiesAModel) {
    Open("RemoteSettings");
    ASSERT_TRUE(Tap("AdServiceSettingsDataModel"));
    ASSERT_TRUE(Tap("Copy"));
    SavePicture("RemoteSettingsPage");
    const std::string copied = Game().Engine().GetInput().Clipboard();
    EXPECT_NE(copied.find(R"("DataSource": "Embedded")"), std::string::npos) << copied;
    EXPECT_EQ(copied.find("Priority"), std::string::npos) << "what is 0 is left out";
}

}  // namespace
}  // namespace debug
