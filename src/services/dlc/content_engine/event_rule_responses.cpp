/*
 * Ties the JSON names of an event's goals, rewards and tiers to the fields that hold them, all
 * marked Required. The list answers nest the smaller models: each goal in "event-goals" is
 * described by GoalsModel, and each of its rules by RulesDataModel.
 */
#include "services/dlc/content_engine/event_rule_responses.h"

#include "engine/data/fields.h"

namespace dlc {

using engine::FieldStyle;

void RulesDataModel::Describe(engine::Fields& f) {
    f("data", data, FieldStyle::Required);
    f("comparator", comparator, FieldStyle::Required);
}

void GoalsModel::Describe(engine::Fields& f) {
    f("rules", rules, FieldStyle::Required);
    f("name", name, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void RewardsModel::Describe(engine::Fields& f) {
    // The base comes first, so a reward carries rules, name and links as a goal does, beside its
    // own credit and type.
    GoalsModel::Describe(f);
    f("credit", credit, FieldStyle::Required);
    f("type", type, FieldStyle::Required);
}

void TiersModel::Describe(engine::Fields& f) {
    f("attributes", attributes, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void EventGoalsResponse::Describe(engine::Fields& f) {
    f("event-goals", eventGoals, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void EventRewardsResponse::Describe(engine::Fields& f) {
    f("event-rewards", eventRewards, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void EventTiersResponse::Describe(engine::Fields& f) {
    f("event-tiers", eventTiers, FieldStyle::Required);
    f("links", links, FieldStyle::Required);
}

void EventRewardResponse::Describe(engine::Fields& f) {
    // The reward's fields lie beside "reward-type" at the top of the answer, not in an object of
    // their own.
    RewardsModel::Describe(f);
    f("reward-type", rewardType, FieldStyle::Required);
}

}  // namespace dlc
