#pragma once

#include "match3/blockers/shortening_entity.h"
#include "match3/core/basics/callback_list.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/views/pieces/shortening_view.h"

namespace match3 {

class IEntityHealth;
class IGridLocation;
class IGrowingLineBlocker;

// A line that each hit makes longer by one cell. It clears what stands in its way, or waits until that has gone. When it
// has grown as often as it has health it is collected. The cells that it starts with count as its length only beyond
// the first few.
class GrowingEntityBehaviourModule : public ShorteningEntityBehaviourModule,
                                     public IEntityDamageSource,
                                     public ICallbackListener<IGridLocation&> {
public:
    GrowingEntityBehaviourModule(IEntity& entity, const GrowingEntityBehaviourExtraProxySO& settings);

    int MinimumInitialLineLength() const { return m_extraProxy.minimumInitialLineLength; }
    int CompletedLineLength() const { return m_completedLineLength; }
    int GreatestLength() const override { return m_completedLineLength - MinimumInitialLineLength(); }
    bool GrowingVertically() const { return m_extraProxy.growingVertically; }

    IEntity& Entity() const override { return EntityUpdatingModuleBase::Entity(); }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

    void Update() override;
    // Called when the picture has come to cover the next cell. Only then does the line take that cell on the board.
    void OnVisualProgressUpdateCompleted() override;
    // Ends the line as a collected piece.
    virtual void FinishGrowing();
    void ReceiveCallback(IGridLocation&) override { ScheduleUpdateNextFrame(); }

    Listeners<> OnGrowthUnsuccessful;

protected:
    // Called when a segment was hit.
    virtual void UpdateLineLength(const std::vector<IEntityHealth*>& healths);
    void RebuildEntityUnits(int width, int height) override;
    // Whether the next hit makes the line longer.
    virtual bool IsToGrow() const { return m_initialHealth == 0 || m_newLineLength < GreatestLength(); }
    // Takes a segment away without counting it as lost.
    void EndSegment(IEntity& segment);

    int m_initialHealth = 0;

private:
    void OnEntityInitialised(int length);
    void HearHitsOn(IEntity& segment);

    // The cells that a line of that length grows into, by their row or column.
    int NextGrowth(int length) const;
    std::vector<GridCoordinates> CellsAt(int growth) const;
    std::vector<IGridLocation*> LocationsAt(int growth) const;
    bool IsGrowthObstructed(int growth);
    bool BlocksGrowth(const IEntity& entity) const;
    void UpdateGrowthCurrentlyBlocked();

    void ClearCellsAt(int growth);
    void EndLifecycleOfValidEntities(const IGridLocation& location);
    void ApplyDamageToLocation(IGridLocation& location);

    const GrowingEntityBehaviourExtraProxySO& m_extraProxy;
    int m_completedLineLength = 0;
    // The next update clears the cells of a step that was hit while the one before was being shown.
    bool m_applyDamageToEntitiesAbove = false;
    std::vector<IEntity*> m_modifyingEntities;  // marks that lie on the line while it cannot grow
};

// The picture of a growing line.
class GrowingEntityLineBehaviourModule : public ShorteningViewBehaviourModule {
public:
    GrowingEntityLineBehaviourModule(IEntity& entity, const GrowingEntityLineBehaviorExtraProxySO& settings);

    void Initialise() override;
    void Update() override;
    void OnInvalidTapTriggered();

protected:
    virtual void SetupAnimation(IEntity& entity);
    virtual void TransitionToRemovalAnimation();
    virtual void FinishGrowing();
    void SetShorteningLength(int length) override;
    void UpdateShorteningLength(int newLength, NumberVector2 position) override;
    void OnFinishedAnimatingShortening() override;

    const GrowingEntityLineBehaviorExtraProxySO& Settings() const { return m_extraProxy; }
    void CreatePlaceholdersAcross(int newLength, NumberVector2 position);

private:
    void OnGrowthBlocked();
    void UpdateGrowthBlockedAnimation();
    void UpdateCompletion();

    const GrowingEntityLineBehaviorExtraProxySO& m_extraProxy;
    Maybe<GrowingEntityBehaviourModule> m_parentBehaviourModule;
    int m_width = 1;
    int m_height = 1;
    bool m_playingRemovalAnimation = false;
    bool m_playingGrowthBlockedAnimation = false;
    bool m_isPictureComplete = false;
    bool m_completed = false;
    Number m_completionTime = 0;  // seconds
    engine::Ref<IGrowingLineBlocker> m_growingLineBlockerViewMono;
    Maybe<EVDAnimation> m_growthBlockedAnimationViewDriver;
};

}  // namespace match3
