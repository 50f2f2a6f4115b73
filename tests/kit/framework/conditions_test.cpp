/*
 * Checks conditions that are read from JSON and judged against a package of named values, and the
 * lists that evaluate them again on a callback. The first tests go from text through Read to a
 * collection, then ask it about the values from Package. They cover what counts as met, what can't
 * be read, how conditions are written back and how far along a comparison is. The last test
 * replaces the linkups of a callback service with fakes, so that it can fire a registered callback
 * by hand.
 */
#include <gmock/gmock.h>

#include "engine/data/type_registry.h"
#include "engine/data/value.h"
#include "kit/foundation/json.h"
#include "kit/framework/conditions/package_prerequisites.h"
#include "kit/framework/conditions/prerequisite_instance.h"
#include "log_lines.h"

using namespace framework;

namespace {

// Throws engine::Error on the first thing it can't make sense of. The test that needs to go on
// after a problem uses its own reader instead.
PrerequisiteCollection Read(const std::string& json) { return foundation::Json::Deserialize<PrerequisiteCollection>(json); }

// Holds values of several types, so that a comparison also has to convert: an integer condition
// meets the text "7" and the fraction 2.5, a bool condition meets the number 5.
PrerequisitePackage Package() {
    PrerequisitePackage package;
    package.Set("Level", 5);
    package.Set("Text", "7");
    package.Set("Ratio", 2.5);
    package.Set("Flag", true);
    package.Set("Word", "teapot");
    package.Set("ContentQuality", content::ContentQuality::Medium);
    return package;
}

TEST(PrerequisiteTest, AreMetAsDataSays) {
    // An empty list is met, because nothing in it fails, while an empty OR is not, because nothing
    // in it holds. Further down the cases put Data before Type, give an enum by name and by
    // number, and name a type with and without its namespace.
    const std::pair<const char*, bool> cases[] = {
        {R"([])", true},
        {R"([{"Type": "ORPrerequisite", "Data": {"Prerequisites": []}}])", false},
        {R"([{"Type": "PackageIntComparisonPrerequisite", "Data": {"Target": 5, "PackageKey": "Level", "Comparison": 6}}])", true},
        {R"([{"Data": {"Target": 5, "PackageKey": "Level", "Comparison": 4}, "Type": "PackageIntComparisonPrerequisite"}])", false},
        {R"([{"Type": "PackageIntComparisonPrerequisite", "Data": {"Target": 7, "PackageKey": "Text", "Comparison": 2}}])", true},
        {R"([{"Type": "PackageIntComparisonPrerequisite", "Data": {"Target": 2, "PackageKey": "Ratio", "Comparison": 2}}])", true},
        {R"([{"Type": "PackageIntComparisonPrerequisite", "Data": {"PackageKey": "Missing", "Comparison": 7}}])", false},
        {R"([{"Type": "PackageBoolComparisonPrerequisite", "Data": {"Target": true, "PackageKey": "Level", "Comparison": 0}}])", true},
        {R"([{"Type": "PackageStringCheckPrerequisite", "Data": {"Target": "pot", "PackageKey": "Word", "Comparison": "Contains"}}])",
         true},
        {R"([{"Type": "PackageStringCheckPrerequisite", "Data": {"Target": "pot", "PackageKey": "Word", "Comparison": 1}}])", true},
        {R"([{"Type": "ContentQualityPrerequisite", "Data": {"ContentQuality": 1, "Comparison": 3}}])", true},
        {R"([{"Type": "ApplicationPlatformPrerequisite", "Data": {"Platform": 11, "Comparison": 2}}])", false},
        {R"([{"Type": "ORPrerequisite", "Data": {"Prerequisites": [
                {"Type": "ApplicationPlatformPrerequisite", "Data": {"Platform": 8, "Comparison": 3}},
                {"Type": "Quorvel.Framework.Prerequisites.ApplicationPlatformPrerequisite", "Data": {"Platform": 11, "Comparison": 3}}]}}])",
         true},
    };
    LogLines log;
    for (const auto& [json, isMet] : cases) EXPECT_EQ(Read(json).CheckPrerequisites(Package()), isMet) << json;
    // Counts over the whole table: one warning from all cases together and no error, although one
    // case asks for a key that the package lacks.
    EXPECT_EQ(log.warnings.size(), 1u);
    EXPECT_TRUE(log.errors.empty());
}

