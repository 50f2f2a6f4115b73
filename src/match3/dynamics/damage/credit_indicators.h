#pragma once

#include <string>

#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

// A small entity that rises from a piece and shows how many it was credited with. It is the behaviour of the indicator's type.
class ICreditIndicator {
public:
    virtual ~ICreditIndicator() = default;
    virtual void SetCreditTaker(IEntityCreditTakerSingleCount& taker) = 0;
    // Keeps the indicator until it is released.
    virtual void SetHold(bool hold) = 0;
};

class EntityCreditIndicatorCreator {
public:
    EntityCreditIndicatorCreator(IEntity& entity, IEntityCreditTakerSingleCount& creditTaker, std::string indicatorType, bool hold)
        : m_entity(entity), m_creditTaker(creditTaker), m_indicatorType(std::move(indicatorType)), m_hold(hold) {}

    // Makes the indicator; none when the entity is on no board, or when there is no such indicator.
    Maybe<ICreditIndicator> Create() const;

private:
    IEntity& m_entity;
    IEntityCreditTakerSingleCount& m_creditTaker;
    std::string m_indicatorType;
    bool m_hold;
};

// Base of what the ending of a credited entity does at once, before anything that takes time.
class CreditLifecycleDelegateBase : public IEntityLifecycleDelegate, public IEntityLifecycleDelegateDurationEstimate {
public:
    int Priority() const override { return k_highPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Credit); }
    int ClearFlags() const override { return ConditionFlags(); }
    void OnLifecycleDelegateEntry(IEntityLifecycleModule&, Maybe<IEntityLifecycleDelegate>) override {}

    std::optional<Number> TryGetGridDepartureTime() const override { return std::nullopt; }
    std::optional<Number> TryGetDurationEstimate() const override { return 0; }
};

// Shows the indicator if anything was credited. The delegate may also run at any time, and then looks once.
class EntityCreditLifecycleDelegate : public CreditLifecycleDelegateBase {
public:
    EntityCreditLifecycleDelegate(IEntity& entity, IEntityCreditTakerSingleCount& creditTaker, std::string indicatorType, bool hold)
        : m_creditTaker(creditTaker), m_creator(entity, creditTaker, std::move(indicatorType), hold) {}

    bool OnLifecycleDelegateUpdate(Number) override {
        if (m_creditTaker.Count() > 0) m_creator.Create();
        return true;
    }

private:
    IEntityCreditTakerSingleCount& m_creditTaker;
    EntityCreditIndicatorCreator m_creator;
};

// Releases an indicator that was held.
class EntityCreditIndicatorReleaseLifecycleDelegate : public CreditLifecycleDelegateBase {
public:
    explicit EntityCreditIndicatorReleaseLifecycleDelegate(ICreditIndicator& indicator) : m_indicator(indicator) {}

    bool OnLifecycleDelegateUpdate(Number) override {
        m_indicator.SetHold(false);
        return true;
    }

private:
    ICreditIndicator& m_indicator;
};

}  // namespace match3
