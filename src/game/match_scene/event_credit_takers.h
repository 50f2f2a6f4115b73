#pragma once

#include "match3/dynamics/damage/credit_takers.h"

namespace match_scene {

class EventProgressTracker;

// Credit takers count pieces for a live event, each for the piece that removes them. They show their count on the board, if the
// event wants it.

class EventEntityIndicatorDelegateCreatingCreditTaker : public match3::EntityIndicatorDelegateCreatingCreditTaker {
public:
    EventEntityIndicatorDelegateCreatingCreditTaker(match3::IEntity& entity, const std::string& entityType,
                                                    const std::string& indicatorType,
                                                    match3::CreditIndicatorCreationStageEnum creationStage, bool hold, bool showIndicator,
                                                    EventProgressTracker& eventProgressTracker)
        : EntityIndicatorDelegateCreatingCreditTaker(entity, entityType, indicatorType, creationStage, hold, showIndicator),
          m_entityType(entityType),
          m_eventProgressTracker(eventProgressTracker) {}

protected:
    void StoreEntity(match3::IEntity& entity) override;

private:
    const std::string m_entityType;
    EventProgressTracker& m_eventProgressTracker;
};

// Counts a piece for a live event because the player has made it.
class EntitySpawningCreditTaker : public match3::EntitySingleTypeSingleCountCreditTaker {
public:
    EntitySpawningCreditTaker(match3::IEntity& entity, const std::string& entityType, const std::string& indicatorType,
                              bool shouldShowIndicator, EventProgressTracker& eventProgressTracker);

protected:
    void StoreEntity(match3::IEntity& entity) override;

private:
    const std::string m_entityType;  // the type under which the event counts the piece, whatever the piece's own type is
    const std::string m_indicatorType;
    const bool m_shouldShowIndicator;
    EventProgressTracker& m_eventProgressTracker;
};

// Counts the pieces of the colour that a colour bomb removes, or all that two such bombs remove together.
class ColourBombCreditTaker : public match3::EntityStoringCreditTakerBase {
public:
    ColourBombCreditTaker(match3::IEntity& entity, const std::string& collectibleName, bool isDoubleCombo, bool shouldShowIndicator,
                          EventProgressTracker& eventProgressTracker)
        : EntityStoringCreditTakerBase(entity),
          m_collectibleName(collectibleName),
          m_isDoubleCombo(isDoubleCombo),
          m_shouldShowIndicator(shouldShowIndicator),
          m_eventProgressTracker(eventProgressTracker) {}

    int Count() const override { return m_count; }

protected:
    bool ShouldIncludeEntity(const match3::IEntity& entity) const override;
    void StoreEntity(match3::IEntity& entity) override;

private:
    void ShowIndicator();

    const std::string m_collectibleName;
    const bool m_isDoubleCombo;
    const bool m_shouldShowIndicator;
    EventProgressTracker& m_eventProgressTracker;
    int m_count = 0;
};

}  // namespace match_scene
