#pragma once

#include "match3/dynamics/damage/credit_takers.h"

namespace match_scene {

class EventProgressTracker;

// Credit takers collect removed pieces for a live event, for whoever removes them. Each shows its count on the board, if the event wants
// it.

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

// Credits a piece with itself, because it was made.
class EntitySpawningCreditTaker : public match3::EntitySingleTypeSingleCountCreditTaker {
public:
    EntitySpawningCreditTaker(match3::IEntity& entity, const std::string& entityType, const std::string& indicatorType,
                              bool shouldShowIndicator, EventProgressTracker& eventProgressTracker);

protected:
    void StoreEntity(match3::IEntity& entity) override;

private:
    const std::string m_entityType;  // for which it counts; a weaker piece counts as the usual one
    const std::string m_indicatorType;
    const bool m_shouldShowIndicator;
    EventProgressTracker& m_eventProgressTracker;
};

// Counts the pieces of the colour that the bomb removes, or all that two of them remove together.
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
