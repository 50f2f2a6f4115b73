#pragma once

#include "match3/dynamics/movement/travel.h"

namespace match3 {

// The flight of a collected piece to the counter of its objective, which counts it on arrival.
class EntityBezierTravelClaimLifecycleDelegateBase : public EntityTravelLifecycleDelegateBase {
public:
    using EntityTravelLifecycleDelegateBase::EntityTravelLifecycleDelegateBase;

    int Priority() const override { return k_normalPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Claim); }
    int ClearFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Destroy | EntityLifecycleEndFlagsEnum::Claim); }
    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;

protected:
    BezierCurveData CalculatePath() override;
    Number CalculateRate() override;
    // Where the flight begins: where the delegate before it left the picture.
    virtual NumberVector2 CalculateInitialPosition() const;
    bool OnSequenceComplete() override;
    // Takes the piece off the board, so that its cell is free for others.
    void LeaveGrid();

    const char* ViewDriverName() const override { return "Claim"; }
    const EVDAnimationSpecification& AnimationViewDriverSpecification() const override;

private:
    NumberVector2 Target() const;
};

// The flight of pieces that match: those of one group set off one after the other.
class EntityMatchClaimLifecycleDelegate : public EntityBezierTravelClaimLifecycleDelegateBase {
public:
    using EntityBezierTravelClaimLifecycleDelegateBase::EntityBezierTravelClaimLifecycleDelegateBase;

    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;

protected:
    int CalculateStaggerIndex() override;
    Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() override;
    void OnInitialAnimationComplete() override;
    Maybe<EntityViewAnimationInstance> CreateTravelAnimationInstance() override;
};

// The flight of collected pieces that a colour bomb destroys; they look different before they set off.
class EntityColourBombClaimLifecycleDelegate : public EntityMatchClaimLifecycleDelegate {
public:
    using EntityMatchClaimLifecycleDelegate::EntityMatchClaimLifecycleDelegate;

    int Priority() const override { return k_veryHighPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::ColourBombClaim); }
    int ClearFlags() const override {
        using Flags = EntityLifecycleEndFlagsEnum;
        return static_cast<int>(Flags::Destroy | Flags::Claim | Flags::ColourBombDestroy | Flags::ColourBombClaim);
    }

protected:
    Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() override;
    const char* ViewDriverName() const override { return "ColourBombClaim"; }
    const EVDAnimationSpecification& AnimationViewDriverSpecification() const override;
};

class EntityColourBombComboClaimLifecycleDelegate : public EntityColourBombClaimLifecycleDelegate {
public:
    using EntityColourBombClaimLifecycleDelegate::EntityColourBombClaimLifecycleDelegate;

    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::ColourBombComboClaim); }
    int ClearFlags() const override {
        using Flags = EntityLifecycleEndFlagsEnum;
        return static_cast<int>(Flags::Destroy | Flags::Claim | Flags::ColourBombComboDestroy | Flags::ColourBombComboClaim);
    }
};

// The flight of pieces that blockers give out, and of duplicates that fly in place of merging pieces.
class EntityObjectiveClaimLifecycleDelegate : public EntityBezierTravelClaimLifecycleDelegateBase {
public:
    using EntityBezierTravelClaimLifecycleDelegateBase::EntityBezierTravelClaimLifecycleDelegateBase;

protected:
    NumberVector2 CalculateInitialPosition() const override;
    Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() override;
    void OnInitialAnimationComplete() override;
    Maybe<EntityViewAnimationInstance> CreateTravelAnimationInstance() override;
    bool UpdateTravel(Number dt) override;
    Maybe<EntityViewAnimationInstance> CreateTravelCompletedAnimationInstance() override;
    void CreateAndAddViewDrivers(IEntityView& view) override;

private:
    Maybe<EVDVector3> m_scaleViewDriver;
};

}  // namespace match3
