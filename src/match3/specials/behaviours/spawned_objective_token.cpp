#include "match3/specials/behaviours/spawned_objective_token.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position) {
    const Maybe<IGrid> grid = source.Grid();
    const Maybe<IEntity> token = grid ? grid->EntityFactory().TryCreateEntity(entityType) : Maybe<IEntity>();
    if (!token) return {};
    token->TryAssociateToGrid(*grid);
    token->Position().TrySetUnattachedPosition(position);
    if (auto* const behaviour = dynamic_cast<ISpawnedObjectiveToken*>(token->Behaviour().Get())) behaviour->SetupForCollection();
    // It appears at once, and in the way in which it leaves; a frame later it would have flashed up whole.
    if (token->View()) token->View()->Update();
    if (token->Lifecycle()) token->Lifecycle()->ScheduleUpdateThisFrame();
    if (token->View()) token->View()->ScheduleUpdateThisFrame();
    return token;
}

}  // namespace match3
