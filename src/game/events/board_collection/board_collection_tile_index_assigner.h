#pragma once

#include "game/events/board_collection/board_collection_data.h"

namespace board {
class IPlayerTokenPositionProvider;
}

namespace engine {
class Random;
}

namespace events {

// Chooses the one tile of each group on which a token stands, and keeps that in the saved game. A group whose token was collected
// stays empty until one of another group is.
class BoardCollectionEventTileIndexAssigner {
public:
    using SaveDataProvider = std::function<BoardCollectionEventSaveData&()>;

    // Throws a DataError for a payload that names a tile twice.
    BoardCollectionEventTileIndexAssigner(SaveDataProvider saveDataProvider, const BoardCollectionEventPayload& payload,
                                          engine::Random& random);

    // Chooses the tiles with tokens anew, by chance; never the one on which the player stands.
    void GenerateActiveTileIndices(const board::IPlayerTokenPositionProvider& playerTokenPositionProvider);
    bool ShouldTileIndexHaveAttachment(int index) const { return GroupWithTokenOn(index).has_value(); }
    // Takes the token off a tile; nothing happens when it has none.
    void RemoveActiveTile(int tileIndex);
    engine::Listeners<> OnTileIndicesUpdatedEvent;

private:
    engine::OrderedMap<std::string, int>& ActiveTiles() const { return m_saveDataProvider().ActiveTilesByGroup; }
    std::optional<std::string> GroupWithTokenOn(int tileIndex) const;
    void RegenerateActiveTileIndicesIfRequired(int collectedTileIndex);

    const SaveDataProvider m_saveDataProvider;
    const BoardCollectionEventPayload& m_payload;
    engine::Random& m_random;
};

}  // namespace events
