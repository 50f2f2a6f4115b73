#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "match3/core/entities/contact_tracker.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IEntity;
class IEntitySupport;
class IEntitySupportable;

// Whether pieces may slide diagonally into a cell. The policy is what the cell's contents say, of which the highest value wins; the
// status is what follows from it.
enum class GridLocationCascadePolicyEnum { NoPolicy, DenyCascades, PermitCascades };
enum class GridLocationCascadeStatusEnum { Denied, Permitted };

// Something a piece can run against or lie on: a unit of an entity, the board's edge, a redirecting connection. It
// names the support that takes the relation; none for an entity that holds nothing up.
class IEntitySupportRedirect {
public:
    virtual ~IEntitySupportRedirect() = default;
    virtual Maybe<IEntitySupport> SupportRedirect() = 0;
};

// The flags of what collides with everything that can collide.
inline constexpr int k_allCollisionFlags = std::numeric_limits<int>::max();

// Something that holds pieces up. Each relation is recorded on both sides, once for each pair of touching units; the sources here are the
// units of the held piece.
class IEntitySupport {
public:
    virtual ~IEntitySupport() = default;

    virtual const std::vector<IEntitySupportable*>& Supporting() const = 0;
    virtual ObservableContactTrackerStatusEnum& SupportingState() = 0;
    virtual int SupportCollisionFlags() const { return k_allCollisionFlags; }

    virtual bool TryAddSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) = 0;
    virtual bool TryRemoveSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) = 0;
    virtual bool TryRemoveSupportingAllSources(IEntitySupportable& supportable) = 0;
    // Withdraws this support from every piece that it holds up.
    virtual void TryRemoveAllSupporting() = 0;

    // Listeners hear the support, the piece, and whether it was added.
    Listeners<IEntitySupport&, IEntitySupportable&, bool> SupportingChangedDelegateEvent;
};

// Something that needs support. Its sources are the touching units of the supporter or, at the board's edge, its own units.
class IEntitySupportable {
public:
    virtual ~IEntitySupportable() = default;

    virtual IEntity& Entity() const = 0;
    virtual const std::vector<IEntitySupport*>& Supporters() const = 0;
    // How many different supporters hold it; with none it falls.
    virtual ObservableContactTrackerStatusEnum& SupportState() = 0;
    virtual int SupportableCollisionFlags() const = 0;
    virtual void SetSupportableCollisionFlags(int flags) = 0;

    // Looks for support where the piece is; doing so twice changes nothing.
    virtual void EstablishSupport() = 0;
    virtual bool TryAddSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) = 0;
    virtual bool TryRemoveSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) = 0;
    virtual bool TryRemoveSupportAllSources(IEntitySupport& support) = 0;
    virtual void TryRemoveAllSupport() = 0;
};

// The support of the board itself: its edge and its redirectors.
class EntitySupportBase : public IEntitySupport, public IEntitySupportRedirect {
public:
    Maybe<IEntitySupport> SupportRedirect() override { return *this; }

    const std::vector<IEntitySupportable*>& Supporting() const override { return m_supportingTracker.Contacts(); }
    ObservableContactTrackerStatusEnum& SupportingState() override { return m_supportingTracker.Status; }

    bool TryAddSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) override;
    bool TryRemoveSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) override;
    bool TryRemoveSupportingAllSources(IEntitySupportable& supportable) override;
    void TryRemoveAllSupporting() override;

private:
    ContactTracker<IEntitySupportable, IEntitySupportRedirect> m_supportingTracker;
};

// The diagonal cells that a piece could slide into when nothing can fill them from above.
class IEntityCascadable {
public:
    virtual ~IEntityCascadable() = default;

    virtual IEntity& Entity() const = 0;
    virtual bool CascadeAvailable() const = 0;
    virtual std::optional<Direction> TryGetPrimaryCascadeDirection() const = 0;
    virtual std::optional<Direction> TryGetSecondaryCascadeDirection() const = 0;
    virtual void EstablishSupport() = 0;
    virtual void TryRemoveAllSupport() = 0;

    Listeners<> SensorAvailabilityChangedEvent;
};

}  // namespace match3
