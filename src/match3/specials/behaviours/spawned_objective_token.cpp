#include "match3/specials/behaviours/spawned_objective_token.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/specials/behaviours/spawning_container.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position) {
    const Maybe<IGrid> grid = source.Grid();
    const Maybe<IEntity> token = grid ? grid->EntityFactory().TryCreateEntity(entityType) : Maybe<IEntity>();
    if (!token) return {};
    token->TryAssociateToGrid(*grid);
    token->Position().TrySetUnattachedPosition(position);
    if (auto* const behaviour = dynamic_cast<SpawnedObjectiveTokenBehaviourModule*>(token->Behaviour().Get()))
        behaviour->SetupForCollection();
    if (token->View()) token->View()->Update();  // it appears at once
    return token;
}

}  // namespace match3
