#include "engine/scene/template.h"

#include <gmock/gmock.h>

#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "log_lines.h"
#include "test_engine.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class TestEffect : public Described {
public:
    void Describe(Fields& f) override { f("Strength", strength)("Target", target); }
    int strength = 1;
    Ref<SceneObject> target;
};
const Registered<TestEffect> s_effect;

class TestText : public Component {
public:
    void Describe(Fields& f) override { f("Text", text)("Size", size); }
    std::string text = "default";
    int size = 12;
};
const Registered<TestText> s_text;

class TestPopup : public Component {
public:
    void Describe(Fields& f) override { f("Title", title)("Panel", panel)("Effects", effects)("Row", row)("Settings", settings); }
    void OnCreated() override { textWhenCreated = title ? title->text : ""; }

    Ref<TestText> title;
    Ref<SceneObject> panel;
    List<std::unique_ptr<TestEffect>> effects;
    Shared<Template> row;
    Shared<Asset> settings;
    std::string textWhenCreated;
};
const Registered<TestPopup> s_popup;

class TestSettings : public Asset {
public:
    void Describe(Fields& f) override { f("Volume", volume)("Other", other)("Others", others); }
    void OnLoaded() override { isLoaded = true; }
    float volume = 1;
    Shared<TestSettings> other;
    List<std::shared_ptr<TestSettings>> others;
    bool isLoaded = false;
};
const Registered<TestSettings> s_settings;

class TemplateTest : public testing::Test {
protected:
    std::shared_ptr<Template> LoadTemplate(const std::string& data, const std::string& name = "Main") {
        assets.AddSource(std::make_unique<TestFiles>(
            std::map<std::string, std::string>{{name + ".json", R"({"Type": "Template", "Data": )" + data + "}"}}));
        return assets.Load<Template>(name);
    }

    LogLines log;
    TestEngine engine;
    Assets& assets = engine->GetAssets();
    Stage& stage = engine->GetStage();
};

TEST_F(TemplateTest, CopiesReferToTheirOwnParts) {
    const auto popup = LoadTemplate(R"({"Name": "Popup", "Layer": 3, "Position": [1, 2, 3],
        "Components": [{"Type": "TestPopup", "Data": {"Title": "Panel/Title", "Panel": "Panel",
            "Effects": [{"Type": "TestEffect", "Data": {"Strength": 5, "Target": ""}}]}}],
        "Children": [{"Name": "Panel", "Active": false, "Children": [
            {"Name": "Title", "Components": [{"Type": "TestText", "Enabled": false, "Data": {"Text": "Hello"}}]}]}]})");
    ASSERT_TRUE(popup);
    SceneObject& first = stage.Create(*popup);
    SceneObject& second = stage.Create(*popup, &first);
    EXPECT_THAT(log.errors, IsEmpty());

    TestPopup& component = *second.Find<TestPopup>();
    EXPECT_EQ(component.panel, second.FindChild("Panel").Get());
    EXPECT_EQ(component.title, second.FindInChildren<TestText>().Get());
    EXPECT_EQ(component.effects[0]->target, &second);
    EXPECT_EQ(component.effects[0]->strength, 5);
    EXPECT_EQ(component.textWhenCreated, "Hello");
    EXPECT_EQ(component.title->size, 12);
    EXPECT_FALSE(component.title->IsEnabled());
    EXPECT_FALSE(component.panel->IsActive());
    EXPECT_EQ(component.title->Object().Layer(), 3);
    EXPECT_EQ(second.Position(), glm::vec3(2, 4, 6));
    EXPECT_EQ(stage.CreateAt(*popup, {7, 7, 7}, &first).Position(), glm::vec3(7, 7, 7));
}

TEST_F(TemplateTest, ATemplateMayBePartOfAnotherWithFieldsSetAnew) {
    const auto button = LoadTemplate(R"({"Name": "Button", "Components": [{"Type": "TestPopup", "Data": {"Title": "Label", "Panel": ""}}],
        "Children": [{"Name": "Label", "Components": [{"Type": "TestText", "Data": {"Text": "?", "Size": 3}}]}]})",
                                     "Button");
    const auto panel = LoadTemplate(R"({"Name": "Panel", "Children": [
        {"Template": "Button", "Name": "Ok", "Set": {"Label:TestText.Text": "OK", "Label.Active": false, ":TestPopup.Panel": "Mark"}},
        {"Template": "Button", "Children": [{"Name": "More"}]}, {"Name": "Mark"}]})");
    SceneObject& copy = stage.Create(*panel);
    EXPECT_THAT(log.errors, IsEmpty());
    TestPopup& ok = *copy.FindChild("Ok")->Find<TestPopup>();
    EXPECT_EQ(ok.title->text, "OK");
    EXPECT_EQ(ok.title->size, 3);
    EXPECT_EQ(&ok.title->Object(), copy.FindChild("Ok/Label").Get());
    EXPECT_FALSE(ok.title->Object().IsActive());
    EXPECT_EQ(ok.panel, copy.FindChild("Mark").Get());
    EXPECT_EQ(copy.FindChild("Button")->Find<TestPopup>()->title->text, "?");
    EXPECT_TRUE(copy.FindChild("Button/More"));
}

