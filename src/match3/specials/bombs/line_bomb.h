#pragma once

#include "match3/specials/behaviours/behaviour.h"
#include "match3/specials/pieces/special_fsm.h"

namespace match3 {

class EntityDamageBase;
class IAttachingSpecialComboHandler;

// Clears whole rows and columns with segments that fly from its cell to beyond the board's edges. The double bomb clears
// a cross, the area line bomb one of three cells' width.
class EntitySpecialLineBombFSM : public EntitySpecialFSM {
public:
    using EntitySpecialFSM::EntitySpecialFSM;

private:
    void EnterActivating() override;
    Result UpdateActivating() override;
    void EnterActivated() override;
    Result UpdateActivated() override;

    void AttachMergedSpecials();
    void SpawnSegment(Direction direction, GridCoordinates offset);
    void SendActivatedMessages();
    void ApplyDamageAtSpawnLocation();

    bool m_skipActivatingStage = false;
    Maybe<IAttachingSpecialComboHandler> m_attachingSpecialComboHandler;  // null once the merged specials hang from the view
    GridBounds m_gridBoundaries;                                          // the board and a margin, where segments go on to be seen
    std::vector<IEntity*> m_segments;
    Maybe<IEntity> m_placeholderEntity;
};

// A segment of a line bomb. It holds every cell that it travels into and damages it a step later; the cells stay held
// until the bomb is done.
class LineBombBehaviourModule : public EntityBehaviourModule {
public:
    // The segment ends beyond the boundaries.
    LineBombBehaviourModule(IEntity& entity, IEntity& spawnerEntity, GridBounds gridBoundaries, EntityDamageBase& entityDamage);

    void Update() override;

private:
    void CreateAnimationViewDriver();
    bool ShouldDestroySegment() const;
    void OnNewCoordinatesReached(GridCoordinates coordinates);
    void ApplyDamageAtLocation();
    void DestroyPlaceholders();

    GridBounds m_gridBoundaries;
    EntityDamageBase& m_entityDamage;
    std::vector<IEntity*> m_placeholderEntities;
    std::vector<IGridLocation*> m_pendingLocations;  // cells that the segment has reached and not yet damaged
    EntityViewAnimationInstance m_animation;
    Number m_elapsedTime = 0;
};

}  // namespace match3