TEST(PrerequisiteTest, OnlyPrerequisitesCanBeNamed) {
    // In turn an unknown type, a type name that is no prerequisite, a null entry and an entry
    // without a type.
    for (const char* json : {R"([{"Type": "Nonsense"}])", R"([{"Type": "PrerequisiteCollectionSO", "Data": {}}])", "[null]", "[{}]"}) {
        EXPECT_THROW(Read(json), engine::Error) << json;
    }
}

// A condition that can't be read counts as not met: an offer that nobody sees does less harm than one that everybody gets.
TEST(PrerequisiteTest, AConditionThatNobodyUnderstandsIsNotMet) {
    // Counts problems instead of throwing, so reading runs to its end and leaves a collection that
    // can be asked whether it is met.
    struct Gatherer : engine::DataReader {
        void OnProblem(const engine::DataError&) override { ++problems; }
        int problems = 0;
    };
    // Would be met as an entry of a list. Here it stands without the brackets, so the collection
    // has to report it and count as not met.
    const char* const k_met =
        R"({"Type": "PackageIntComparisonPrerequisite", "Data": {"Target": 5, "PackageKey": "Level", "Comparison": 6}})";
    for (const std::string& json :
         {std::string(R"([{"Type": "Nonsense"}])"), std::string("[null]"), std::string(k_met), std::string("7")}) {
        Gatherer reader;
        PrerequisiteCollection conditions;
        // The collection starts out empty, and an empty one is met. A problem while reading must
        // therefore leave a mark in it, or the faulty condition would let everybody through.
        engine::DataForm<PrerequisiteCollection>::Read(conditions, engine::ParseJson(json), reader);
        EXPECT_FALSE(conditions.CheckPrerequisites(Package())) << json;
        EXPECT_GT(reader.problems, 0) << json;
    }
}

TEST(PrerequisiteTest, AreWrittenAsTheyAreRead) {
    // The texts are compared as a whole, so the order of the members, the full type names and the
    // spelling of numbers such as 0.5 all matter.
    const std::string json =
        R"([{"Type":"Quorvel.Framework.Prerequisites.ORPrerequisite","Data":{"Prerequisites":[{"Type":"Quorvel.Framework.Prerequisites.PackageIntComparisonPrerequisite",)"
        R"("Data":{"ProgressWeight":0.5,"Target":3,"PackageKey":"Level","Comparison":4}}]}}])";
    EXPECT_EQ(foundation::Json::Serialize(Read(json)), json);
}

TEST(ComparisonTest, ProgressRunsFromBaseToTarget) {
    struct Case {
        const char* data;
        bool met;
        float progress;
    };
    // Level is 5 and the base is 0 unless given, so a target of 10 yields 5/10. With comparison 4
    // the target itself doesn't count as met, the span grows by one and the share is 5/11. A base
    // of 6 would give -1/4, which is held at 0, and a base equal to the target leaves no span to
    // divide by, yet gives 1.
    const Case cases[] = {
        {R"({"Target": 10, "PackageKey": "Level", "Comparison": 6})", false, 0.5f},
        {R"({"Target": 10, "PackageKey": "Level", "Comparison": 4})", false, 5.f / 11},
        {R"({"Target": 4, "PackageKey": "Level", "Comparison": 6, "ComparisonBaseValue": 4})", true, 1},
        {R"({"Target": 4, "PackageKey": "Level", "Comparison": 6})", true, 1},
        {R"({"Target": 10, "PackageKey": "Level", "Comparison": 6, "ComparisonBaseValue": 6})", false, 0},
        {R"({"Target": 10, "PackageKey": "Level", "Comparison": 7})", true, 1},
    };
    for (const Case& c : cases) {
        PackageIntComparisonPrerequisite prerequisite;
        // Populate fills an existing object from the bare Data part, without Type, and members
        // that the text doesn't mention keep their defaults.
        foundation::Json::Populate(c.data, prerequisite);
        const auto progress = prerequisite.TryGetProgress(Package());
        ASSERT_TRUE(progress) << c.data;
        EXPECT_EQ(progress->met, c.met) << c.data;
        EXPECT_FLOAT_EQ(progress->share, c.progress) << c.data;
    }
    // Created after the loop, so it counts just the two calls below. Each logs one error, and
    // progress comes back empty instead of as a share of 0.
    LogLines log;
    PackageIntComparisonPrerequisite notEqual;
    foundation::Json::Populate(R"({"PackageKey": "Level", "Comparison": 5})", notEqual);
    EXPECT_FALSE(notEqual.IsMet(Package()));
    EXPECT_FALSE(notEqual.TryGetProgress(Package()));
    EXPECT_EQ(log.errors.size(), 2u);
}

