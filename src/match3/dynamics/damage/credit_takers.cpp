/*
 * Passes the credit for an entity to those who count it, and sets up the indicator that shows the
 * count. A credit goes out once to its current taker; a combined taker forwards it to several, and
 * a storing taker keeps the entities that pass its filter. The first one stored prepares the
 * indicator through the lifecycle of the taker's own entity.
 */
#include "match3/dynamics/damage/credit_takers.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/credit_indicators.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/specials/pieces/special_module.h"

namespace match3 {

bool EntitySingleCredit::TryGiveCredit() {
    // Marked as given even when there is no taker, so a taker set later gets nothing from this
    // credit.
    if (std::exchange(m_given, true)) return false;
    if (m_currentCreditTaker) m_currentCreditTaker->ReceiveCredit(*this);
    return true;
}

IEntityCreditTaker& CombinedEntityCreditTaker::CombineWithExisting(MatchLife& match, IEntityCreditTaker& incoming,
                                                                   Maybe<IEntityCreditTaker> existing) {
    if (!existing) return incoming;
    // An existing combination grows in place instead of being wrapped again: A and B become {A,
    // B}, and C then makes it {A, B, C}.
    auto* combined = dynamic_cast<CombinedEntityCreditTaker*>(existing.Get());
    if (!combined) {
        combined = &match.New<CombinedEntityCreditTaker>();
        combined->AddCreditTaker(*existing);
    }
    combined->AddCreditTaker(incoming);
    return *combined;
}

void CombinedEntityCreditTaker::ReceiveCredit(IEntityCredit& credit) {
    for (IEntityCreditTaker* taker : OneOrMore(m_creditTakers)) taker->ReceiveCredit(credit);
}

void EntityStoringCreditTakerBase::ReceiveCredit(IEntityCredit& credit) {
    if (ShouldIncludeEntity(credit.Entity())) StoreEntity(credit.Entity());
}

bool EntitySingleTypeSingleCountCreditTaker::ShouldIncludeEntity(const IEntity& entity) const { return entity.EntityType() == m_targetID; }

void EntityIndicatorDelegateCreatingCreditTaker::StoreEntity(IEntity& entity) {
    EntitySingleTypeSingleCountCreditTaker::StoreEntity(entity);
    const Maybe<IEntityLifecycleModule> lifecycle = Entity().Lifecycle();
    // Read after the base class has stored the entity. Later credits stop here, so they add no
    // second indicator or delegate.
    if (Count() != 1 || m_suppressIndicator || !lifecycle) return;
    MatchLife& match = Entity().Match();
    if (m_creationStage == CreditIndicatorCreationStageEnum::LifecycleEnd) {
        lifecycle->TryAddEndDelegate(match.New<EntityCreditLifecycleDelegate>(Entity(), *this, m_indicatorType, m_hold));
    } else {
        // Made at once here, so the end delegate has just to release it, whereas the other branch
        // creates it at the end.
        const Maybe<ICreditIndicator> indicator = EntityCreditIndicatorCreator(Entity(), *this, m_indicatorType, m_hold).Create();
        if (!indicator) return;
        lifecycle->TryAddEndDelegate(match.New<EntityCreditIndicatorReleaseLifecycleDelegate>(*indicator));
    }
    // Both delegates name Credit as their condition flag, so it is raised once one has been
    // offered.
    lifecycle->AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Credit);
}

std::vector<IEntityCreditable*> EntityCreditUtils::GetDestructionCreditablesFromEntity(const IEntity& entity) {
    std::vector<IEntityCreditable*> creditables;
    if (entity.Matching() && entity.Matching()->Color()) creditables.push_back(entity.Matching()->Color().Get());
    if (entity.Special()) creditables.push_back(entity.Special().Get());
    if (entity.Lifecycle()) creditables.push_back(entity.Lifecycle().Get());
    return creditables;
}

}  // namespace match3
