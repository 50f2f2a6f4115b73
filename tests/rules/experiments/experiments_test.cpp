#include <gmock/gmock.h>

#include "engine/data/fields.h"
#include "event_journey.h"
#include "game/framework/flow_view_providers.h"
#include "journey.h"
#include "kit/foundation/json.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/experiments/experiment_group_picker.h"
#include "rules/experiments/experiments_settings_provider.h"
#include "rules/experiments/game_experiments_service.h"
#include "services/content/game_content_service.h"

namespace experiments {
namespace {

using config::GameConfigurationStringEnum;

TEST(Configuration, TheHighestBidOfAKeyCounts) {
    const auto bid = [](const char* name, int priority, const char* value) {
        return config::GameConfigurationOverrideInfo{name, priority, {{GameConfigurationStringEnum::MetaGameType, value}}};
    };
    config::GameConfigurationService configuration;
    EXPECT_EQ(configuration.CreateDebugString(), "Strings\n\nBools\n\nFloats\n\nInts\n\n");

    configuration.AddOverride(bid("High", 10, "Property_Play_Level"));
    configuration.AddOverride(bid("Low", 5, "Collect_Houses"));
    configuration.AddOverride(bid("Low", 20, "Ignored"));
    EXPECT_THAT(configuration.CreateDebugString(), testing::StartsWith("Strings\nMetaGameType: Property_Play_Level (High: 10)\n\n"));
    configuration.RemoveOverride("High");
    EXPECT_TRUE(configuration.IsTestCaseCConfigured());
    EXPECT_FALSE(configuration.IsTestCaseDConfigured());
    configuration.RemoveOverride("Low");
    EXPECT_THAT(configuration.Strings().GetKeys(), testing::IsEmpty());

    EXPECT_EQ(foundation::Json::Serialize(bid("A", 1, "x")), R"({"Name":"A","Priority":1,"m_strings":{"MetaGameType":"x"}})");
}

TEST(ExperimentGroups, AreDrawnByWeightAmongThoseThatFit) {
    constexpr int k_draws = 7000;
    const char* const never = R"("Prerequisites": [{"Type": "AlwaysFalsePrerequisite"}])";
    const std::pair<std::string, std::map<std::string, double>> cases[] = {
        {R"({"Name": "A", "Weight": 2}, {"Name": "B", "Weight": 0}, {"Name": "C", "Weight": 5})", {{"A", 2. / 7}, {"C", 5. / 7}}},
        {R"({"Name": "A"}, {"Name": "B", "Weight": 3})", {{"A", 0.25}, {"B", 0.75}}},
        {fmt::format(R"({{"Name": "A", "Weight": 9, {}}}, {{"Name": "B", "Weight": 0}})", never), {{"B", 1}}},
        {R"({"Name": "A", "Weight": 0}, {"Name": "B", "Weight": 0})", {{"", 1}}},
        {"", {{"", 1}}},
    };
    engine::Random random(1);
    ExperimentGroupPickerMinuteSplitter picker(random);
    for (const auto& [groups, shares] : cases) {
        const auto experiment = foundation::Json::Deserialize<Experiment>(R"({"Profile": {"Groups": [)" + groups + "]}}");
        std::map<std::string, int> counts;
        for (int i = 0; i < k_draws; ++i) {
            const auto group = picker.TryPickGroupForExperiment(experiment, {});
            ++counts[group ? group->Name : ""];
        }
        EXPECT_EQ(counts.size(), shares.size()) << groups;
        for (const auto& [name, share] : shares) EXPECT_NEAR(counts[name], share * k_draws, 0.02 * k_draws) << groups;
    }
}

struct ExperimentList : settings::IRemoteSettingsService {
    ExperimentRemoteSettings model;

