#pragma once

#include "match3/core/basics/match_life.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class IEntityFlow;

// Base of delegates that play while an entity lives, beside whatever else it does; they never take part in its beginning or ending.
class AnytimeLifecycleDelegateBase : public IEntityLifecycleDelegate {
public:
    int Priority() const override { return k_normalPriority; }
    int ConditionFlags() const override { return 0; }
    int ClearFlags() const override { return 0; }
    void OnLifecycleDelegateEntry(IEntityLifecycleModule&, Maybe<IEntityLifecycleDelegate>) override {}
};

// When an entity made by a generator joins the board: before its flight to its cell, or after it.
enum class AttachToGridMode { OnTravelDelegateBegin, OnTravelDelegateEnd };

// The landing of a generated entity after its flight.
class EntityGeneratedTravelEndedLifecycleDelegate : public AnytimeLifecycleDelegateBase {
public:
    EntityGeneratedTravelEndedLifecycleDelegate(IEntity& entity, const EVDAnimationSpecification& specification, AttachToGridMode mode);
    bool OnLifecycleDelegateUpdate(Number dt) override;

private:
    IEntity& m_entity;
    AttachToGridMode m_attachToGridMode;
    Maybe<EVDAnimation> m_viewDriver;
};

// The appearing of a spawned piece, in step with its fall through the first cell.
class EntitySpawningAnimationLifecycleDelegate : public AnytimeLifecycleDelegateBase {
public:
    EntitySpawningAnimationLifecycleDelegate(MatchLife& match, EVDMAnimation& mixer, const EVDAnimationSpecification& specification,
                                             IEntityFlow& flow);
    bool OnLifecycleDelegateUpdate(Number dt) override;

private:
    static constexpr Number k_fullTravelDistance = 1;

    IEntityFlow& m_flow;
    EVDAnimation& m_viewDriver;
};

}  // namespace match3
