#pragma once

#include <algorithm>
#include <optional>

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IEntitySwappable;
class IGridLocation;

enum class EntitySwapResultEnum { Undetermined, Rejected_NoLocation, Rejected_NoSwappable, Rejected_NoValidMove, Accepted };
enum class EntitySwapRoleEnum { Invalid, Active, Passive };
// A piece's verdict on a swap that it takes part in. Of both pieces' verdicts the higher value counts.
enum class EntitySwapValidationEnum { DoNotValidate, Validate, ForceInvalidate, ForceValidate };

class EntitySwapUtils {
public:
    // Whether the verdicts of both pieces together accept the swap.
    static bool Accepts(EntitySwapValidationEnum a, EntitySwapValidationEnum b = EntitySwapValidationEnum::DoNotValidate) {
        const EntitySwapValidationEnum answer = std::max(a, b);
        return answer == EntitySwapValidationEnum::Validate || answer == EntitySwapValidationEnum::ForceValidate;
    }
    static bool ShouldDeductMoveForSwapResult(EntitySwapResultEnum result) { return result == EntitySwapResultEnum::Accepted; }
};

// One attempt to swap a piece with its neighbour, and how it ended.
class EntitySwap {
public:
    // A swap without a passive piece is a move into an empty cell.
    EntitySwap(IEntitySwappable& active, Maybe<IEntitySwappable> passive, Direction direction, EntitySwapResultEnum result)
        : m_active(active), m_passive(passive), m_direction(direction), m_result(result) {}

    IEntitySwappable& ActiveSwappable() const { return m_active; }
    Maybe<IEntitySwappable> PassiveSwappable() const { return m_passive; }
    match3::Direction Direction() const { return m_direction; }  // from the active piece to the other
    EntitySwapResultEnum Result() const { return m_result; }
    void SetResult(EntitySwapResultEnum result) { m_result = result; }

    EntitySwapRoleEnum GetRoleForSwappable(const IEntitySwappable& swappable) const {
        if (&swappable == &m_active) return EntitySwapRoleEnum::Active;
        return &swappable == m_passive.Get() ? EntitySwapRoleEnum::Passive : EntitySwapRoleEnum::Invalid;
    }
    Maybe<IEntitySwappable> Other(const IEntitySwappable& swappable) const {
        if (&swappable == &m_active) return m_passive;
        return &swappable == m_passive.Get() ? &m_active : nullptr;
    }

private:
    IEntitySwappable& m_active;
    Maybe<IEntitySwappable> m_passive;
    match3::Direction m_direction;
    EntitySwapResultEnum m_result;
};

// What makes a piece swappable.
class IEntitySwappable {
public:
    virtual ~IEntitySwappable() = default;

    virtual IEntity& Entity() const = 0;
    virtual void Initialise() = 0;
    virtual void Update(Number dt) = 0;

    virtual bool Ready() const = 0;  // could take part in a swap now
    virtual EntityConditionBase& ReadyCondition() = 0;
    virtual ObservableBool& Swapping() = 0;

    // Swap() is the swap that is being shown; the next four functions tell of the last swap.
    virtual Maybe<EntitySwap> Swap() const = 0;
    virtual EntitySwapRoleEnum SwapRole() const = 0;
    virtual std::optional<Direction> SwapDirection() const = 0;
    virtual GridCoordinates SwapSource() const = 0;
    virtual GridCoordinates SwapDestination() const = 0;

    // Tries the swap on the board, settles its result, and starts to show it or its rejection.
    virtual void ProcessSwap(EntitySwap& swap) = 0;
    virtual void InitVisualizedSwap(EntitySwap& swap) = 0;
    // Raised when an accepted swap has been shown, with the piece's partner. There is none after a move into an empty cell.
    Listeners<Maybe<IEntitySwappable>> OnSwapCompletedEvent;

    // ValidatePreSwap is asked before the pieces change places: whether this piece makes the swap valid whatever comes of it.
    // ValidatePostSwap is asked when they have.
    virtual EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable> other) = 0;
    virtual EntitySwapValidationEnum ValidatePostSwap(Maybe<IEntitySwappable> other) = 0;

    struct Found {
        EntitySwapResultEnum result = EntitySwapResultEnum::Undetermined;
        Maybe<IEntitySwappable> passive;
    };
    virtual Found TryFindValidSwapInDirection(Direction direction) const = 0;
    static Maybe<IEntitySwappable> TryFindValidSwappableAtLocation(const IGridLocation& location);

    virtual void RegisterMoveOptions() = 0;
    virtual void UnregisterMoveOptions() = 0;
};

class IEntitySwappingModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual Maybe<IEntitySwappable> Main() const = 0;
};

}  // namespace match3
