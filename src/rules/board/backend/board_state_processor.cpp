#include "rules/board/backend/board_state_processor.h"

namespace board {

BoardOwnershipState BoardStateProcessor::GetGroupState(int board, int groupIndex) const {
    return m_state.GetGroupState(m_config.GetGroupAbbreviation(board, groupIndex));
}

bool BoardStateProcessor::IsPropertyOwned(int board, PropertyPlace place) const {
    return GetGroupState(board, place.groupIndex).IsOwned || m_state.GetPropertyState(m_config.GetPropertyId(board, place)).IsOwned;
}

bool BoardStateProcessor::IsPropertyOwned(const std::string& propertyId) const {
    const int board = CurrentBoard();
    return IsPropertyOwned(board, m_config.GetProperty(board, propertyId));
}

bool BoardStateProcessor::IsPropertyOwnedAtTile(int tileIndex) const {
    const int board = CurrentBoard();
    const auto place = m_config.TryGetPropertyAtTile(board, tileIndex);
    return place && IsPropertyOwned(board, *place);
}

bool BoardStateProcessor::IsGroupOwned(int colorIndex) const {
    const int board = CurrentBoard();
    const auto group = m_config.TryGetGroupByColor(board, colorIndex);
    return group && GetGroupState(board, *group).IsOwned;
}

int BoardStateProcessor::GetCurrentPropertyCount() const {
    const int board = CurrentBoard();
    const int level = m_state.GetBoardLevel(BoardId());
    int count = 0;
    for (int group = 0; group < m_config.GetGroupCount(board); ++group) {
        for (int index = 0; index < m_config.GetGroupPropertyCount(board, group); ++index)
            count += level + IsPropertyOwned(board, {group, index});
    }
    return count;
}

BoardStatus BoardStateProcessor::GetBoardStatus() const {
    using Logs = BoardActionHistoryLogIds;
    const int board = CurrentBoard();
    const std::string id = BoardId();
    BoardStatus status{.BoardId = id,
                       .BoardIndex = m_state.BoardIndex(),
                       .HadCompletedAllBoards = m_state.HadCompletedAllBoards(),
                       .DuplicatePropertyCount = m_state.GetDuplicatePropertyCount(id),
                       .CurrentTileIndex = m_state.GetTokenPosition(id),
                       .BoardLevel = m_state.GetBoardLevel(id),
                       .TotalPropertiesOwnedAtAllLevels = GetCurrentPropertyCount(),
                       .ActionHistory = {TileInteractions(), m_state.ActionHistory(Logs::ChanceCards),
                                         m_state.ActionHistory(Logs::TreasureCrateCards), m_state.ActionHistory(Logs::RailwayCards)}};
    for (int group = 0; group < m_config.GetGroupCount(board); ++group) {
        const std::string groupId = m_config.GetGroupId(board, group);
        const BoardOwnershipState groupState = GetGroupState(board, group);
        status.Groups.Add({groupId, groupState.Level, groupState.IsOwned});
        for (int index = 0; index < m_config.GetGroupPropertyCount(board, group); ++index) {
            const std::string propertyId = m_config.GetPropertyId(board, {group, index});
            const BoardOwnershipState state = m_state.GetPropertyState(propertyId);
            status.Properties.Add({propertyId, state.Level, state.IsOwned, groupId});
        }
    }
    return status;
}

}  // namespace board
