/*
 * Describes how each kind of event component is read and written, and checks the content of some
 * of them. Each Describe pairs members with keys; most go through a naming strategy that turns
 * names such as itemGroupRel into item-group-rel. The FindSlips methods look at data already read
 * and return one readable line for each slip, or an empty list. They go on after the first slip,
 * so one pass shows everything they look for. They change nothing and rely on the same lookups
 * that the proxies, goals and rewards offer.
 */
#include "services/events/content/component_models.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/hyphenated_naming_strategy.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/progress/reward.h"

namespace events {

// A short name for the style that most fields below share.
static constexpr engine::FieldStyle k_required = engine::FieldStyle::Required;

namespace {

// The form of a text's second name in data: it is read under both names, but written under the first only.
struct ReadOnlyText : engine::DataForm<std::string> {
    static void Read(std::string& target, const engine::Value& from, engine::DataReader& reader) {
        // Null leaves the target alone. Otherwise a null under the second name would wipe out the
        // text already read under the first.
        if (!from.IsNull()) DataForm::Read(target, from, reader);
    }
    // Gives an empty value whatever the text is; together with the OmitNull style this keeps the
    // second name out of written data.
    static engine::Value Write(const std::string&, engine::FieldStyle) { return {}; }
};

}  // namespace

// These names are single words, so they need no naming strategy.
void FormulaValuesModel::Describe(engine::Fields& f) { f("label", label)("id", id)("value", value); }

void RuleModel::Describe(engine::Fields& f) {
    // The strategy wraps f for this call only, so every type that wants hyphenated names makes its
    // own.
    foundation::HyphenatedNamingStrategy names(f);
    names("collectableItemRel", collectableItemRel, k_required)("type", type, k_required)("comparator", comparator, k_required);
    names("formulaType", formulaType, k_required)("values", values, k_required);
}

void RulesModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    // goalRel has no Required style, unlike the comparator, so a condition can be given without
    // naming a goal.
    names("comparator", comparator, k_required)("goalRel", goalRel);
}

void CreditableItem::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("currency", currency, k_required)("creditType", creditType, k_required)("quantity", quantity, k_required);
}

void CreditsModel::Describe(engine::Fields& f) {
    // Describes the inherited members itself instead of calling CreditableItem::Describe, because
    // that would hyphenate the names and require each of them.
    f("currency", currency)("creditType", creditType)("quantity", quantity)("fallbackItems", fallbackItems);
    // Binds creditType a second time, under its hyphenated name. Data with {"credit-type": "x"}
    // fills the same member as data with {"creditType": "x"}, and writing gives only the latter.
    // The first name is described before this one.
    f("credit-type", creditType, engine::TypeOf<std::string, ReadOnlyText>(), engine::FieldStyle::OmitNull);
}

void ComponentCollectableItemsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("type", type, k_required)("itemGroupRel", itemGroupRel, k_required)("viewRel", viewRel, k_required);
}

void ComponentCriterionModel::DataModel::Describe(engine::Fields& f) { f("type", type, k_required)("value", value, k_required); }

// Applies the two conditions that ComponentProxyCriteria also needs: a known type and a whole
// number. A criterion that fails either gives the event no value.
std::vector<std::string> ComponentCriterionModel::FindSlips() const {
    std::vector<std::string> slips;
    if (!engine::ParseWireText<CriterionType>(data.type)) slips.push_back("type: there is no criterion \"" + data.type + "\"");
    // Trims first, as the proxy does, so " 42 " is no slip while "forty" is one. Both this line
    // and the one above can report for the same criterion.
    if (!engine::ParseInt(engine::Trim(data.value))) slips.push_back("value: \"" + data.value + "\" is no whole number");
    return slips;
}

void ComponentGoalsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("goalType", goalType)("rules", rules, k_required);
}

