#pragma once

#include <vector>

#include "match3/core/entities/entity_lock.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

struct EVDAnimationSpecification;

// Plays the end of an entity that is destroyed. Its cell is free for others from the deadline on, while it may still be
// playing.
class EntityDestructionLifecycleDelegate : public IEntityLifecycleDelegate, public IEntityLifecycleDelegateDurationEstimate {
public:
    // An inactive driver plays nothing. The settings must live as long as the match.
    EntityDestructionLifecycleDelegate(const EVDAnimationSpecification& specification, EntityViewAnimation animation,
                                       Number detachmentDeadline)
        : m_specification(specification), m_animation(std::move(animation)), m_detachmentDeadline(detachmentDeadline) {}

    int Priority() const override { return k_lowPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Destroy); }
    // Delegates for a more special kind of end also clear the flag for plain destruction, so that the entity isn't destroyed twice.
    int ClearFlags() const override { return ConditionFlags() | static_cast<int>(EntityLifecycleEndFlagsEnum::Destroy); }

    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;
    bool OnLifecycleDelegateUpdate(Number dt) override;

    std::optional<Number> TryGetGridDepartureTime() const override { return m_detachmentDeadline; }
    std::optional<Number> TryGetDurationEstimate() const override { return m_animation.Duration(); }

protected:
    IEntity& Entity() const;
    virtual const char* ViewDriverName() const { return "Destruction"; }

private:
    const EVDAnimationSpecification& m_specification;
    EntityViewAnimation m_animation;
    Number m_detachmentDeadline;  // seconds
    Number m_detachmentTimer = 0;
    Maybe<IEntityLifecycleModule> m_lifecycle;
    Maybe<EntityViewAnimationInstance> m_animationInstance;
};

// Plays the end of pieces that match. When it is over they leave their group.
class EntityMatchDestructionLifecycleDelegate : public EntityDestructionLifecycleDelegate {
public:
    using EntityDestructionLifecycleDelegate::EntityDestructionLifecycleDelegate;

    int Priority() const override { return k_normalPriority; }
    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;
    bool OnLifecycleDelegateUpdate(Number dt) override;
};

class EntityColourBombDestructionLifecycleDelegate : public EntityMatchDestructionLifecycleDelegate {
public:
    using EntityMatchDestructionLifecycleDelegate::EntityMatchDestructionLifecycleDelegate;
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::ColourBombDestroy); }

protected:
    const char* ViewDriverName() const override { return "ColourBombDestroy"; }
};

class EntityColourBombComboDestructionLifecycleDelegate : public EntityMatchDestructionLifecycleDelegate {
public:
    using EntityMatchDestructionLifecycleDelegate::EntityMatchDestructionLifecycleDelegate;
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::ColourBombComboDestroy); }

protected:
    const char* ViewDriverName() const override { return "ColourBombComboDestroy"; }
};

class EntityInGameBoostDestructionLifecycleDelegate : public EntityMatchDestructionLifecycleDelegate {
public:
    using EntityMatchDestructionLifecycleDelegate::EntityMatchDestructionLifecycleDelegate;
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::InGameBoostDestroy); }

protected:
    const char* ViewDriverName() const override { return "InGameBoostDestroy"; }
};

// Keeps an entity on the board until the one that replaces it arrives. Whoever adds it also locks the entity's damage
// with it.
class EntityDelayedReplaceLifecycleEndDelegate : public IEntityLifecycleDelegate, public IEntityLocker {
public:
    explicit EntityDelayedReplaceLifecycleEndDelegate(Number duration) : m_timeLeft(duration) {}

    int Priority() const override { return k_normalPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleEndFlagsEnum::Destroy); }
    int ClearFlags() const override { return ConditionFlags(); }

    void OnLifecycleDelegateEntry(IEntityLifecycleModule&, Maybe<IEntityLifecycleDelegate>) override {}
    bool OnLifecycleDelegateUpdate(Number dt) override {
        m_timeLeft -= dt;
        return m_timeLeft <= 0;
    }

private:
    Number m_timeLeft;  // seconds
};

}  // namespace match3
