#include <regex>

#include "game/tutorial/augmentations/ftue_augmentation_service.h"
#include "game/tutorial/courses/game_ftue_course_progress.h"
#include "game/tutorial/game_ftue_service.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "journey.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/framework/game_message_service.h"
#include "rules/tutorial/game_account_ftue_progress.h"
#include "services/content/cas_overrides.h"
#include "services/content/game_content_service.h"

namespace tutorial {
namespace {

using Texts = std::vector<std::string>;

// Runs a tutorial course "T" from the test's own files, in the real game.
class TutorialCourses : public Journey {
protected:
    struct Files : settings::IRemoteSettingsService {
        content::CASOverrideDataModel model;
        engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
    };
    struct Diary : engine::Living {
        void OnStep(const GameFTUEStepInstance& step, int) {
            steps.push_back(
                fmt::format("{} #{} {}s", step.GetStructuredName(), step.GlobalStepIndex(), int(step.TimeTaken()->TotalSeconds())));
        }
        Texts steps;
    };

    void SetUp() override {
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
        m_overrides.emplace(Service<content::GameContentService>().CAS(), m_files);
        Courses().OnStepCompletedEvent.Add(&diary, &Diary::OnStep);
    }
    void TearDown() override {
        m_overrides.reset();
        Journey::TearDown();
    }

    // Writes a file of the course. In the text, <X> stands for a list of conditions that is met by the game message X.
    void Write(const std::string& file, const std::string& text) {
        const std::string json =
            std::regex_replace(text, std::regex("<(\\w+)>"), R"([{"Type": "GameMessageTriggerPrerequisite", "Data": {"Message": "$1"}}])");
        m_files.model.Files.Add({"FTUE/COURSES/T/" + file + ".json", content::CASRemoteSettingsUtils::CreateDataStringFromBytes(json)});
        m_files.OnRemoteSettingsUpdated.Raise();
    }
    void WriteBlock(const std::string& name, const std::string& rest) {
        Write("BlockInfo_" + name, R"({"Name": ")" + name + "\", " + rest + "}");
    }
    void Load() {
        Courses().UnloadFTUECourse("T");
        ASSERT_TRUE(Courses().LoadFTUECourse("T"));
    }
    void Send(const Texts& messages) {
        for (const std::string& message : messages) Service<framework::GameMessageService>().RecieveMessage(message);
    }

    GameFTUEService& Courses() { return Service<GameFTUEService>(); }
    GameFTUECourseProgress& Course() {
        return dynamic_cast<GameFTUECourseProgress&>(*Account().Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress("T"));
    }
    std::string SavedBlock() { return Account().Strings().GetValueOrDefault("FTUE_T_Block"); }
    bool IsHighlighting() {
        Wait(0.7f);
        return Service<GameHighlightingSystem>().Highlighting();
    }
    bool WasWarned(std::string_view text) {
        return std::ranges::any_of(log.warnings, [&](const std::string& line) { return line.find(text) != line.npos; });
    }

    Diary diary;

private:
    Files m_files;
    std::optional<content::RemoteContentOverrides> m_overrides;
};

TEST_F(TutorialCourses, StepsAreNumberedAcrossBlocksAndALoadGoesOnAtTheSavedBlock) {
    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A", "Empty", "B"], "Activation": <Go>})");
    WriteBlock("A",
               R"("Steps": [{"Activation": <Begin>, "Completion": <A0>}, {"Completion": []}, {"Activation": <Late>, "Completion": []}])");
    WriteBlock("Empty", R"("Steps": [])");
    WriteBlock("B", R"("Steps": [{"Completion": <B0>}, {"Completion": <B1>}])");
    Load();
    EXPECT_THROW(Courses().TryCompleteLoadedCourses(), engine::Error);
    AllowError("Can't enter Completed state from AwaitingActivation");
    Send({"A0", "Go"});
    Game().Sleep(engine::TimeSpan::Seconds(60));
    Send({"Begin"});
    Game().Sleep(engine::TimeSpan::Seconds(2));
    Send({"A0"});
    Game().Sleep(engine::TimeSpan::Seconds(5));
    Send({"Late", "B0"});
    EXPECT_EQ(diary.steps, (Texts{"T[0] (A)[1] #1 0s", "T[0] (A)[0] #0 2s", "T[0] (A)[2] #2 5s", "T[2] (B)[0] #3 0s"}));

    Courses().TryCompleteLoadedCourses();
    EXPECT_EQ(SavedBlock(), "B");
    Load();
    diary.steps.clear();
    Send({"B1", "B0", "B1"});
    EXPECT_EQ(diary.steps, (Texts{"T[2] (B)[0] #3 0s", "T[2] (B)[1] #4 0s"}));
    EXPECT_EQ(SavedBlock(), "!!!");
    Load();
    EXPECT_EQ(Course().GetDebugString(), "T  State: Complete  Block: null");

    Account().Strings().Set("FTUE_T_Block", "Gone");
    Load();
    Send({"Go"});
    EXPECT_TRUE(WasWarned("Couldn't resolve index for block Gone in course info."));
    EXPECT_EQ(SavedBlock(), "A");
    EXPECT_EQ(Course().CurrentBlock()->GlobalStepBaseIndex(), 0);
}

