#include "game/world_ui/concepts/concept_introduction_monitor.h"

#include <memory>

#include "rules/account/game_account.h"
#include "rules/match_scene/boosts/boost_unlocks.h"

namespace world_ui {

using account::InGameBoostType;
using account::PreGameBoostType;
using match_scene::BoostTypeUtils;

// Looks anew for boosts to introduce. What was pending is dropped, since it may have been so for another account.
template <class T>
void BoostIntroductionMonitor<T>::Refresh() {
    this->m_pendingConcept.Clear();
    // An error in the settings of one boost is logged, and doesn't keep the others from being introduced.
    for (const T boost : engine::EnumValues<T>()) engine::Guarded("Introducing " + engine::EnumName(boost), [&] { RefreshBoost(boost); });
}

template <class T>
void BoostIntroductionMonitor<T>::RefreshBoost(T boost) {
    using enum account::ConceptIntroductionStateEnum;
    const auto status = this->Progress().GetConceptIntroductionStatus(boost);
    if (status == RewardPaid || (status == NotIntroduced && !IsRewardDue(boost))) return;
    if (status == NotIntroduced) this->Progress().MarkConceptIntroduced(boost);
    IntroducedConcept<T> introduced = TextsOf(boost);
    if (const auto reward = RewardOf(boost)) introduced.Rewards.Add(std::make_shared<account::InventoryItem>(reward->AsInventoryAmount()));
    this->m_pendingConcept.Set(boost, std::move(introduced));
}

template class BoostIntroductionMonitor<InGameBoostType>;
template class BoostIntroductionMonitor<PreGameBoostType>;

account::GameAccountConceptIntroductionProgress<InGameBoostType>& InGameBoostIntroductionMonitor::Progress() {
    return m_gameAccountService.Account().InGameBoostIntroductionProgress();
}
bool InGameBoostIntroductionMonitor::IsRewardDue(InGameBoostType boost) const { return m_boostUnlockService.IsInGameBoostRewardDue(boost); }
IntroducedConcept<InGameBoostType> InGameBoostIntroductionMonitor::TextsOf(InGameBoostType boost) const {
    return {.Concept = boost,
            .NameLocalisationKey = BoostTypeUtils::GetLocalisedTextKeyForInGameBoostName(boost),
            .DescriptionLocalisationKey = BoostTypeUtils::GetLocalisedTextKeyForInGameBoostDescription(boost)};
}
engine::Maybe<const match_scene::IntroductionRewardData> InGameBoostIntroductionMonitor::RewardOf(InGameBoostType boost) const {
    return m_boostUnlockService.GetInGameBoostIntroductionRewardData(boost);
}

account::GameAccountConceptIntroductionProgress<PreGameBoostType>& PreGameBoostIntroductionMonitor::Progress() {
    return m_gameAccountService.Account().PreGameBoostIntroductionProgress();
}
bool PreGameBoostIntroductionMonitor::IsRewardDue(PreGameBoostType boost) const {
    return m_boostUnlockService.IsPreGameBoostRewardDue(boost);
}
IntroducedConcept<PreGameBoostType> PreGameBoostIntroductionMonitor::TextsOf(PreGameBoostType boost) const {
    return {.Concept = boost,
            .NameLocalisationKey = BoostTypeUtils::GetLocalisedTextKeyForPreGameBoostName(boost),
            .DescriptionLocalisationKey = BoostTypeUtils::GetLocalisedTextKeyForPreGameBoostDescription(boost)};
}
engine::Maybe<const match_scene::IntroductionRewardData> PreGameBoostIntroductionMonitor::RewardOf(PreGameBoostType boost) const {
    return m_boostUnlockService.GetPreGameBoostIntroductionRewardData(boost);
}

}  // namespace world_ui
