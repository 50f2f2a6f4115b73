/*
 * Declares the lifecycle step that runs a piece's merge and hands its view drivers out as a baton.
 * Its state is filled on entry and advanced by the updates, so entry has to come first.
 */
#pragma once

#include <optional>

#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class IEntityMatchable;

// Draws a matched piece into the cell where its match made a special.
class EntitySpecialMergeLifecycleDelegate : public IEntityLifecycleDelegate, public IViewDriverBaton {
public:
    explicit EntitySpecialMergeLifecycleDelegate(const LifecycleSpecification& specification) : m_specification(specification) {}

    int Priority() const override { return 3; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Merge); }
    // Wider than the condition: Merge alone is asked for, but Destroy is cleared with it.
    int ClearFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Destroy | EntityLifecycleEndFlagsEnum::Merge); }

    // Empty before entry, and afterwards too if the piece has no main view.
    Maybe<EVDVector3> BatonPosition() const override { return m_positionViewDriver; }
    Maybe<EVDVector3> BatonScale() const override { return m_scaleViewDriver; }
    Maybe<EVDAnimation> BatonAnimation() const override { return {}; }

    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;
    bool OnLifecycleDelegateUpdate(Number dt) override;

private:
    // At 4 the whole way takes a quarter of a second, not counting the first update.
    static constexpr Number k_rate = 4;  // progress a second

    // Eases the way: the piece backs off a little before it sets out.
    static Number VisualProgressFunction(Number t) { return 2.70158f * t * t * t - 1.70158f * t * t; }

    // Kept by reference, so the specification must outlive the delegate.
    const LifecycleSpecification& m_specification;
    Maybe<IEntity> m_entity;
    Maybe<IEntityMatchable> m_matchable;
    // Equal to m_matchable in the lead piece; if empty, the first update already ends the merge.
    Maybe<IEntityMatchable> m_leadMatchable;
    Maybe<EVDVector3> m_positionViewDriver;
    Maybe<EVDVector3> m_scaleViewDriver;
    Number m_progress = 0;
    bool m_firstUpdate = true;
};

}  // namespace match3