TEST_F(TutorialCourses, ListsPostponeRetryAndGiveUp) {
    Write("CourseInfo",
          R"({"Name": "T", "Blocks": ["A", "B"], "Postponement": <PauseCourse>, "Retry": <RetryCourse>, "Abandonment": <Quit>})");
    WriteBlock("A", R"("Activation": <Go>, "Expiry": <TooLate>, "Postponement": <PauseBlock>, "Retry": <Retry>, "Abandonment": <LeaveBlock>,
        "Steps": [{"Completion": <Next>},
                  {"Activation": <Begin>, "Expiry": <Skip>, "Postponement": <Pause>, "Abandonment": <Leave>, "Completion": <Done>}])");
    WriteBlock("B", R"("Steps": [{}])");
    const std::pair<Texts, const char*> cases[] = {
        {{"TooLate"}, "(B)[0]  State: Active"},
        {{"Go", "TooLate"}, "(A)[0]  State: Active"},
        {{"Go", "Next", "Skip"}, "(B)[0]  State: Active"},
        {{"Go", "Next", "Done", "Begin", "Skip"}, "(A)[1]  State: Active"},
        {{"Go", "Next", "Begin", "Leave"}, "(B)[0]  State: Active"},
        {{"Go", "LeaveBlock"}, "(B)[0]  State: Active"},
        {{"Go", "Next", "Begin", "Pause", "Done"}, "(A)  State: Postponed  Step: null"},
        {{"Go", "Next", "PauseBlock", "Retry"}, "(A)  State: AwaitingActivation  Step: null"},
        {{"Go", "Next", "Begin", "Pause", "Retry", "Go"}, "(A)[0]  State: Active"},
        {{"Go", "PauseCourse", "LeaveBlock"}, "(A)  State: Abandoned  Step: null"},
        {{"Go", "PauseCourse", "LeaveBlock", "RetryCourse"}, "(B)[0]  State: Active"},
        {{"Go", "Quit", "Next", "Begin", "Done"}, "(A)  State: Complete  Step: null"},
    };
    for (const auto& [messages, end] : cases) {
        Account().Strings().TryRemove("FTUE_T_Block");
        Load();
        Send(messages);
        EXPECT_TRUE(Course().GetDebugString().ends_with(end)) << engine::Join(messages, " ") << ": " << Course().GetDebugString();
    }
}

TEST_F(TutorialCourses, AStepThatFindsNothingToShowLetsGoOfThePlayer) {
    AllowError("The tutorial has nothing to show, and gives up T[0] (A)[0]");
    const auto darkenAllBut = [](const std::string& query) {
        return R"("Steps": [{"Augmentations": {"Info": [{"Type": "ScreenMaskInfo", "Data": {"Query": ")" + query + R"("}}]}}])";
    };
    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A", "B"]})");
    WriteBlock("A", darkenAllBut("@NotThere"));
    WriteBlock("B", darkenAllBut("Objectives"));
    Load();
    Wait(8);
    EXPECT_EQ(SavedBlock(), "A") << "the object to be shown may still be on its way";
    Wait(4);
    EXPECT_EQ(SavedBlock(), "B");
    Wait(12);
    EXPECT_EQ(SavedBlock(), "B");
}

TEST_F(TutorialCourses, AStepThatIsRetriedAtOnceStillHearsItsLists) {
    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A"]})");
    WriteBlock("A", R"("Retry": [], "Postponement": <PauseBlock>, "Steps": [
        {"Postponement": <Pause>, "Completion": <Done>, "Augmentations": {"Info": [{"Type": "TapToContinueInfo"}]}}])");
    Load();
    Send({"Pause", "PauseBlock", "Pause", "PauseBlock"});
    EXPECT_TRUE(IsHighlighting());
    Send({"Done"});
    EXPECT_EQ(SavedBlock(), "!!!");
    EXPECT_FALSE(IsHighlighting());
}

