#pragma once

#include "rules/account/game_account_provider.h"
#include "rules/board/runtime/tile_interactions.h"

namespace account {
class ShardSystemService;
}

namespace board {
class BoardLocalisationHelper;
class IPlayerTokenPositionProvider;
}  // namespace board

namespace foundation {
class TextLocalisationManager;
}

// The initialisers give the tiles the look that the saved game asks for. Each leaves alone what it doesn't know.
namespace world {

class TileAttachmentSystem;
struct WorldSceneServices;

// Hands the scene's services to those parts of a tile that need them.
class TileServicesInitialiser : public board::ITileInitialiser {
public:
    explicit TileServicesInitialiser(const WorldSceneServices& services) : m_services(services) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    const WorldSceneServices& m_services;
};

// Puts up deeds, houses and hotels.
class PropertyTileInitialiser : public board::ITileInitialiser {
public:
    explicit PropertyTileInitialiser(account::GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    account::GameAccountProvider& m_gameAccountService;
};

// Writes the tiles' names: properties, utilities and railways get those of this board; the others those that their templates name.
class TileNameInitialiser : public board::ITileInitialiser {
public:
    TileNameInitialiser(const board::BoardLocalisationHelper& localisationHelper, const foundation::TextLocalisationManager& texts)
        : m_localisationHelper(localisationHelper), m_texts(texts) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    const board::BoardLocalisationHelper& m_localisationHelper;
    const foundation::TextLocalisationManager& m_texts;
};

// Makes Go report twice that it has been passed.
class GoTileInitialiser : public board::ITileInitialiser {
public:
    explicit GoTileInitialiser(const board::TileInteractionListenerService& listenerService) : m_listenerService(listenerService) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    const board::TileInteractionListenerService& m_listenerService;
};

// Raises the bars for a player who is in jail.
class JailTileInitialiser : public board::ITileInitialiser {
public:
    explicit JailTileInitialiser(account::GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    account::GameAccountProvider& m_gameAccountService;
};

// Hides the pouches while there are no shards.
class UtilityTileAttachmentInitialiser : public board::ITileInitialiser {
public:
    explicit UtilityTileAttachmentInitialiser(const account::ShardSystemService& shardSystemService)
        : m_shardSystemService(shardSystemService) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    const account::ShardSystemService& m_shardSystemService;
};

// Lets the tile under the token look as it does once it has been entered. A new player has no token yet.
class AvatarCurrentTileInitialiser : public board::ITileInitialiser {
public:
    AvatarCurrentTileInitialiser(const board::IPlayerTokenPositionProvider& boardService, account::GameAccountProvider& gameAccountService)
        : m_boardService(boardService), m_gameAccountService(gameAccountService) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    const board::IPlayerTokenPositionProvider& m_boardService;
    account::GameAccountProvider& m_gameAccountService;
};

class TileAttachmentInitialiser : public board::ITileInitialiser {
public:
    explicit TileAttachmentInitialiser(TileAttachmentSystem& tileAttachmentSystem) : m_tileAttachmentSystem(tileAttachmentSystem) {}

    void Initialise(board::TilePresenter& tilePresenter, board::ITileView& tileView, const board::ITileInfo& tileInfo) override;

private:
    TileAttachmentSystem& m_tileAttachmentSystem;
};

}  // namespace world
