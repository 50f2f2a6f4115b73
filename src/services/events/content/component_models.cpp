#include "services/events/content/component_models.h"

#include "engine/data/fields.h"
#include "kit/foundation/hyphenated_naming_strategy.h"

namespace events {

static constexpr engine::FieldStyle k_required = engine::FieldStyle::Required;

void FormulaValuesModel::Describe(engine::Fields& f) { f("label", label)("id", id)("value", value); }

void RuleModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("collectableItemRel", collectableItemRel, k_required)("type", type, k_required)("comparator", comparator, k_required);
    names("formulaType", formulaType, k_required)("values", values, k_required);
}

void RulesModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("comparator", comparator, k_required)("goalRel", goalRel);
}

void CreditableItem::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("currency", currency, k_required)("creditType", creditType, k_required)("quantity", quantity, k_required);
}

void CreditsModel::Describe(engine::Fields& f) {
    f("currency", currency)("creditType", creditType)("quantity", quantity)("fallbackItems", fallbackItems);
}

void ComponentCollectableItemsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("type", type, k_required)("itemGroupRel", itemGroupRel, k_required)("viewRel", viewRel, k_required);
}

void ComponentCriterionModel::DataModel::Describe(engine::Fields& f) { f("type", type, k_required)("value", value, k_required); }

void ComponentGoalsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("goalType", goalType)("rules", rules, k_required);
}

void ComponentRewardsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("rules", rules, k_required)("credits", credits, k_required)("type", type, k_required);
    names("rewardViewRel", rewardViewRel, k_required)("iapId", iapId)("additionalUnlockCriteria", additionalUnlockCriteria);
}

void ComponentLevelGroupsModel::DataModel::Describe(engine::Fields& f) { f("levels", levels, k_required); }

void ComponentDistributionsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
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
    foundation::HyphenatedNamingStrategy names(f);
    names("viewRel", viewRel, k_required)("gameplayItems", gameplayItems, k_required);
}

void ComponentLevelCriteriaGroupsModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("levelCriteriaRels", levelCriteriaRels, k_required);
}

void ComponentLevelCriterionModel::DataModel::Describe(engine::Fields& f) { f("type", type, k_required)("value", value, k_required); }

void ComponentTiersModel::DataModel::Describe(engine::Fields& f) {
    foundation::HyphenatedNamingStrategy names(f);
    names("tierUpRankings", tierUpRankings, k_required)("tierDownRanking", tierDownRanking, k_required)("previousTier", previousTier,
                                                                                                        k_required);
    names("nextTier", nextTier, k_required);
}

}  // namespace events
