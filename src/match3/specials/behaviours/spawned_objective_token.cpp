/*
 * Creates a token entity on the source's grid, sets its position without attaching it to a cell,
 * prepares it for collection if it has the token behaviour, and only then starts it.
 */
#include "match3/specials/behaviours/spawned_objective_token.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/spawning/spawn_travel.h"
#include "match3/specials/behaviours/spawning_container.h"

namespace match3 {

Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position) {
    const Maybe<IGrid> grid = source.Grid();
    // A source without a grid yields no token, like a type that the factory can't create.
    const Maybe<IEntity> token = grid ? grid->EntityFactory().TryCreateEntity(entityType) : Maybe<IEntity>();
    if (!token) return {};
    token->TryAssociateToGrid(*grid);
    token->Position().TrySetUnattachedPosition(position);
    if (auto* const behaviour = dynamic_cast<SpawnedObjectiveTokenBehaviourModule*>(token->Behaviour().Get()))
        behaviour->SetupForCollection();
    BeginAtOnce(*token);
    return token;
}

}  // namespace match3
