#pragma once

#include <string>

#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"
#include "rules/account/facets/concept_introduction_progress.h"
#include "rules/account/game_account_provider.h"
#include "rules/account/rewards/inventory_items.h"

namespace match_scene {
class MatchGameBoostUnlockService;
}

namespace world_ui {

// Something new, as its introduction shows it.
template <class T>
struct IntroducedConcept {
    T Concept{};
    engine::List<inventory::ItemPtr> Rewards;  // may be empty
    std::string NameLocalisationKey;
    std::string DescriptionLocalisationKey;
};

// Finds the things of one kind that are due to be introduced. A thing stays due until its reward has been paid.
template <class T>
class ConceptIntroductionMonitorBase {
public:
    virtual ~ConceptIntroductionMonitorBase() = default;

    virtual void Refresh() = 0;

    bool HasPendingConcepts() const { return !m_pendingConcept.empty(); }
    engine::List<IntroducedConcept<T>> GetPendingConcepts() const {
        engine::List<IntroducedConcept<T>> pending;
        for (const auto& [key, introduced] : m_pendingConcept) pending.Add(introduced);
        return pending;
    }

    void MarkConceptRewardPaid(T introduced) { Progress().MarkConceptRewardPaid(introduced); }
    void ClearPendingConcept(T introduced) { m_pendingConcept.Remove(introduced); }

protected:
    virtual account::GameAccountConceptIntroductionProgress<T>& Progress() = 0;

    engine::OrderedMap<T, IntroducedConcept<T>> m_pendingConcept;
};

// Finds the tools of a level that are new to the player.
class InGameBoostIntroductionMonitor : public ConceptIntroductionMonitorBase<account::InGameBoostType>, public framework::IService {
public:
    InGameBoostIntroductionMonitor(account::GameAccountProvider& gameAccountService,
                                   match_scene::MatchGameBoostUnlockService& boostUnlockService)
        : m_gameAccountService(gameAccountService), m_boostUnlockService(boostUnlockService) {}

    void Refresh() override;

protected:
    account::GameAccountConceptIntroductionProgress<account::InGameBoostType>& Progress() override;

private:
    IntroducedConcept<account::InGameBoostType> Introduce(account::InGameBoostType boost) const;

    account::GameAccountProvider& m_gameAccountService;
    match_scene::MatchGameBoostUnlockService& m_boostUnlockService;
};

}  // namespace world_ui
