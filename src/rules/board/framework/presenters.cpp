#include "rules/board/framework/presenters.h"

#include <glm/geometric.hpp>

namespace board {

TilePresenter::TilePresenter(ITileView& tileView, int id) : m_view(tileView), m_id(id) { m_view.Initialise(id); }

void TilePresenter::AddBehaviour(ITileBehaviour& behaviour) { m_view.Behaviours()[behaviour.Type()].Add(&behaviour); }

void TilePresenter::AddBehaviour(std::unique_ptr<ITileBehaviour> behaviour) {
    AddBehaviour(*m_ownedBehaviours.emplace_back(std::move(behaviour)));
}

engine::Task<> TilePresenter::Trigger(std::string behaviourType) {
    const auto* const found = m_view.Behaviours().Find(behaviourType);
    if (!found) co_return;
    const engine::List<ITileBehaviour*> behaviours = *found;  // a copy, as the tile may get more behaviours meanwhile
    for (ITileBehaviour* behaviour : behaviours) co_await behaviour->Activate();
}

engine::Maybe<TilePresenter> BoardPresenter::GetTile(std::optional<int> id) const {
    for (const auto& tile : m_model.Tiles) {
        if (tile->Id() == id) return *tile;
    }
    return {};
}

int BoardPresenter::GetDistanceBetweenTiles(int sourceTileId, int targetTileId) const {
    engine::Maybe<TilePresenter> tile = GetTile(sourceTileId);
    for (int distance = 0; tile && distance < m_model.Tiles.Count(); ++distance) {
        if (tile->Id() == targetTileId) return distance;
        tile = GetTile(tile->View().NextId());
    }
    return 0;
}

glm::vec3 BoardPresenter::GetDirection(const TilePresenter& tile) const {
    const glm::vec3 way = GetNextTile(tile).Position() - tile.Position();
    return glm::length(way) < 0.00001f ? glm::vec3(0) : glm::normalize(way);
}

}  // namespace board
