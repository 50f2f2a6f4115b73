#pragma once

#include <string>
#include <vector>

#include "match3/core/basics/containers.h"
#include "match3/core/basics/match_life.h"
#include "match3/dynamics/damage/credits.h"

namespace match3 {

class EntitySingleCredit : public IEntityCredit {
public:
    explicit EntitySingleCredit(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const override { return m_entity; }
    Maybe<IEntityCreditTaker> CurrentCreditTaker() const override { return m_currentCreditTaker; }
    bool Given() const override { return m_given; }
    void TryTakeCredit(IEntityCreditTaker& taker) override { m_currentCreditTaker = taker; }
    bool TryGiveCredit() override;

private:
    IEntity& m_entity;
    Maybe<IEntityCreditTaker> m_currentCreditTaker;
    bool m_given = false;
};

// Passes each credit on to several takers, so that several features can count what one remover destroys.
class CombinedEntityCreditTaker : public IEntityCreditTaker {
public:
    // The taker to use: the incoming one alone, or together with the one that is there already.
    static IEntityCreditTaker& CombineWithExisting(MatchLife& match, IEntityCreditTaker& incoming, Maybe<IEntityCreditTaker> existing);

    void AddCreditTaker(IEntityCreditTaker& taker) { m_creditTakers.Add(&taker); }
    void RemoveCreditTaker(IEntityCreditTaker& taker) { m_creditTakers.Remove(&taker); }
    void ReceiveCredit(IEntityCredit& credit) override;

private:
    OneOrMore<IEntityCreditTaker*> m_creditTakers;
};

// Takes note of certain pieces that its entity removes.
class EntityStoringCreditTakerBase : public IEntityCreditTakerSingleCount {
public:
    explicit EntityStoringCreditTakerBase(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const { return m_entity; }
    void ReceiveCredit(IEntityCredit& credit) override;

protected:
    virtual bool ShouldIncludeEntity(const IEntity& entity) const = 0;
    virtual void StoreEntity(IEntity& entity) = 0;

private:
    IEntity& m_entity;
};

// Counts the removed pieces of one type.
class EntitySingleTypeSingleCountCreditTaker : public EntityStoringCreditTakerBase {
public:
    EntitySingleTypeSingleCountCreditTaker(IEntity& entity, std::string targetID)
        : EntityStoringCreditTakerBase(entity), m_targetID(std::move(targetID)) {}

    int Count() const override { return m_count; }

protected:
    bool ShouldIncludeEntity(const IEntity& entity) const override;
    void StoreEntity(IEntity&) override { ++m_count; }

private:
    std::string m_targetID;
    int m_count = 0;
};

enum class CreditIndicatorCreationStageEnum { Immediate, LifecycleEnd };

// Shows its count on the board: from the first piece on, or when its own entity ends.
class EntityIndicatorDelegateCreatingCreditTaker : public EntitySingleTypeSingleCountCreditTaker {
public:
    EntityIndicatorDelegateCreatingCreditTaker(IEntity& entity, std::string targetID, std::string indicatorType,
                                               CreditIndicatorCreationStageEnum creationStage, bool hold, bool showIndicator)
        : EntitySingleTypeSingleCountCreditTaker(entity, std::move(targetID)),
          m_indicatorType(std::move(indicatorType)),
          m_creationStage(creationStage),
          m_hold(hold),
          m_suppressIndicator(!showIndicator) {}

protected:
    void StoreEntity(IEntity& entity) override;

private:
    std::string m_indicatorType;
    CreditIndicatorCreationStageEnum m_creationStage;
    bool m_hold;
    bool m_suppressIndicator;
};

class EntityCreditUtils {
public:
    // Everything through which an entity destroys others, and so earns credit.
    static std::vector<IEntityCreditable*> GetDestructionCreditablesFromEntity(const IEntity& entity);
};

}  // namespace match3
