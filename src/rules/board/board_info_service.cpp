#include "rules/board/board_info_service.h"

#include <fmt/core.h>

#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "rules/board/data/board_records.h"

namespace board {

int BoardInfoService::TrueBoardIndex(int index) const { return ShouldLoopBoards && BoardCount() > 0 ? index % BoardCount() : index; }

engine::Maybe<const IBoardInfo> BoardInfoService::LoadBoardInfo(int index) {
    if (!m_cas) return {};
    const int trueIndex = TrueBoardIndex(index);
    if (const auto stem = m_boardLibrarySettingsProviderService.GetSettings().TryGetBoardPathStem(trueIndex)) {
        const auto board = LoadBoardInfo(*stem);
        // The studio's settings may name a board that this app doesn't have. Then the one from the app's own settings is used.
        const auto own = m_boardLibrarySettingsProviderService.BundledSettings().TryGetBoardPathStem(trueIndex);
        return board || !own ? board : LoadBoardInfo(*own);
    }
    foundation::LogUtils::WarningLog(fmt::format(
        "Could not retrieve board path stem for board index `{}` [true board index `{}`]. Failed to load board info", index, trueIndex));
    return {};
}

engine::Maybe<const IBoardInfo> BoardInfoService::LoadBoardInfo(const std::string& boardPathStem) {
    if (!m_cas) return {};
    // When the content has changed, boards that were missing are looked for again.
    if (std::exchange(m_contentRevision, m_cas->Revision()) != m_cas->Revision()) {
        m_cachedBoardInfo.RemoveIf([](const auto& entry) { return !entry.second; });
    }
    if (!m_cachedBoardInfo.Contains(boardPathStem)) {
        auto board = m_cas->LoadAsset<BoardInfo>(fmt::format("{}/{}/BoardInfo.asset", k_worldDataPrefix, boardPathStem));
        if (!board) foundation::LogUtils::WarningLog("There is no board " + boardPathStem);
        m_cachedBoardInfo.Set(boardPathStem, std::move(board));
    }
    return m_cachedBoardInfo.At(boardPathStem).get();
}

}  // namespace board
