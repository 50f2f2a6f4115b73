#pragma once

#include "engine/base/ordered.h"
#include "match3/core/entities/entity.h"
#include "match3/dynamics/matching/match_color.h"

namespace match3 {

// Watches what comes onto the board and leaves it.
class IEntityTracker {
public:
    virtual ~IEntityTracker() = default;
    virtual void OnEntityAttachedToGrid(IEntity& entity) = 0;
    virtual void OnEntityDetachedFromGrid(IEntity& entity) = 0;
};

// Counts the colours on the board, so that each colour bomb takes the most frequent one that no other bomb has claimed.
class EntityColourTracker : public engine::Living, public IEntityTracker {
public:
    void OnEntityAttachedToGrid(IEntity& entity) override;
    void OnEntityDetachedFromGrid(IEntity& entity) override;

    // The colour to take: of colours met equally often the lower value; Wildcard when all are locked.
    MatchColorEnum GetUnlockedColourWithHighestFrequency() const;
    // Claims a colour; false when somebody else has it.
    bool TryLockColour(MatchColorEnum colour) { return m_lockedColours.Add(colour); }
    void UnlockColour(MatchColorEnum colour) { m_lockedColours.Remove(colour); }

private:
    engine::OrderedSet<MatchColorEnum> m_lockedColours;
    engine::OrderedSet<IEntity*> m_attachedEntities;
};

}  // namespace match3