// Looks for goals that would be reached without play and for rules that can't be worked out. A
// constant rule with the values 5 and 0 gives two slips: one for having two numbers, one for the
// 0.
std::vector<std::string> ComponentGoalsModel::FindSlips() const {
    std::vector<std::string> slips;
    if (data.rules.empty()) slips.emplace_back("rules: without any the goal is reached at once");
    for (const RuleModel& rule : data.rules) {
        // An unknown comparator yields nothing that tests true, so the text itself is put into the
        // message.
        if (!RuleFunctions::GetComparator(rule.comparator))
            slips.push_back("comparator: there is no comparison \"" + rule.comparator + "\"");
        // Only the constant formula is held to exactly one number; rules with another formula type
        // may have several.
        if (rule.formulaType == RuleFunctions::ConstantFunctionType && rule.values.size() != 1)
            slips.push_back(fmt::format("values: expected one number, found {}", rule.values.size()));
        for (const FormulaValuesModel& value : rule.values) {
            // Applies to every formula type. The limit is 1: a value of 0 or less is reported.
            if (value.value <= 0) slips.push_back(fmt::format("value: {} is reached at once", value.value));
        }
    }
    return slips;
}

void ComponentRewardsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("rules", rules, k_required)("credits", credits, k_required)("type", type, k_required);
    names("rewardViewRel", rewardViewRel, k_required)("iapId", iapId)("additionalUnlockCriteria", additionalUnlockCriteria);
}

// A reward needs something to give and something to earn it by, so either list being empty is a
// slip. The loops then look at the entries of both.
std::vector<std::string> ComponentRewardsModel::FindSlips() const {
    std::vector<std::string> slips;
    if (data.credits.empty()) slips.emplace_back("credits: there are none to win");
    if (data.rules.empty()) slips.emplace_back("rules: without any the reward is won at once");
    for (const RulesModel& rule : data.rules) {
        // These comparators name conditions of a reward and are checked by Reward, not by
        // RuleFunctions, which knows the comparisons of goals.
        if (!Reward::IsCondition(rule.comparator)) slips.push_back("comparator: there is no condition \"" + rule.comparator + "\"");
    }
    for (const CreditsModel& credit : data.credits) {
        // Checks the credit's own quantity; the quantities of its fallback items aren't looked at
        // here.
        if (credit.quantity <= 0) slips.push_back(fmt::format("quantity: {} {} are nothing", credit.quantity, credit.currency));
    }
    return slips;
}

void ComponentLevelGroupsModel::DataModel::Describe(engine::Fields& f) { f("levels", levels, k_required); }

void ComponentDistributionsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    // maxItemsPerLevel has to be given but may be null, which suits its optional type; the other
    // fields use the plain Required style.
    names("chance", chance, k_required)("maxItemsPerLevel", maxItemsPerLevel, engine::FieldStyle::RequiredOrNull)(
        "levelGroupRel", levelGroupRel, k_required);
    names("distributionViewRel", distributionViewRel, k_required);
}

void ComponentGameTasksModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("taskId", taskId, k_required)("taskValue", taskValue, k_required)("rewardValue", rewardValue, k_required);
}

void ComponentItemDistributionsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("distributions", distributions, k_required)("itemGroupRel", itemGroupRel, k_required);
}

void ComponentItemGroupsModel::DataModel::Describe(engine::Fields& f) {
    // Applies to the keys only. The strings inside gameplayItems are values and keep their
    // spelling.
    foundation::HyphenatedNamingStrategy names(f);
    names("viewRel", viewRel, k_required)("gameplayItems", gameplayItems, k_required);
}

void ComponentLevelCriteriaGroupsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("levelCriteriaRels", levelCriteriaRels, k_required);
}

// The same two keys as an event criterion, but a separate kind with no FindSlips of its own.
void ComponentLevelCriterionModel::DataModel::Describe(engine::Fields& f) { f("type", type, k_required)("value", value, k_required); }

void ComponentTiersModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    // All four are texts, the rankings too, so they are passed on as written and not parsed as
    // numbers.
    names("tierUpRankings", tierUpRankings, k_required)("tierDownRanking", tierDownRanking, k_required)("previousTier", previousTier,
                                                                                                        k_required);
    names("nextTier", nextTier, k_required);
}

}  // namespace events
