/*
 * Counts pieces towards a live event while the match's credit system stores them. Each taker
 * overrides StoreEntity, which reports one item at a time to the shared EventProgressTracker under
 * the name that the event uses. Two of the takers also create an indicator on the first piece they
 * count, and hand it a reference to themselves.
 */
#include "game/match_scene/event_credit_takers.h"

#include "game/match_scene/match_game_observer.h"
#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/credit_indicators.h"
#include "match3/specials/bombs/colour_bomb.h"
#include "match3/specials/pieces/entity_special_module.h"

namespace match_scene {

using match3::EntityCreditLifecycleDelegate;
using match3::IEntity;

// The base class does its own storing first, and the event's progress is added to that.
void EventEntityIndicatorDelegateCreatingCreditTaker::StoreEntity(IEntity& entity) {
    EntityIndicatorDelegateCreatingCreditTaker::StoreEntity(entity);
    m_eventProgressTracker.AddItemsCollected(m_entityType, 1);
}

// The base gets the piece's own type, while m_entityType keeps the type that is reported to the
// event; the two may differ.
EntitySpawningCreditTaker::EntitySpawningCreditTaker(IEntity& entity, const std::string& entityType, const std::string& indicatorType,
                                                     bool shouldShowIndicator, EventProgressTracker& eventProgressTracker)
    : EntitySingleTypeSingleCountCreditTaker(entity, entity.EntityType()),
      m_entityType(entityType),
      m_indicatorType(indicatorType),
      m_shouldShowIndicator(shouldShowIndicator),
      m_eventProgressTracker(eventProgressTracker) {}

void EntitySpawningCreditTaker::StoreEntity(IEntity& entity) {
    EntitySingleTypeSingleCountCreditTaker::StoreEntity(entity);
    // Count() is read after the base has stored the piece, and the test for 1 keeps later pieces
    // from creating a second indicator.
    if (Count() == 1 && m_shouldShowIndicator) {
        Entity().Lifecycle()->TryRunAnytimeDelegate(
            Entity().Match().New<EntityCreditLifecycleDelegate>(Entity(), *this, m_indicatorType, false));
    }
    m_eventProgressTracker.AddItemsCollected(m_entityType, 1);
}

// A single bomb takes only types that begin with "Token"; a double combo takes every type.
bool ColourBombCreditTaker::ShouldIncludeEntity(const IEntity& entity) const {
    return m_isDoubleCombo || entity.EntityType().starts_with("Token");
}

void ColourBombCreditTaker::StoreEntity(IEntity& entity) {
    if (!m_isDoubleCombo) {
        const auto* const special = dynamic_cast<const match3::EntitySpecialModule*>(Entity().Special().Get());
        const auto* const bomb = special ? dynamic_cast<const match3::EntitySpecialColourBombFSM*>(&special->FSM()) : nullptr;
        // A single bomb counts just the pieces it has acquired as targets. Others return here,
        // before the count and the event's progress change.
        if (!bomb || !bomb->IsAcquiredAsTarget(entity)) return;
    }
    // Three counted pieces leave m_count at 3 and report three single items, but show one
    // indicator.
    if (++m_count == 1 && m_shouldShowIndicator) ShowIndicator();
    m_eventProgressTracker.AddItemsCollected(m_collectibleName, 1);
}

// Needs a bomb with a lifecycle module. The indicator is attached as an end delegate, and the
// Credit flag is added to the lifecycle's end flags along with it.
void ColourBombCreditTaker::ShowIndicator() {
    match3::IEntityLifecycleModule& lifecycle = *Entity().Lifecycle();
    constexpr const char* indicatorType = "CreditIndicatorCompetitiveBurstEvent";
    lifecycle.TryAddEndDelegate(Entity().Match().New<EntityCreditLifecycleDelegate>(Entity(), *this, indicatorType, false));
    lifecycle.AddLifecycleEndFlags(match3::EntityLifecycleEndFlagsEnum::Credit);
}

}  // namespace match_scene
