#pragma once

#include "match3/blockers/line_blocker_settings.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class IEntityFactory;
class IEntityLifecycleModule;

// A blocker that lies over a line of cells and is worn down segment by segment. Its picture is made of its children,
// which hear from it how long it is.
class ShorteningEntityBehaviourModule : public EntityBehaviourModule {
public:
    ShorteningEntityBehaviourModule(IEntity& entity, const LineBlockerBehaviorExtraProxySO& settings);

    Direction LineDirection() const { return m_settings.direction; }
    int MaxLineLength() const { return m_settings.maxLineLength; }
    // The greatest length that the line will have.
    virtual int GreatestLength() const { return m_newLineLength; }

    void Initialise() override;
    // Called when the line's picture shows the last change of length.
    virtual void OnVisualProgressUpdateCompleted() { OnSpawnObjectiveEntityEvent.Raise(); }
    // Lets all parts of the blocker show that a tap had no effect.
    void OnInvalidTapTriggered();

    Listeners<int> OnInitialiseShorteningEntity;           // raised with the line's length
    Listeners<int, NumberVector2> OnUpdateVisualProgress;  // raised with the new length, and the place where the line has changed
    Listeners<> OnSpawnObjectiveEntityEvent;

    static GridCoordinates SizeOf(const IEntity& entity);

protected:
    int Width() const { return m_size.x; }
    int Height() const { return m_size.y; }
    IEntityFactory& Factory() const;
    // Makes a segment, which shares its cell with the line; none when there is no such type.
    Maybe<IEntity> CreateDamageableSegment(NumberVector2 position);
    // The line covers an area from its origin, or no cell at all.
    virtual void RebuildEntityUnits(int width, int height);
    void OnChildEntityDestroyed(IEntity& segment);

    int m_newLineLength = 0;
    int m_cachedLineLength = 0;                  // the length that the picture shows already
    std::vector<IEntity*> m_damageableSegments;  // in the order in which they were made, with those that are gone

private:
    void CreateDamageableSegmentsFromHealth();
    void CreateDamageableSegmentsFromUnits();
    void DestroySegmentsBeside(IEntityLifecycleModule& lifecycle);

    const LineBlockerBehaviorExtraProxySO& m_settings;
    GridCoordinates m_size;  // the size that the line has at first
};

}  // namespace match3