TEST_F(TutorialCourses, TheNextStepKeepsWhatItSharesWithTheOneBeforeAndTheBlocksEndClearsAll) {
    const std::string shared = R"({"Type": "ScreenMaskInfo", "Data": {"Query": "Objectives"}},
        {"Type": "FlowMessageFilterInfo", "Data": {"Filter": "^Nothing$"}}, {"Type": "PointerInfo", "Data": {"Query": "Objectives", "Delay": 0.4}})";
    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A"]})");
    WriteBlock("A", R"("Steps": [
        {"Completion": <S0>, "Augmentations": {"Info": [{"Type": "MatchGameHoldFTUEModeInfo", "Data": {"HoldFTUEMode": true}}, )" +
                        shared + R"(]}},
        {"Completion": <S1>, "Augmentations": {"PersistOnExit": true, "Info": [)" +
                        shared + R"(]}},
        {"Completion": <S2>},
        {"Completion": <S3>, "Augmentations": {"ClearOnEntry": true, "PersistOnExit": true, "Info": [{"Type": "TapToContinueInfo"}]}},
        {"Completion": <S4>}])");
    auto& highlighting = Service<GameHighlightingSystem>();
    const auto isHeld = [&] { return Service<account::MatchGameManagerService>().HoldForFTUE.Value(); };
    Load();
    for (const char* message : {"S0", "S1"}) {
        Wait(0.7f);
        Send({message});
        Wait(0.7f);
        EXPECT_TRUE(highlighting.ScreenMaskingService().Highlighting()) << message;
        EXPECT_EQ(highlighting.PointerService().State(), FTUEPointerService::PointerState::Presenting) << message;
    }
    ASSERT_TRUE(Game().Press("Settings"));
    Wait(0.5f);
    EXPECT_EQ(Screen(), "FSMatchGameSession");

    Send({"S2", "S3"});
    EXPECT_FALSE(highlighting.ScreenMaskingService().Highlighting());
    EXPECT_TRUE(IsHighlighting());
    EXPECT_TRUE(isHeld());
    Send({"S4"});
    EXPECT_FALSE(IsHighlighting());
    EXPECT_FALSE(isHeld());
    ASSERT_TRUE(Tap("Settings"));
    EXPECT_TRUE(WaitFor("FSMatchGameSettings"));
}

TEST_F(TutorialCourses, VariantsAndBrokenFiles) {
    EXPECT_FALSE(Courses().LoadFTUECourse("T"));
    EXPECT_TRUE(WasWarned("failed to load course T"));

    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A"]})");
    Write("CourseInfo_Broken", "[1]");
    Write("CourseInfo_Short", R"({"Name": "Short"})");
    WriteBlock("A", R"("Steps": [{"Augmentations": {"Info": [{"Type": "TapToContinueInfo"}, {"Type": "ORPrerequisite"}]}}])");
    AllowError("Failed to deserialize block A of course T");
    auto& configuration = Service<config::GameConfigurationService>();
    for (const auto& [suffix, expected] : {std::pair{"_Short", "Short  State: Complete  Block: null"},
                                           {"_Missing", "T  State: Active  Block: null"},
                                           {"_Broken", "T  State: Active  Block: null"}}) {
        configuration.AddOverride({.Name = "Test", .Strings = {{config::GameConfigurationStringEnum::FTUECourseSuffix, suffix}}});
        Load();
        EXPECT_EQ(Course().GetDebugString(), expected);
        configuration.RemoveOverride("Test");
    }
    EXPECT_TRUE(WasWarned("failed to deserialize course T"));
    EXPECT_FALSE(Courses().LoadFTUECourse("T"));
    EXPECT_TRUE(WasWarned("course T already loaded"));
}

TEST_F(TutorialCourses, AnotherAccountTakesTheOldOnesStepsOffAndHasItsSettledDice) {
    Write("CourseInfo", R"({"Name": "T", "Blocks": ["A"]})");
    WriteBlock(
        "A", R"-("Steps": [{"Augmentations": {"Info": [{"Type": "ArrowInfo", "Data": {"Query": "Objectives", "Offset": "(0, 20)"}}]}}])-");
    Load();
    EXPECT_TRUE(IsHighlighting());
    Service<account::GameAccountService>().CreateNewAccount();
    EXPECT_FALSE(Service<GameHighlightingSystem>().Highlighting());
    EXPECT_TRUE(Account().FixedFTUESequences());
}

TEST_F(TutorialCourses, EveryShippedBlockLoads) {
    for (const std::string& key : FTUECourseDefinitions::FTUECourses()) {
        ASSERT_TRUE(Courses().LoadFTUECourse(key));
        const auto course = [&]() -> auto& {
            return dynamic_cast<GameFTUECourseProgress&>(*Account().Facet<tutorial::GameAccountFTUEProgress>().TryGetCourseProgress(key));
        };
        for (const std::string& block : engine::List<std::string>(course().Info().Blocks)) {
            Courses().UnloadFTUECourse(key);
            Account().Strings().Set("FTUE_" + key + "_Block", block);
            ASSERT_TRUE(Courses().LoadFTUECourse(key));
            ASSERT_TRUE(course().CurrentBlock()) << block;
            EXPECT_EQ(course().CurrentBlock()->Info().Name, block);
        }
    }
}

TEST(TutorialAugmentations, TheMasterSwitchHoldsBackWhatIsFiled) {
    struct Counted : IFTUEAugmentation {
        void Apply() override { ++applied; }
        void Remove() override { --applied; }
        const IFTUEAugmentationInfo& AugmentationInfo() const override { return info; }
        IFTUEAugmentationInfo info;
        int applied = 0;
    };
    const auto first = std::make_shared<Counted>(), tenth = std::make_shared<Counted>();
    FTUEAugmentationService service;
    service.AddAugmentation("A[1][0]", first);
    service.SetMasterApply(false);
    service.AddAugmentation("A[10][0]", tenth);
    EXPECT_EQ(first->applied + tenth->applied, 0);
    service.RemoveAllAugmentations("A[1]", true);
    service.SetMasterApply(true);
    EXPECT_EQ(first->applied, 0);
    EXPECT_EQ(tenth->applied, 1);
}

}  // namespace
}  // namespace tutorial
