#include "game/world_ui/concepts/concept_introduction_monitor.h"

#include <memory>

#include "game/match_scene/boosts/boost_unlocks.h"
#include "rules/account/game_account.h"

namespace world_ui {

using account::InGameBoostType;

account::GameAccountConceptIntroductionProgress<InGameBoostType>& InGameBoostIntroductionMonitor::Progress() {
    return m_gameAccountService.Account().InGameBoostIntroductionProgress();
}

// What was pending may have been so for another account.
void InGameBoostIntroductionMonitor::Refresh() {
    using enum account::ConceptIntroductionStateEnum;
    m_pendingConcept.Clear();
    for (const InGameBoostType boost : engine::EnumValues<InGameBoostType>()) {
        const auto status = Progress().GetConceptIntroductionStatus(boost);
        if (status == RewardPaid || (status == NotIntroduced && !m_boostUnlockService.IsInGameBoostRewardDue(boost))) continue;
        if (status == NotIntroduced) Progress().MarkConceptIntroduced(boost);
        m_pendingConcept.Set(boost, Introduce(boost));
    }
}

IntroducedConcept<InGameBoostType> InGameBoostIntroductionMonitor::Introduce(InGameBoostType boost) const {
    IntroducedConcept<InGameBoostType> introduced{
        .Concept = boost,
        .NameLocalisationKey = match_scene::BoostTypeUtils::GetLocalisedTextKeyForInGameBoostName(boost),
        .DescriptionLocalisationKey = match_scene::BoostTypeUtils::GetLocalisedTextKeyForInGameBoostDescription(boost)};
    if (const auto reward = m_boostUnlockService.GetInGameBoostIntroductionRewardData(boost)) {
        introduced.Rewards.Add(std::make_shared<account::InventoryItem>(reward->AsInventoryAmount()));
    }
    return introduced;
}

}  // namespace world_ui
