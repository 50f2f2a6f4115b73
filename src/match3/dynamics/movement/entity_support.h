#pragma once

#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/entity.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

// What a piece holds up.
class EntityDynamicsSupport : public EntitySupportBase {
public:
    explicit EntityDynamicsSupport(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const { return m_entity; }
    bool TryAddSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) override;

private:
    IEntity& m_entity;
};

// What holds a piece up, in a direction that the derived class knows.
class EntityDynamicsSupportableBase : public IEntitySupportable {
public:
    explicit EntityDynamicsSupportableBase(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const override { return m_entity; }
    const std::vector<IEntitySupport*>& Supporters() const override { return m_supportTracker.Contacts(); }
    ObservableContactTrackerStatusEnum& SupportState() override { return m_supportTracker.Status; }
    int SupportableCollisionFlags() const override { return m_supportableCollisionFlags; }
    void SetSupportableCollisionFlags(int flags) override { m_supportableCollisionFlags = flags; }

    bool TryAddSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) override;
    bool TryRemoveSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) override;
    bool TryRemoveSupportAllSources(IEntitySupport& support) override;
    void TryRemoveAllSupport() override;

protected:
    // Finds what holds the piece up in that direction. A piece on its way between two cells rests on nothing.
    void EstablishSupportInDirection(Direction direction);

private:
    void EstablishSupportFrom(IEntitySupportRedirect& found, IEntitySupportRedirect& source, IEntityUnit& unit);

    IEntity& m_entity;
    ContactTracker<IEntitySupport, IEntitySupportRedirect> m_supportTracker;
    int m_supportableCollisionFlags = k_allCollisionFlags;
};

// Lets a piece rest on what lies where it would fall.
class EntityDynamicsSupportable : public EntityDynamicsSupportableBase {
public:
    using EntityDynamicsSupportableBase::EntityDynamicsSupportableBase;
    void EstablishSupport() override { EstablishSupportInDirection(Entity().FlowDirection()); }
};

// Feels for what lies diagonally below the piece.
class EntityDynamicsCascadeSupportable : public EntityDynamicsSupportableBase {
public:
    EntityDynamicsCascadeSupportable(IEntity& entity, EntityCascadePolarityEnum polarity)
        : EntityDynamicsSupportableBase(entity), m_cascadePolarity(polarity) {}

    match3::Direction Direction() const;
    void EstablishSupport() override { EstablishSupportInDirection(Direction()); }

private:
    EntityCascadePolarityEnum m_cascadePolarity;
};

// Watches one of the two diagonal cells that a piece could slide into.
class EntityCascadeSensor : public engine::Living, public ICallbackListener<IGridLocation&>, public IDebugDrawable {
public:
    EntityCascadeSensor(IEntityCascadable& cascadable, EntityCascadePolarityEnum polarity);

    // Whether, at the last refresh, the cell was vacant and nothing would fill it from above.
    bool Available() const { return m_available; }
    Direction CascadeDirection() const { return m_supportable.Direction(); }

    // Checks again whether there is support, and tells the cascadable when that has changed.
    void Refresh();
    void ClearSupport();

    void ReceiveCallback(IGridLocation&) override { UpdateStatusFromLocations(); }
    void DebugDraw(IDebugDrawer& drawer) override;

private:
    void OnSupportStateChanged(ContactTrackerStatusEnum);
    void EstablishSupport();
    void GatherCascadeLocations();
    void ForgetCascadeLocations();
    void UpdateStatusFromLocations();

    IEntityCascadable& m_cascadable;
    EntityDynamicsCascadeSupportable m_supportable;
    bool m_clearingSupport = false;
    OneOrMore<IGridLocation*> m_cascadeLocations;
    GridLocationCascadeStatusEnum m_cascadeStatusFromLocations = GridLocationCascadeStatusEnum::Denied;
    bool m_available = false;
};

class EntityDynamicsCascadable : public IEntityCascadable, public IDebugDrawable {
public:
    explicit EntityDynamicsCascadable(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const override { return m_entity; }
    bool CascadeAvailable() const override { return m_positiveCascadeSensor.Available() || m_negativeCascadeSensor.Available(); }
    // The direction in which the piece can slide; the positive one where both are free.
    std::optional<Direction> TryGetPrimaryCascadeDirection() const override;
    std::optional<Direction> TryGetSecondaryCascadeDirection() const override;
    void EstablishSupport() override;
    void TryRemoveAllSupport() override;
    void DebugDraw(IDebugDrawer& drawer) override;

private:
    IEntity& m_entity;
    EntityCascadeSensor m_positiveCascadeSensor{*this, EntityCascadePolarityEnum::Positive};
    EntityCascadeSensor m_negativeCascadeSensor{*this, EntityCascadePolarityEnum::Negative};
};

}  // namespace match3
