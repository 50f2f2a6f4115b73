#include "rules/board/runtime/tile_interactions.h"

namespace board {

engine::Task<> InfoTileBehaviour::Activate() {
    m_listenerService.InvokeInteractionEvent(m_tileInfo, m_type);
    co_return;
}

BoardModel TileInitialiser::Init(const IBoardInfo& boardInfo, IBoardView& boardView) const {
    BoardModel model;
    for (int index = 0; index < boardInfo.TileCount(); ++index) {
        const ITileInfo& info = *boardInfo.GetTileInfo(index);
        ITileView& view = *boardView.TileViews()[index];
        TilePresenter& tile = *model.Tiles.emplace_back(std::make_unique<TilePresenter>(view, index));
        for (const char* type : {Behaviours::Entered, Behaviours::Exited, Behaviours::Passed, Behaviours::Stopped}) {
            tile.AddBehaviour(std::make_unique<InfoTileBehaviour>(m_listenerService, info, type));
        }
        for (ITileInitialiser* initialiser : m_initialisers) initialiser->Initialise(tile, view, info);
    }
    return model;
}

}  // namespace board
