#pragma once

#include <memory>

#include "rules/board/framework/board_views.h"

namespace board {

// A tile as the rules deal with it. Its id is its index on the board.
class TilePresenter : public engine::Living {
public:
    TilePresenter(ITileView& tileView, int id);

    ITileView& View() const { return m_view; }
    int Id() const { return m_id; }
    glm::vec3 Position() const { return m_view.Position(); }

    // The new behaviour runs behind the others of its type. Never add one while that type is being triggered.
    void AddBehaviour(ITileBehaviour& behaviour);
    void AddBehaviour(std::unique_ptr<ITileBehaviour> behaviour);
    // Runs the behaviours of the type one after the other.
    engine::Task<> Trigger(std::string behaviourType);

private:
    ITileView& m_view;
    const int m_id;
    engine::List<std::unique_ptr<ITileBehaviour>> m_ownedBehaviours;
};

struct BoardModel {
    engine::List<std::unique_ptr<TilePresenter>> Tiles;
};

// The ring of tiles.
class BoardPresenter {
public:
    BoardPresenter(BoardModel model, IBoardView& view) : m_model(std::move(model)), m_view(view) {}

    const BoardModel& Model() const { return m_model; }
    IBoardView& View() const { return m_view; }

    engine::Maybe<TilePresenter> GetTile(std::optional<int> id) const;
    // The tile after this one; an error where the ring is broken.
    TilePresenter& GetNextTile(const TilePresenter& tile) const { return *GetTile(tile.View().NextId()); }
    // How many steps lead forward from one tile to the other; 0 when none do.
    int GetDistanceBetweenTiles(int sourceTileId, int targetTileId) const;
    // Where a token on the tile looks: towards the next one.
    glm::vec3 GetDirection(const TilePresenter& tile) const;

private:
    const BoardModel m_model;
    IBoardView& m_view;
};

struct AvatarModel {
    virtual ~AvatarModel() = default;

    int TileId = 0;
    int DestinationTileId = -1;  // the tile where its last move ends; -1 before the first move
};

// A token as the rules deal with it.
class AvatarPresenter : public engine::Living {
public:
    AvatarPresenter(IGameAvatarView& view, std::shared_ptr<AvatarModel> model) : m_avatarView(view), m_avatarModel(std::move(model)) {}

    IGameAvatarView& View() const { return m_avatarView; }
    const AvatarModel& Model() const { return *m_avatarModel; }

    int TileId() const { return m_avatarModel->TileId; }
    void SetTileId(int id) { m_avatarModel->TileId = id; }
    void SetDestinationTileId(int id) { m_avatarModel->DestinationTileId = id; }

    void SetPosition(glm::vec3 position) { m_avatarView.SetPosition(position); }
    engine::Task<> StartMoveAsync() { return m_avatarView.StartMoveAsync(); }
    engine::Task<> MoveToAsync(glm::vec3 target) { return m_avatarView.MoveToAsync(target); }
    engine::Task<> FinishMoveAsync() { return m_avatarView.FinishMoveAsync(); }

private:
    IGameAvatarView& m_avatarView;
    const std::shared_ptr<AvatarModel> m_avatarModel;  // shared, as an opponent's place on the board is kept when the scene ends
};

}  // namespace board
