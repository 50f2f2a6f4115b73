#include "rules/account/facets/social_feature_history.h"

#include "engine/data/fields.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/account_parts.h"
#include "rules/account/game_account.h"
#include "rules/analytics/sessions/session_model.h"

namespace account {

static const SavedPart<PosOrNegSocialFeatureHistoryData> s_savedPosOrNegSocialFeatureHistoryData{"PosOrNegSocialFeatureHistoryData",
                                                                                                 account::k_noBelongings};

static constexpr const char* k_lastAttackSessionCountKey = "SocialFeature_LASC";

void PosOrNegSocialFeatureHistoryRecord::Describe(engine::Fields& f) {
    f("PlayerGUID", PlayerGUID)("TimeStamp", TimeStamp)("TileIndex", TileIndex)("ActionType", ActionType);
}

void PosOrNegSocialFeatureHistoryCollection::RecordAction(Record record) {
    if (record.PlayerGUID.empty()) return;
    m_records.Add(std::move(record));
    Sort();
    if (m_records.Count() > m_maximumRecords) m_records.RemoveAt(0);
}

auto PosOrNegSocialFeatureHistoryCollection::ClearRecord(int tileIndex) -> std::optional<Record> {
    const auto found = std::ranges::find(m_records, tileIndex, &Record::TileIndex);
    return foundation::ListUtils::TryRemove(m_records, static_cast<int>(found - m_records.begin()));
}

void PosOrNegSocialFeatureHistoryCollection::Sort() { std::ranges::stable_sort(m_records, {}, &Record::TimeStamp); }

auto PosOrNegSocialFeatureHistoryCollection::GetRecordsRange(int count) const -> engine::List<Record> {
    return {m_records.begin(), m_records.begin() + std::clamp(count, 0, m_records.Count())};
}

auto PosOrNegSocialFeatureHistoryCollection::TryGetFirstHistoryRecord(const std::function<bool(const Record&)>& condition) const
    -> std::optional<Record> {
    const auto found = std::ranges::find_if(m_records, condition);
    return found == m_records.end() ? std::nullopt : std::optional(*found);
}

void PosOrNegSocialFeatureHistoryCollection::Describe(engine::Fields& f) { f("m_records", m_records); }

void PosOrNegSocialFeatureHistoryData::Describe(engine::Fields& f) {
    f("ResolvedHistory", ResolvedHistory)("ActiveHistory", ActiveHistory);
}

void GameAccountSocialFeature::SetTileStatus(int tileIndex, social::PosOrNegSocialFeatureActions status, std::string playerGUID) {
    m_data.ActiveHistory.RecordAction({std::move(playerGUID), m_gameAccount.TimeProvider().UtcNow(), tileIndex, status});
    if (status == social::PosOrNegSocialFeatureActions::Negative) RecordLastAttackSessionCount();
}

std::optional<PosOrNegSocialFeatureHistoryRecord> GameAccountSocialFeature::ClearTileStatus(int tileIndex) {
    const auto cleared = m_data.ActiveHistory.ClearRecord(tileIndex);
    if (cleared)
        m_data.ResolvedHistory.RecordAction({cleared->PlayerGUID, m_gameAccount.TimeProvider().UtcNow(), tileIndex, cleared->ActionType});
    return cleared;
}

int GameAccountSocialFeature::LastAttackSessionCount() const { return m_gameAccount.Ints().GetValueOrDefault(k_lastAttackSessionCountKey); }

void GameAccountSocialFeature::RecordLastAttackSessionCount() {
    m_gameAccount.Ints().Set(k_lastAttackSessionCountKey, m_gameAccount.Facet<analytics::GameAccountSessionModel>().SessionCount());
}

}  // namespace account