    void Send(const std::string& experiments) {
        foundation::Json::Populate(R"({"Priority": 1, "Experiments": [)" + experiments + "]}", model);
        OnRemoteSettingsUpdated.Raise();
    }
    engine::Maybe<const settings::GameSettingsDataModel> FindDataModel(const std::type_info&) const override { return model; }
};

using Experiments = Journey;
using RemoteExperiments = EventJourney;

TEST_F(Experiments, APlayerKeepsHisGroupForAsLongAsItExists) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    ExperimentList remote;
    config::GameConfigurationService configuration;
    const ExperimentsSettingsProvider provider(remote, Service<content::GameContentService>().CAS());
    ExperimentGroupPickerMinuteSplitter picker(Game().Engine().Random());
    GameExperimentsService service(remote, Service<account::GameAccountService>(), provider, picker,
                                   Service<conditions::PrerequisitePackageProviderService>(), configuration);
    const auto tiles = [](const std::string& groups) {
        return R"({"Profile": {"Name": "Tiles", "Abbreviation": "T", "Groups": [)" + groups + "]}}";
    };
    const std::string newGroup = R"({"Name": "New", "Abbreviation": "N", "Weight": 0, "GameModifications": [{
        "Type": "ExperimentGameConfigurationModification", "Data": {"ConfigurationOverride": {"Name": "N", "m_strings": {"FTUEVariation": "x"}}}}]})";
    const std::string late =
        R"({"Profile": {"Name": "Late", "Groups": [{"Name": "A"}], "Prerequisites": [{"Type": "AlwaysFalsePrerequisite"}]}})";

    remote.Send(tiles(newGroup) + "," + late);
    EXPECT_FALSE(service.TryGetGroupForExperiment("Tiles")) << "nothing is applied before the start says so";
    service.Init();
    service.ApplyExperiments();
    EXPECT_EQ(service.CreateExperimentGroupAssignmentsString(), "T:N Late:!");
    EXPECT_THAT(service.GetActiveExperimentsAnalyticsMessage(), testing::ElementsAre("Tiles > New", std::nullopt));

    remote.Send(tiles(R"({"Name": "Old"}, )" + newGroup));
    EXPECT_EQ(configuration.TryGetValue(GameConfigurationStringEnum::FTUEVariation), "x") << "no new draw";
    EXPECT_EQ(service.GenerateDestructiveExperimentGroupDistributionTestReport(4),
              "Experiment Group Distribution Test after 4 iterations:\n  Tiles\n    Old: 4 (100.0%)\n"
              "Restoring original group New to experiment Tiles\n");

    Account().Strings().Set("EXPE_Tiles", "New");
    remote.Send(tiles(R"({"Name": "Old"})"));
    EXPECT_EQ(service.TryGetGroupForExperiment("Tiles"), "Old");
    EXPECT_FALSE(configuration.TryGetValue(GameConfigurationStringEnum::FTUEVariation));

    remote.Send(late);
    EXPECT_FALSE(service.TryGetGroupForExperiment("Tiles"));
}

// The experiment may be meant for a later version of the game, in which the player is to find his old group.
TEST_F(RemoteExperiments, AnExperimentThatCannotBeReadAnyMoreKeepsItsGroup) {
    const auto offer = [&](const char* condition) {
        server.Content().Put("settings/Experiments.json", fmt::format(R"({{"type": "kq.experiment-settings-model.v1", "payload": {{
            "Priority": 1, "Experiments": [{{"Profile": {{"Name": "Tiles", "Groups": [{{"Name": "New"}}], "Prerequisites": [{}]}}}},
            {{"Profile": {{"Name": "Sound", "Groups": [{{"Name": "On"}}]}}}}]}}}})",
                                                                      condition));
    };
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    offer("");
    ASSERT_TRUE(RefreshSettings());
    AllowError("Impossible to deserialise the remote data");
    offer(R"({"Type": "LaterPrerequisite"})");
    ASSERT_TRUE(RefreshSettings());
    EXPECT_EQ(Service<GameExperimentsService>().CreateExperimentGroupAssignmentsString(), "Tiles:New Sound:On");
    EXPECT_EQ(Account().Strings().TryGetValue("EXPE_Tiles"), "New");
}

struct FMVariant : framework::FlowViewMono, framework::IExperimentFlowMonoVariant, framework::IFlowMonoVariantPrerequisites {
    std::string experiment, group;
    std::shared_ptr<framework::PrerequisiteCollectionSO> conditions = std::make_shared<framework::PrerequisiteCollectionSO>();

    const std::string& TargetExperiment() const override { return experiment; }
    const std::string& TargetGroup() const override { return group; }
    engine::Maybe<const framework::PrerequisiteCollectionSO> Prerequisites() const override { return conditions.get(); }
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<framework::FVMonoBase>(*this); }
};

TEST_F(Experiments, ViewsComeInTheVariantThatIsMeantForThePlayer) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    engine::Stage& stage = Game().Engine().GetStage();
    const auto variant = [&](const char* experiment, const char* group, const char* conditions) -> framework::FlowView* {
        auto& mono = stage.Create("Variant").Add<FMVariant>();
        mono.experiment = experiment;
        mono.group = group;
        foundation::Json::Populate(fmt::format(R"({{"Prerequisites": [{}]}})", conditions), *mono.conditions);
        return &mono.GetFlowView();
    };
    auto* const special = variant("Tiles", "New", R"({"Type": "AccountTagPrerequisitePackage", "Data": {"m_value": "Veteran"}})");
    variant("", "", "");
    auto* const usual = variant("", "", "");
    variant("", "New", R"({"Type": "AlwaysFalsePrerequisite"})");

    using ByGroup = framework::FlowViewMonoExperimentVariantProvider<FMVariant>;
    using ByConditions = framework::FlowViewMonoPrerequisiteVariantProvider<FMVariant>;
    ByGroup byGroup(stage, Service<GameExperimentsService>());
    ByConditions byConditions(stage, Service<conditions::PrerequisitePackageProviderService>());
    EXPECT_EQ(byGroup.Request({})->View().Get(), usual);
    EXPECT_EQ(byConditions.Request({})->View().Get(), usual);

    Account().Strings().Set("EXPE_Tiles", "New");
    Account().SetTag("Veteran", true);
    EXPECT_EQ(byGroup.Request({})->View().Get(), special);
    EXPECT_EQ(byConditions.Request({})->View().Get(), special);
}

}  // namespace
}  // namespace experiments
