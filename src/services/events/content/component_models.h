/*
 * The data shapes of an event's components, from the small parts such as rules and credits up to
 * the component kinds themselves. Each kind derives from one shared template, names its type and
 * version, and keeps its content in a member called data. Describe ties that content to keys, and
 * some kinds also override FindSlips to report content that can be read but makes no sense. The
 * collectable items, criteria and level groups are further gathered by the event's proxies, which
 * read data directly. Members ending in Rel are plain texts that the models don't resolve.
 */
#pragma once

#include <optional>

#include "engine/base/list.h"
#include "services/events/content/event_component.h"

// The kinds of component that every event may have.
namespace events {

// One number for a rule's formula. A goal reports a value of 0 or less as a slip, so the default
// of 0 doesn't pass for a filled one.
struct FormulaValuesModel {
    std::string label;
    std::string id;
    int value = 0;

    void Describe(engine::Fields& f);
};

// One condition of a goal.
struct RuleModel {
    std::string collectableItemRel;
    std::string type;  // what the rule counts
    // Must be a comparison that RuleFunctions knows, or FindSlips of the goal reports it.
    std::string comparator;
    // Decides how many values make sense: the constant formula takes exactly one.
    std::string formulaType;
    engine::List<FormulaValuesModel> values;

    void Describe(engine::Fields& f);
};

// One condition of a reward.
struct RulesModel {
    // Must be a condition that Reward knows; the comparators of RuleModel are another set of
    // texts.
    std::string comparator;
    std::string goalRel;

    void Describe(engine::Fields& f);
};

// Also the base of CreditsModel, which adds fallback items and describes these members in its own
// way.
struct CreditableItem {
    std::string currency;
    std::string creditType;
    int quantity = 0;

    void Describe(engine::Fields& f);
};

// What a reward gives. Unlike its fallback items it may lack any member, and its names have no hyphens.
struct CreditsModel : CreditableItem {
    // Of the base type, so a fallback item can't have fallback items in turn.
    engine::List<CreditableItem> fallbackItems;

    // Hides the base's Describe. Since neither is virtual, the static type decides which one is
    // used.
    void Describe(engine::Fields& f);
};

// Fixes the Required style for the data of every kind below. A kind passes itself as the argument,
// so that the template can reach its typeAndVersion and data.
template <class Kind>
using FrameworkComponent = ComponentWithData<Kind, engine::FieldStyle::Required>;

// Its proxy gathers data.type from each of these into the set of items that the event collects.
struct ComponentCollectableItemsModel : FrameworkComponent<ComponentCollectableItemsModel> {
    static constexpr const char* typeAndVersion = "collectable-item-v1";
    struct DataModel {
        std::string type;  // the item's id
        std::string itemGroupRel;
        std::string viewRel;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentCriterionModel : FrameworkComponent<ComponentCriterionModel> {
    // The version is part of the text, so a changed version makes it a different text.
    static constexpr const char* typeAndVersion = "criterion-v1";
    struct DataModel {
        std::string type;
        // A text, though the proxy wants a whole number: spaces around it are trimmed, and
        // anything else that isn't a number leaves the criterion without a value.
        std::string value;

        void Describe(engine::Fields& f);
    } data;

    std::vector<std::string> FindSlips() const override;
};

// Without any rules a goal counts as reached at once, which FindSlips reports along with faulty
// rules.
struct ComponentGoalsModel : FrameworkComponent<ComponentGoalsModel> {
    static constexpr const char* typeAndVersion = "goal-v3";
    struct DataModel {
        std::string goalType;
        engine::List<RuleModel> rules;

        void Describe(engine::Fields& f);
    } data;

    std::vector<std::string> FindSlips() const override;
};

// Joins what is won, in credits, to the conditions for winning it, in rules. FindSlips expects at
// least one of each.
struct ComponentRewardsModel : FrameworkComponent<ComponentRewardsModel> {
    static constexpr const char* typeAndVersion = "reward-v2";
    struct DataModel {
        engine::List<RulesModel> rules;
        engine::List<CreditsModel> credits;
        std::string type;
        std::string rewardViewRel;
        // Not required in the data, like additionalUnlockCriteria below; both are then empty
        // texts.
        std::string iapId;
        std::string additionalUnlockCriteria;

        void Describe(engine::Fields& f);
    } data;

    std::vector<std::string> FindSlips() const override;
};

struct ComponentLevelGroupsModel : FrameworkComponent<ComponentLevelGroupsModel> {
    static constexpr const char* typeAndVersion = "level-group-v1";
    struct DataModel {
        // Copied by ComponentProxyLevelGroups, which hands the list out under the component's rel.
        engine::List<int> levels;

        void Describe(engine::Fields& f);
    } data;
};

// The framework only checks and keeps the components of the kinds below.

struct ComponentDistributionsModel : FrameworkComponent<ComponentDistributionsModel> {
    static constexpr const char* typeAndVersion = "distribution-v2";
    struct DataModel {
        float chance = 0;
        // Empty stands for null in the data, which differs from a limit of 0.
        std::optional<int> maxItemsPerLevel;
        std::string levelGroupRel;
        std::string distributionViewRel;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentGameTasksModel : FrameworkComponent<ComponentGameTasksModel> {
    static constexpr const char* typeAndVersion = "task-v1";
    struct DataModel {
        std::string taskId;
        std::string taskValue;
        // A number, whereas taskValue is a text; the data has to follow suit.
        int rewardValue = 0;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentItemDistributionsModel : FrameworkComponent<ComponentItemDistributionsModel> {
    static constexpr const char* typeAndVersion = "item-distribution-v1";
    struct DataModel {
        engine::List<std::string> distributions;
        std::string itemGroupRel;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentItemGroupsModel : FrameworkComponent<ComponentItemGroupsModel> {
    static constexpr const char* typeAndVersion = "item-group-v1";
    struct DataModel {
        std::string viewRel;
        // A list of texts, not of components.
        engine::List<std::string> gameplayItems;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentLevelCriteriaGroupsModel : FrameworkComponent<ComponentLevelCriteriaGroupsModel> {
    static constexpr const char* typeAndVersion = "level-criteria-group-v1";
    struct DataModel {
        engine::List<std::string> levelCriteriaRels;

        void Describe(engine::Fields& f);
    } data;
};

// Has the members of ComponentCriterionModel but is a class of its own, so ComponentProxyCriteria,
// which asks for that class only, doesn't pick it up.
struct ComponentLevelCriterionModel : FrameworkComponent<ComponentLevelCriterionModel> {
    static constexpr const char* typeAndVersion = "level-criterion-v1";
    struct DataModel {
        std::string type;
        std::string value;

        void Describe(engine::Fields& f);
    } data;
};

struct ComponentTiersModel : FrameworkComponent<ComponentTiersModel> {
    static constexpr const char* typeAndVersion = "tier-v1";
    struct DataModel {
        // The rankings are kept as text and no method here turns them into numbers.
        std::string tierUpRankings;
        std::string tierDownRanking;
        std::string previousTier;
        std::string nextTier;

        void Describe(engine::Fields& f);
    } data;
};

}  // namespace events
