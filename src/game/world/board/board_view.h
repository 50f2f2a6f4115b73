#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "game/world/board/dice_views.h"
#include "rules/board/framework/board_views.h"

namespace board {
class BoardTravelSettings;
struct BoardViews;
class DieModel;
}  // namespace board

namespace world {

class AvatarView;
class TileView;

// The ring of tiles in the scene; Go is the first.
class BoardView : public engine::Component, public board::IBoardView {
public:
    void Initialise() override;
    // The tiles in their order; empty until Initialise has linked them.
    const engine::List<board::ITileView*>& TileViews() const override { return m_linkedTileViews; }

    // The tile so many steps ahead; none when there is no tile to start from.
    engine::Maybe<TileView> TryGetTile(int startingIndex, int movement) const;

    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<TileView>> m_tileViews;
    engine::List<board::ITileView*> m_linkedTileViews;
};

// All that the board has in the scene: tiles, the player's token and two sets of dice.
class BoardMono : public engine::Component {
public:
    struct DieSet {
        engine::Ref<DieViewPlayback> View;
        engine::Shared<board::DieModel> Model;

        void Describe(engine::Fields& f);
    };

    world::BoardView& BoardView() const { return *m_boardView; }
    world::AvatarView& AvatarView() const { return *m_avatarView; }
    // The parts of the scene that the board's service works with.
    board::BoardViews Views();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<world::BoardView> m_boardView;
    engine::Ref<world::AvatarView> m_avatarView;
    engine::List<DieSet> m_genericDiceSet;
    engine::List<DieSet> m_endOfContentDiceSet;
    engine::Shared<board::BoardTravelSettings> m_boardTravelSettings;
    engine::Ref<engine::SceneObject> m_buildingHouseCollectionCameraFocus;
    DiceRollerView m_diceRollerView;
};

}  // namespace world