TEST_F(TemplateTest, AllProblemsOfAFileStandInOneMessage) {
    const auto broken = LoadTemplate(R"({"Name": "Broken", "Colour": 1, "Position": [1, 2], "Components": [
            {"Type": "NoSuchThing"}, {"Type": "TestPopup", "Data": {"Title": "Nowhere", "Row": "Missing", "Panel": 3}}],
        "Children": [{"Name": "Child", "Components": [{"Type": "TestText", "Dta": {}, "Data": {"Text": "read", "Size": "big", "Bold": true}}]},
                     {"Template": "Main"}, {"Name": "Sign", "Position": [0, 3, 0], "Rect": {}}, {"Name": "Last", "Set": {"Gone.Active": true, ":TestText.Text": ""}}]})");
    ASSERT_THAT(log.errors, testing::SizeIs(1));
    for (const char* problem :
         {"Main.json:", "Broken: there is no \"Colour\"", "Broken.Position: expected 3 numbers", "no component \"NoSuchThing\"",
          ":TestPopup.Title: there is no fitting object \"Nowhere\"", ":TestPopup.Row: there is no asset \"Missing\"", ":TestPopup.Panel: ",
          "Child:TestText: there is no \"Dta\"", "Child:TestText.Size: ", "Child:TestText: there is no \"Bold\"", "contains this one",
          "Sign: its \"Rect\" says where it lies", "nothing to set at \"Gone.Active\"", "nothing to set at \":TestText.Text\""}) {
        EXPECT_THAT(log.errors[0], HasSubstr(problem));
    }
    EXPECT_EQ(stage.Create(*broken).FindInChildren<TestText>()->text, "read");
}

TEST_F(TemplateTest, APartThatDoesntFitGivesWayToTheOneThatItCovers) {
    LoadTemplate(R"({"Name": "Own", "Children": [{"Name": "Icon"}]})", "Plate");
    LoadTemplate(R"({"Name": "Row", "Children": [{"Template": "Plate", "Name": "Plate"}]})", "Row");
    assets.EndFrame();
    assets.AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
        {"Hall.json",
         R"({"Type": "Template", "Data": {"Children": [{"Template": "Row", "Name": "Row", "Set": {"Plate/Icon.Active": false}}]}})"}}));
    const auto plate = LoadTemplate(R"({"Name": "New", "Children": [{"Name": "Picture"}]})", "Plate");
    EXPECT_TRUE(stage.Create(*assets.Load<Template>("Row")).FindChild("Plate/Picture")) << "here it fits";
    EXPECT_THAT(log.errors, IsEmpty());

    EXPECT_FALSE(stage.Create(*assets.Load<Template>("Hall")).FindChild("Row/Plate/Icon")->IsActive());
    EXPECT_THAT(log.errors, ElementsAre(testing::AllOf(HasSubstr("Plate"), HasSubstr("Hall"), HasSubstr("Plate/Icon.Active"))));
    EXPECT_TRUE(stage.Create(*assets.Load<Template>("Row")).FindChild("Plate/Icon"));
}

TEST_F(TemplateTest, AnEmptyTemplateHidesNoOther) {
    LoadTemplate(R"({"Components": [{"Type": "TestText", "Data": {"Text": "own"}}]})", "Sign");
    EXPECT_EQ(stage.Create(*LoadTemplate("{}", "Sign")).Find<TestText>()->text, "own");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("its root has nothing")));
    EXPECT_EQ(
        stage.Create(*LoadTemplate(R"({"Components": [{"Type": "TestText", "Data": {"Text": "new"}}]})", "Sign")).Find<TestText>()->text,
        "new");
}

TEST_F(TemplateTest, ATemplateWhoseComponentLacksItsDataHidesNoOther) {
    LoadTemplate("{}", "Row");
    LoadTemplate(R"({"Components": [{"Type": "TestPopup", "Data": {"Row": "Row"}}]})", "Popup");
    EXPECT_TRUE(stage.Create(*LoadTemplate(R"({"Components": [{"Type": "TestPopup"}]})", "Popup")).Find<TestPopup>()->row);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("\"TestPopup\" has no \"Data\"")));
}

