/*
 * Ties the tiles of the scene into a ring and hands the board's parts to the service that runs it.
 * Initialise has to come first, as it links neighbours and fills the list that TileViews returns.
 * TryGetTile then walks ahead by the tiles' own next ids, while BoardMono::Views bundles the
 * tiles, token, dice and settings.
 */
#include "game/world/board/board_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world/board/avatar_view.h"
#include "game/world/board/tile_view.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/runtime/board_service.h"

namespace world {

namespace {

const engine::Registered<BoardView> s_boardView;
const engine::Registered<BoardMono> s_boardMono;

engine::List<board::DieParts> PartsOf(const engine::List<BoardMono::DieSet>& dice) {
    engine::List<board::DieParts> parts;
    for (const auto& die : dice) parts.Add({*die.View, die.Model});
    return parts;
}

}  // namespace

void BoardView::Initialise() {
    // Cleared first, so that a second call doesn't double the list.
    m_linkedTileViews.clear();
    for (std::size_t index = 0; index < m_tileViews.size(); ++index) {
        const auto& tile = m_tileViews[index];
        // The remainder closes the ring: with 4 tiles, the one at index 3 is followed by the one
        // at 0.
        const auto& next = m_tileViews[(index + 1) % m_tileViews.size()];
        // Added before the check for empty slots, so that places in this list match the tile
        // indices.
        m_linkedTileViews.Add(tile.Get());
        if (!tile || !next) continue;
        tile->SetNextTile(*next);
        next->SetPreviousTile(*tile);
    }
}

engine::Maybe<TileView> BoardView::TryGetTile(int startingIndex, int movement) const {
    if (startingIndex < 0 || startingIndex >= m_tileViews.Count()) return {};
    auto index = static_cast<std::size_t>(startingIndex);
    for (int step = 0; step < movement; ++step) {
        // A tile without a next id ends the walk there: the remaining steps change nothing. A
        // movement of 0 or less gives the starting tile itself.
        if (const auto next = m_tileViews[index]->NextId()) index = static_cast<std::size_t>(*next);
    }
    return m_tileViews[index].Get();
}

void BoardView::Describe(engine::Fields& f) { f("TileViews", m_tileViews); }

void BoardMono::DieSet::Describe(engine::Fields& f) { f("View", View)("Model", Model); }

// The board view and the token are dereferenced and so must be set, as must the view of each die.
// The camera focus is passed as a pointer.
board::BoardViews BoardMono::Views() {
    return {*m_boardView,
            *m_avatarView,
            m_diceRollerView,
            PartsOf(m_genericDiceSet),
            PartsOf(m_endOfContentDiceSet),
            m_boardTravelSettings,
            m_buildingHouseCollectionCameraFocus.Get()};
}

void BoardMono::Describe(engine::Fields& f) {
    f("BoardView", m_boardView)("AvatarView", m_avatarView)("GenericDiceSet", m_genericDiceSet)("EndOfContentDiceSet",
                                                                                                m_endOfContentDiceSet);
    f("BoardTravelSettings", m_boardTravelSettings)("BuildingHouseCollectionCameraFocus", m_buildingHouseCollectionCameraFocus);
}

}  // namespace world