class Goal : public PrerequisiteInstanceBase {
public:
    using PrerequisiteInstanceBase::PrerequisiteInstanceBase;
    bool Met() const override { return evaluations > 0; }
    float Progress() const override { return 0; }
    void Evaluate() override { ++evaluations; }
    int evaluations = 0;
};

// Counts its own evaluations apart from those of its instances and passes the call on only when
// asked to. That lets the test tell a check of the list from an evaluation of everything in it.
class Goals : public PrerequisiteInstanceListBase {
public:
    using PrerequisiteInstanceListBase::PrerequisiteInstanceListBase;
    bool Met() const override { return false; }
    float Progress() const override { return 0; }
    void Evaluate(bool evaluatePrerequisites) override {
        ++evaluations;
        for (const auto& instance : Instances()) {
            if (evaluatePrerequisites) instance->Evaluate();
        }
    }
    int evaluations = 0;
};

// A link for callbacks that takes every prerequisite, or none, and calls back on demand.
class TestLinkup : public IPrerequisiteCallbackLinkup {
public:
    explicit TestLinkup(bool takes) : m_takes(takes) {}
    bool LinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) override {
        if (m_takes) registrations.push_back(registration);
        return m_takes;
    }
    bool UnlinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) override {
        // Erases every registration equal to the given one and tells whether there was any.
        return std::erase(registrations, registration) > 0;
    }
    std::vector<PrerequisiteDelegatePair> registrations;

private:
    bool m_takes;
};

class TestCallbacks : public PrerequisiteCallbackServiceBase {
public:
    TestCallbacks() {
        // The linkup for this type refuses, so a registration has to move on to the general one,
        // which accepts it.
        m_typeLinkups[typeid(ORPrerequisite)] = std::make_unique<TestLinkup>(false);
        m_evaluatedLinkup = std::make_unique<TestLinkup>(true);
    }
    // The cast holds because the constructor puts a TestLinkup there; replacing that linkup with
    // another type would break it.
    std::vector<PrerequisiteDelegatePair>& Registrations() { return static_cast<TestLinkup&>(*m_evaluatedLinkup).registrations; }
};

TEST(PrerequisiteInstanceTest, CallbackEvaluatesOneAndChecksAll) {
    LogLines log;
    Goals goals("Step", PrerequisiteInstanceListBase::CallbackResponseModeEnum::EvaluateOneAndCheckAll);
    // Each goal gets a prerequisite of its own, since the callback finds the goal to evaluate by
    // the prerequisite it is handed.
    const auto first = std::make_shared<Goal>(std::make_shared<ORPrerequisite>());
    const auto second = std::make_shared<Goal>(std::make_shared<ORPrerequisite>());
    goals.AddPrerequisiteInstance(first);
    goals.AddPrerequisiteInstance(second);
    TestCallbacks callbacks;
    goals.RegisterWith(callbacks);
    ASSERT_EQ(callbacks.Registrations().size(), 2u);
    // The second registration belongs to the second goal. Firing it evaluates that goal once and
    // the list once, and leaves the first goal at 0.
    const PrerequisiteDelegatePair registration = callbacks.Registrations()[1];
    registration.delegate(*registration.prerequisite);
    EXPECT_EQ(first->evaluations, 0);
    EXPECT_EQ(second->evaluations, 1);
    EXPECT_EQ(goals.evaluations, 1);
    // The type is the same but the object is none of the list's own, so there is no goal to
    // evaluate and the call throws.
    EXPECT_THROW(goals.EvaluationCallback(ORPrerequisite()), engine::Error);
    goals.UnregisterFrom(callbacks);
    EXPECT_TRUE(callbacks.Registrations().empty());
}

}  // namespace
