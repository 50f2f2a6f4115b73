/*
 * Creates an indicator entity on the credited entity's board, links it to the credit taker and
 * places it at the entity's position.
 */
#include "match3/dynamics/damage/credit_indicators.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

Maybe<ICreditIndicator> EntityCreditIndicatorCreator::Create() const {
    const Maybe<IGrid> grid = m_entity.Grid();
    const Maybe<IEntity> made = grid ? grid->EntityFactory().TryCreateEntity(m_indicatorType) : Maybe<IEntity>();
    // Null if nothing was made or if the behaviour is no ICreditIndicator; both cases end before
    // anything is placed.
    auto* const indicator = made ? dynamic_cast<ICreditIndicator*>(made->Behaviour().Get()) : nullptr;
    if (!indicator) return {};
    indicator->SetCreditTaker(m_creditTaker);
    TryPlaceOverGrid(*made, *grid, m_entity.Position().Position());
    indicator->SetHold(m_hold);
    return *indicator;
}

}  // namespace match3
