/*
 * Holds the shapes in which the backend answers about the goals, rewards and tiers of an event.
 * Plain models carry the data, and the response types add the media type that a request asks for.
 * A list answer keeps its models in a vector with links of its own, while a single answer inherits
 * its model, so the model's fields are those of the answer itself.
 */
#pragma once

#include "engine/base/ordered.h"
#include "services/backend/core/responses.h"

// The goals, rewards and tiers of an event, singly and in lists.
namespace dlc {

struct RulesDataModel {
    engine::OrderedMap<std::string, std::string> data;
    std::string comparator;

    void Describe(engine::Fields& f);
};

struct GoalsModel {
    std::vector<RulesDataModel> rules;
    std::string name;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

// Its Describe hides that of GoalsModel and doesn't override it, as neither is virtual. Described
// through a GoalsModel reference, a reward would lose credit and type.
struct RewardsModel : GoalsModel {
    std::vector<engine::OrderedMap<std::string, std::string>> credit;
    std::string type;

    void Describe(engine::Fields& f);
};

struct TiersModel {
    engine::OrderedMap<std::string, std::string> attributes;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct EventGoalsResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.goals.full.v1+json";

    std::vector<GoalsModel> eventGoals;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct EventRewardsResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.rewards.full.v1+json";

    std::vector<RewardsModel> eventRewards;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct EventTiersResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.tier-list.v1+json";

    std::vector<TiersModel> eventTiers;
    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
};

struct EventRewardResponse : backend::BaseResponse, RewardsModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.reward.v1+json";

    std::string rewardType;

    void Describe(engine::Fields& f);
};

// Adds no fields to the goal, only the media type under which a single one is asked for.
struct EventGoalResponse : backend::BaseResponse, GoalsModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.goal.v1+json";
};

struct EventTierResponse : backend::BaseResponse, TiersModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.events.tier.v1+json";
};

}  // namespace dlc