TEST_F(TemplateTest, AssetsAreSharedWhileTheyAreHeld) {
    assets.AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{
        {"Audio/Loud.json", R"({"Type": "TestSettings", "Data": {"Volume": 3, "Other": "Audio/Quiet"}})"},
        {"Audio/Quiet.json", R"({"Type": "TestSettings", "Data": {"Volume": 0.5}})"},
        {"Audio/Syntax.json", "{\"Type\": \"TestSettings\",\n oops}"},
        {"Levels/1.json", R"({"Grids": []})"},
        {"Audio/Text.txt", "plain"}}));
    auto loud = assets.Load<TestSettings>("Audio/Loud");
    ASSERT_TRUE(loud);
    EXPECT_TRUE(loud->isLoaded);
    EXPECT_EQ(loud->Name(), "Loud");
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Quiet"), loud->other);
    EXPECT_THAT(assets.Held<TestSettings>(), ElementsAre(loud, loud->other));
    loud->volume = 7;
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Loud")->volume, 7);
    loud = nullptr;
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Loud")->volume, 7) << "others may need it in the same frame";
    assets.EndFrame();
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Loud")->volume, 3);

    EXPECT_FALSE(assets.Load<Template>("Audio/Loud"));
    EXPECT_FALSE(assets.LoadAny("Audio/Missing"));
    EXPECT_FALSE(assets.LoadAny("Levels/1"));
    EXPECT_EQ(assets.ReadText("Audio/Text"), "plain");
    EXPECT_THAT(assets.List("Audio"), ElementsAre("Audio/Loud", "Audio/Quiet", "Audio/Syntax", "Audio/Text"));
    EXPECT_THAT(log.errors, IsEmpty());
    EXPECT_FALSE(assets.LoadAny("Audio/Syntax"));
    EXPECT_FALSE(assets.LoadAny("Audio/Syntax"));
    EXPECT_THAT(log.errors, ElementsAre(testing::AllOf(HasSubstr("Audio/Syntax.json"), HasSubstr("line 2"))));

    // A source that was added later hides the file of the earlier one.
    assets.AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{{"Audio/Text.txt", "newer"}}));
    EXPECT_EQ(assets.ReadText("Audio/Text"), "newer");

    // A file that is damaged or of another type doesn't hide the earlier source's.
    assets.AddSource(std::make_unique<TestFiles>(
        std::map<std::string, std::string>{{"Audio/Loud.json", "{"}, {"Audio/Quiet.json", R"({"Type": "Template", "Data": {}})"}}));
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Loud")->volume, 3);
    EXPECT_EQ(assets.Load<TestSettings>("Audio/Quiet")->volume, 0.5f);
}

// A pack's record may lack a member, because its author forgot it or because only a newer game requires it.
TEST_F(TemplateTest, ARecordHasWhatItLeavesOutFromTheOneThatItCovers) {
    assets.AddSource(std::make_unique<TestFiles>(
        std::map<std::string, std::string>{{"Quiet.json", R"({"Type": "TestSettings"})"},
                                           {"Loud.json", R"({"Type": "TestSettings", "Data": {"Volume": 3, "Other": "Quiet"}})"}}));
    const std::pair<const char*, float> cases[] = {{R"("Data": {"Volume": 5})", 5},
                                                   {R"("Data": {"Volume": 5, "Other": null})", 5},
                                                   {R"("Name": "Loud")", 3},
                                                   {R"("Data": {"Volume": 5, "Other": ""})", 3}};
    for (const auto& [data, volume] : cases) {
        log.errors.clear();
        assets.AddSource(std::make_unique<TestFiles>(
            std::map<std::string, std::string>{{"Loud.json", fmt::format(R"({{"Type": "TestSettings", {}}})", data)}}));
        const auto loud = assets.Load<TestSettings>("Loud");
        EXPECT_EQ(loud->volume, volume) << data;
        EXPECT_EQ(loud->other, assets.Load<TestSettings>("Quiet")) << data;
        EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Loud.json"))) << data;
    }
}

