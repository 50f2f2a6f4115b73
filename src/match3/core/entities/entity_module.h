#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match3/core/basics/numbers.h"
#include "match3/core/basics/profilable.h"

namespace match3 {

class EntityModuleUpdater;
class IEntity;
class IGrid;

// One side of an entity's behaviour: how it falls, matches, takes damage. A module runs only in frames for which it
// asked, and asks again while it has work; joining a grid asks once for every module.
class EntityUpdatingModuleBase : public engine::Living, public IProfilable {
public:
    explicit EntityUpdatingModuleBase(IEntity& entity) : m_entity(entity) {}

    IEntity& Entity() const { return *m_entity; }
    // The step in seconds that the current update stands for.
    Number Delta() const { return m_delta; }

    // Called once the entity has all its modules.
    virtual void Initialise() {}
    virtual void SetDelta(Number delta) { m_delta = delta; }
    virtual void Update() {}
    // Called when the level's board is complete.
    virtual void NotifyGridPopulated() {}
    // Forgets other entities, because this one is being destroyed.
    virtual void ClearEntityRelationships() {}

    // Called as the entity comes and goes, for the dynamics, matching, swapping and pressable modules only. On attaching the entity still
    // reads as associated, on detaching it already does.
    virtual void OnAssociatedToGrid() {}
    virtual void OnDisassociatedFromGrid() {}
    virtual void OnAttachedToGrid() {}
    virtual void OnDetachedFromGrid() {}

    // Asks for an update, once more in this frame or in the next one. Without a grid nothing happens.
    void ScheduleUpdateThisFrame();
    void ScheduleUpdateNextFrame();
    // Whether an update was asked for during this frame.
    bool UpdateScheduledThisFrame() const;
    bool UpdateScheduledNextFrame() const;

    void OnAddedToEntity(IEntity& entity) { m_entity = entity; }
    void OnRemovedFromEntity(IEntity& entity);

    virtual std::string DebugString() const;
    std::string ProfilableName() const override;
    Maybe<const IProfilable> ProfilableParent() const override;

private:
    friend class EntityModuleUpdater;

    Maybe<EntityModuleUpdater> Updater() const;

    Maybe<IEntity> m_entity;
    Number m_delta = 0;
    std::uint64_t m_thisFrameScheduled = 0;  // the grid's frame at the last request for an update in the same frame
    std::uint64_t m_nextFrameScheduled = 0;
    bool m_isInThisFrame = false;  // whether the module waits in the updater's list for this frame
    bool m_isInNextFrame = false;
};

// Runs the modules that asked for it. A module that asks for this frame while it is running runs again in the same
// frame, with the full step once more; falling pieces rely on that.
class EntityModuleUpdater {
public:
    explicit EntityModuleUpdater(IGrid& grid) : m_grid(grid) {}

    std::uint64_t Frame() const;

    void StartNewFrame();
    bool HasUpdatesThisFrame() const { return !m_thisFrame.empty(); }
    void UpdateModules(Number delta);

    // Takes a module in for an update; false when it waits already, or when the list is full.
    bool ScheduleUpdateForModule(EntityUpdatingModuleBase& module, bool sameFrame);
    bool IsModuleUpdateScheduled(const EntityUpdatingModuleBase& module, bool thisFrame) const;

    // Sets the list lengths at which a warning is logged and at which more is refused; -1 for never.
    void SetListSizeMonitoringThresholds(int warning, int maximum);

private:
    IGrid& m_grid;
    std::vector<EntityUpdatingModuleBase*> m_thisFrame;
    std::vector<EntityUpdatingModuleBase*> m_nextFrame;
    int m_listSizeWarning = -1;
    int m_listSizeMaximum = -1;
};

// Destroys its entity when the time is up: for short-lived placeholders. Only entities that are complete get one.
class EntityLifetimeModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    void SetLifetime(Number seconds);
    void Update() override;

private:
    Number m_lifetime = 0;
};

}  // namespace match3
