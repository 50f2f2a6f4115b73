#include "game/account/facets/account_notes.h"

#include <fmt/core.h>

#include "game/account/game_account.h"
#include "game/board/board_info.h"
#include "kit/foundation/codecs/guid.h"

namespace account {

namespace {

constexpr const char* k_boardKey = "Summary_Board";
constexpr const char* k_levelKey = "Summary_Level";
constexpr const char* k_moneyKey = "Summary_Money";

constexpr const char* k_lastElectiveStoreVisitTime = "LESV";
constexpr const char* k_GmRequestGameAccountKey = "GmDataDeletionRequest";
constexpr const char* k_ZendryRequestGameAccountKey = "ZendryDataDeletionRequest";
constexpr const char* k_GuidGameAccountKey = "DataDeletionGUID";

std::string PrefixOfLog(std::string_view logId) { return fmt::format("AL_{}_", logId); }

}  // namespace

GameAccountSummary::GameAccountSummary(GameAccount& account, board::IBoardInfoService& boardInfoService)
    : m_gameAccount(account), m_boardInfoService(boardInfoService) {
    m_gameAccount.PropertyPortfolio().OnPropertyAdded.Add(this, &GameAccountSummary::OnPropertyAdded);
}

bool GameAccountSummary::TryUpdateBoardSummary() {
    const int index = m_gameAccount.Board().GetBoardIndex();
    const auto board = m_boardInfoService.LoadBoardInfo(index);
    if (!board) return false;
    m_gameAccount.Strings().Set(
        k_boardKey,
        fmt::format("{} ({}/{})", index + 1, m_gameAccount.PropertyPortfolio().GetTotalNumberOfPropertiesOwnedForAllLevels(*board),
                    board->GetTotalPropertiesCountForAllLevels()));
    return true;
}

void GameAccountSummary::UpdateLevelSummary() {
    m_gameAccount.Strings().Set(k_levelKey, std::to_string(m_gameAccount.MatchGameProgress().GetLevelIndex()));
}

void GameAccountSummary::UpdateMoneySummary() {
    m_gameAccount.Strings().Set(k_moneyKey, std::to_string(m_gameAccount.Inventory().GetQuantity(InventoryTypeEnum::Money)));
}

std::string GameAccountSummary::GetBoardSummary() const { return m_gameAccount.Strings().GetValueOrDefault(k_boardKey); }
std::string GameAccountSummary::GetLevelSummary() const { return m_gameAccount.Strings().GetValueOrDefault(k_levelKey); }
std::string GameAccountSummary::GetMoneySummary() const { return m_gameAccount.Strings().GetValueOrDefault(k_moneyKey); }

DataDeletionRequestState GameAccountDataDeletion::GetGmRequestState() const {
    return static_cast<DataDeletionRequestState>(m_gameAccount.Ints().GetValueOrDefault(k_GmRequestGameAccountKey));
}

void GameAccountDataDeletion::SetGmRequestState(DataDeletionRequestState state) {
    m_gameAccount.Ints().Set(k_GmRequestGameAccountKey, static_cast<int>(state));
    m_gameAccount.RequestSave(true, false);
}

DataDeletionRequestState GameAccountDataDeletion::GetZendryRequestState() const {
    return static_cast<DataDeletionRequestState>(m_gameAccount.Ints().GetValueOrDefault(k_ZendryRequestGameAccountKey));
}

void GameAccountDataDeletion::SetZendryRequestState(DataDeletionRequestState state) {
    m_gameAccount.Ints().Set(k_ZendryRequestGameAccountKey, static_cast<int>(state));
    m_gameAccount.RequestSave(true, false);
}

std::string GameAccountDataDeletion::GetDataDeletionGUID() {
    std::string guid = m_gameAccount.Strings().GetValueOrDefault(k_GuidGameAccountKey);
    if (guid.empty()) {
        guid = foundation::NewGuid();
        m_gameAccount.Strings().Set(k_GuidGameAccountKey, guid);
        m_gameAccount.RequestSave(true, false);
    }
    return guid;
}

std::optional<engine::DateTime> GameAccountStoreVisitHistory::TryGetLastElectiveStoreVisitTime() const {
    return m_gameAccount.Dates().TryGetValue(k_lastElectiveStoreVisitTime);
}

void GameAccountStoreVisitHistory::SetLastElectiveStoreVisitTime(engine::DateTime time) {
    m_gameAccount.Dates().Set(k_lastElectiveStoreVisitTime, time);
}

ActivityLog::ActivityLog(std::string_view id, GameAccountProvider& gameAccountService)
    : m_keyPrefix(PrefixOfLog(id)), m_gameAccountService(gameAccountService) {}

void ActivityLog::LogActivity(std::string_view activity) {
    m_gameAccountService.Account().IncrementIntsDictionary(m_keyPrefix + std::string(activity), 1);
}

int ActivityLog::GetActivityCount(std::string_view activity) const {
    return m_gameAccountService.Account().Ints().GetValueOrDefault(m_keyPrefix + std::string(activity));
}

void ActivityLog::ResetActivity(std::string_view activity) {
    m_gameAccountService.Account().Ints().TryRemove(m_keyPrefix + std::string(activity));
}

void ActivityLog::ResetAllActivities() {
    auto& ints = m_gameAccountService.Account().Ints();
    engine::List<std::pair<std::string, int>> found;
    ints.Find([&](const std::string& key, int) { return key.starts_with(m_keyPrefix); }, found);
    for (const auto& [key, count] : found) ints.TryRemove(key);
}

engine::OrderedMap<std::string, int> ActivityLog::GetActivityCounts(foundation::IBufferedDataProvider& data, std::string_view logId) {
    const std::string prefix = PrefixOfLog(logId);
    engine::List<std::pair<std::string, int>> found;
    data.Ints().Find([&](const std::string& key, int count) { return key.starts_with(prefix) && key.size() > prefix.size() && count != 0; },
                     found);
    engine::OrderedMap<std::string, int> counts;
    for (const auto& [key, count] : found) counts.Set(std::string_view(key).substr(prefix.size()), count);
    return counts;
}

}  // namespace account