// Neither a member nor an item of a list can be used unseen when it is empty.
TEST_F(TemplateTest, WhatDataLeavesEmptyNeverCrashesTheGame) {
    assets.AddSource(std::make_unique<TestFiles>(
        std::map<std::string, std::string>{{"Alone.json", R"({"Type": "TestSettings"})"},
                                           {"Named.json", R"({"Type": "TestSettings", "Data": {"Others": ["", null, "Alone"]}})"}}));
    EXPECT_THROW(assets.Load<TestSettings>("Alone")->other->volume = 2, Error);
    EXPECT_THAT(assets.Load<TestSettings>("Named")->others, ElementsAre(assets.Load<TestSettings>("Alone")));
    EXPECT_THAT(log.errors, ElementsAre(testing::AllOf(HasSubstr("Others[0]"), HasSubstr("Others[1]"))));
}

TEST_F(TemplateTest, TheOldSceneIsGoneBeforeTheNewOneIsMade) {
    static std::vector<std::string> calls;
    struct Root : Component {
        ~Root() override {
            if (!name.empty()) calls.push_back("freed " + name);
        }
        void OnCreated() override { calls.push_back("created " + (name = Object().Name())); }
        void OnStarted() override { calls.push_back("started " + name); }
        void OnDestroyed() override { calls.push_back("destroyed " + name); }
        std::string name;
    };
    static const Registered<Root> s_root;
    calls.clear();
    LoadTemplate(R"({"Name": "One", "Components": [{"Type": "Root"}], "Children": [{"Name": "Kept", "Components": [{"Type": "Root"}]}]})",
                 "Scenes/One");
    LoadTemplate(R"({"Name": "Two", "Components": [{"Type": "Root"}]})", "Scenes/Two");
    stage.LoadScene("One");
    engine->RunFrame(0);
    stage.KeepAcrossLoads(*stage.Roots()[0]->FindChild("Kept"));
    stage.LoadScene("Two");
    EXPECT_EQ(stage.SceneName(), "One");
    engine->RunFrame(0);
    EXPECT_THAT(calls, ElementsAre("created One", "created Kept", "started One", "started Kept", "destroyed One", "freed One",
                                   "created Two", "started Two"));
    EXPECT_EQ(stage.Roots()[0]->Name(), "Kept");
    stage.LoadScene("Nowhere");
    engine->RunFrame(0);
    EXPECT_EQ(stage.SceneName(), "Two");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Nowhere")));
}

TEST(TemplatePlacement, FillCoversTheParentButForItsMargins) {
    TestEngine engine({{"Page.json", R"({"Type": "Template", "Data": {"Rect": {"SizeDelta": [400, 200]}, "Children": [
        {"Name": "All", "Rect": "Fill"}, {"Name": "Inner", "Rect": {"Fill": [10, 20, 30, 40]}}]}})"}});
    SceneObject& page = engine->GetStage().Create(*engine->GetAssets().Load<Template>("Page"));
    const RectPlacement all = page.FindChild("All")->Placement(), inner = page.FindChild("Inner")->Placement();
    EXPECT_EQ(all, (RectPlacement{.anchorMin = {0, 0}, .anchorMax = {1, 1}, .sizeDelta = {0, 0}}));
    EXPECT_EQ(inner, (RectPlacement{.anchorMin = {0, 0}, .anchorMax = {1, 1}, .anchoredPosition = {-10, -10}, .sizeDelta = {-40, -60}}));
}

TEST(SceneChange, IsAnnouncedOnceTheSceneStands) {
    struct Ear : Living {
        void On(const std::string& scene) { heard += scene + " has " + stage->Roots().front()->Name(); }
        Stage* stage = nullptr;
        std::string heard;
    } ear;
    TestEngine engine(std::map<std::string, std::string>{{"Scenes/Town.json", R"({"Type": "Template", "Data": {"Name": "Hall"}})"}});
    ear.stage = &engine->GetStage();
    ear.stage->SceneChanged().Add(&ear, &Ear::On);
    ear.stage->LoadScene("Town");
    EXPECT_EQ(ear.heard, "");
    engine->RunFrame(0);
    EXPECT_EQ(ear.heard, "Town has Hall");
}

TEST(SceneChange, MakesTheSameSceneAnewThoughSomebodyHoldsItsTemplate) {
    TestEngine engine(
        std::map<std::string, std::string>{{"Scenes/Town.json", R"({"Type": "Template", "Data": {"Children": [{"Name": "House"}]}})"}});
    Stage& stage = engine->GetStage();
    const auto held = engine->GetAssets().Load<Template>("Scenes/Town");
    for (int visit = 0; visit < 2; ++visit) {
        stage.LoadScene("Town");
        engine->RunFrame(0);
        const auto house = stage.Roots().front()->FindChild("House");
        ASSERT_TRUE(house);
        house->SetName("Ruin");
    }
}

}  // namespace
}  // namespace engine
