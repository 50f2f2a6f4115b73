#include "game/events/race/race_rewards_module.h"

#include "services/events/saved/saved_records.h"

namespace events {

void RaceRewardsModule::RaceReward::TakeRulesOf(const Goal& goal) {
    const auto place = std::ranges::find(goal.Rules, k_positionRuleType, &GoalRule::Type);
    if (place != goal.Rules.end()) position = place->TryGetRuleValue().value_or(std::numeric_limits<int>::min());

    const auto races = std::ranges::find(goal.Rules, "race-index", &GoalRule::Type);
    const std::optional<int> index = races == goal.Rules.end() ? std::nullopt : races->TryGetRuleValue();
    if (!index) return;
    const std::string& comparator = races->Comparator;
    if (comparator == "=" || comparator == ">=") firstRace = *index;
    if (comparator == "=" || comparator == "<=") lastRace = *index;
    if (comparator == ">") firstRace = engine::SaturatedSum(*index, 1);
    if (comparator == "<") lastRace = engine::SaturatedSum(*index, -1);
}

void RaceRewardsModule::Initialise() {
    m_raceRewards.clear();
    m_highestRaceIndex = 0;
    for (const RewardPtr& reward : m_rewards) {
        RaceReward entry{reward};
        for (const GoalPtr& goal : reward->GetGoals()) entry.TakeRulesOf(*goal);
        if (entry.position < 0) continue;
        m_highestRaceIndex = std::max(m_highestRaceIndex, entry.LastRace());
        m_raceRewards.Add(entry);
    }
}

RewardPtr RaceRewardsModule::TryGetRewardForRank(int rank) const {
    const int race = std::min(m_raceIndex(), m_highestRaceIndex);
    for (const RaceReward& entry : m_raceRewards) {
        if (entry.position == rank && entry.firstRace <= race && race <= entry.LastRace()) return entry.reward;
    }
    return nullptr;
}

}  // namespace events
