#pragma once

#include <optional>
#include <vector>

#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/entity_lock.h"
#include "match3/dynamics/moves/swapping.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class IMoveOption;
struct EntitySwappableSpecification;

// Holds while a piece could be swapped: it rests, has not matched, and nothing keeps it in place.
class SwappableReadyCondition : public AndLogicConditionListBase {
public:
    SwappableReadyCondition() : AndLogicConditionListBase(true) {}
    void Init(IEntity& entity, const std::vector<std::string>& inhibitingModifiers);
};

// What all swappable pieces share. A swap is tried on the board itself and undone when it makes nothing; then it is
// shown, or how it failed.
class EntitySwappable : public engine::Living, public IEntitySwappable, public IEntityLocker, public IDebugDrawable {
public:
    EntitySwappable(IEntity& entity, const EntitySwappableSpecification& specification)
        : m_entity(entity), m_specification(specification) {}

    IEntity& Entity() const override { return m_entity; }
    const EntitySwappableSpecification& Specification() const { return m_specification; }
    void Initialise() override;
    void Update(Number dt) override;

    bool Ready() const override { return m_readyCondition.CurrentState(); }
    EntityConditionBase& ReadyCondition() override { return m_readyCondition; }
    ObservableBool& Swapping() override { return m_swapping; }

    Maybe<EntitySwap> Swap() const override { return m_swap; }
    EntitySwapRoleEnum SwapRole() const override { return m_swapRole; }
    std::optional<Direction> SwapDirection() const override { return m_swapDirection; }
    GridCoordinates SwapSource() const override { return m_swapSource; }
    GridCoordinates SwapDestination() const override { return m_swapDestination; }

    void ProcessSwap(EntitySwap& swap) override;
    void InitVisualizedSwap(EntitySwap& swap) override;
    Found TryFindValidSwapInDirection(Direction direction) const override;

    void RegisterMoveOptions() override;
    void UnregisterMoveOptions() override;
    void DebugDraw(IDebugDrawer& drawer) override;

protected:
    virtual bool AllowSwapIntoUnobstructedLocation() const = 0;
    // The move that a swap in this direction would be; none when the piece makes no moves by itself.
    virtual Maybe<IMoveOption> CreateSwapMoveOption(Direction direction) = 0;

private:
    bool TryMutualSwap(IEntitySwappable& other);
    bool TryDominantSwap(IEntitySwappable& other);
    bool TrySoloSwap(Direction direction);

    std::optional<std::string> SwapAnimationName() const;
    NumberVector2 OffsetOfShownSwap() const;
    void TellOfTurn() const;
    void UpdateViewDrivers();
    void SetViewDriversActive(bool active);
    void CompleteShownSwap();

    IEntity& m_entity;
    const EntitySwappableSpecification& m_specification;
    SwappableReadyCondition m_readyCondition;
    ObservableBool m_swapping;  // from the trial until an accepted swap has been shown; a match waits for that
    std::vector<IMoveOption*> m_potentialMoves;

    Maybe<EntitySwap> m_swap;
    EntitySwapRoleEnum m_swapRole = EntitySwapRoleEnum::Invalid;
    std::optional<Direction> m_swapDirection;
    GridCoordinates m_swapSource;
    GridCoordinates m_swapDestination;
    Number m_swapProgress = 0;  // 0 to 1
    NumberVector2 m_shownOffset{};

    Maybe<EVDVector3> m_positionViewDriver;
    Maybe<EVDLayer> m_layerViewDriver;
    Maybe<EVDInt> m_orderViewDriver;
    Maybe<EVDAnimation> m_animationViewDriver;
    EntityViewAnimationInstance m_animationInstance{std::nullopt};
};

// Makes a swap valid when its piece matches in its new cell.
class EntityColorSwappable : public EntitySwappable {
public:
    using EntitySwappable::EntitySwappable;

    EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable>) override { return EntitySwapValidationEnum::DoNotValidate; }
    EntitySwapValidationEnum ValidatePostSwap(Maybe<IEntitySwappable> other) override;

protected:
    bool AllowSwapIntoUnobstructedLocation() const override { return true; }
    Maybe<IMoveOption> CreateSwapMoveOption(Direction direction) override;
};

// Makes a piece one that others can be swapped with, but that never makes a swap valid.
class EntityDefaultSwappable : public EntitySwappable {
public:
    using EntitySwappable::EntitySwappable;

    EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable>) override { return EntitySwapValidationEnum::DoNotValidate; }
    EntitySwapValidationEnum ValidatePostSwap(Maybe<IEntitySwappable>) override { return EntitySwapValidationEnum::DoNotValidate; }

protected:
    bool AllowSwapIntoUnobstructedLocation() const override { return false; }
    Maybe<IMoveOption> CreateSwapMoveOption(Direction) override { return {}; }
};

// Steps a swap while it is shown.
class EntitySwappingModule : public IEntitySwappingModule {
public:
    EntitySwappingModule(IEntity& entity, IEntitySwappable& main) : IEntitySwappingModule(entity), m_main(main) {}

    Maybe<IEntitySwappable> Main() const override { return m_main; }
    void Initialise() override { m_main.Initialise(); }
    void Update() override;
    void OnAttachedToGrid() override { m_main.RegisterMoveOptions(); }
    void OnDetachedFromGrid() override { m_main.UnregisterMoveOptions(); }

private:
    IEntitySwappable& m_main;
};

}  // namespace match3
