#include "rules/account/facets/notice_source.h"

#include "kit/foundation/account/base_data.h"
#include "kit/foundation/log_utils.h"

namespace account {

using analytics::Notice;

std::shared_ptr<Notice> GameAccountNoticeSource::CreateNotice(const std::string& id, const std::string& text) {
    auto notice = std::make_shared<Notice>(engine::Ref<INoticeSource>(this), id);
    engine::Guarded("Notice " + id, [&] { notice->ApplyParameterString(text); });
    return notice;
}

GameAccountNoticeSource::Notices& GameAccountNoticeSource::CachedNotices() {
    if (m_cachedNotices) return *m_cachedNotices;
    m_cachedNotices.emplace();
    const std::string prefix = NoticeKeyPrefix();
    engine::List<std::pair<std::string, std::string>> stored;
    m_gameAccount.Strings().Find(
        [&](const std::string& key, const std::string&) { return key.starts_with(prefix) && key.size() > prefix.size(); }, stored);
    for (const auto& [key, text] : stored) {
        const std::string id = key.substr(prefix.size());
        if (IsNoticeIDObsolete(id)) {
            m_gameAccount.Strings().TryRemove(key);
            continue;
        }
        auto notice = CreateNotice(id, text);
        if (notice && notice->Valid()) m_cachedNotices->Set(id, std::move(notice));
    }
    return *m_cachedNotices;
}

std::vector<std::shared_ptr<Notice>> GameAccountNoticeSource::GetNotices(const analytics::NoticeFilterOptions& options) {
    std::vector<std::shared_ptr<Notice>> found;
    for (const auto& [id, notice] : CachedNotices()) {
        if (options.DoesNoticePassFilter(*notice)) found.push_back(notice);
    }
    return found;
}

std::shared_ptr<Notice> GameAccountNoticeSource::TryGetNotice(std::string_view id) {
    const auto* const found = CachedNotices().Find(id);
    return found ? *found : nullptr;
}

bool GameAccountNoticeSource::TryStoreNotice(std::shared_ptr<Notice> notice, bool overwrite) {
    if (!notice->Valid() || (!overwrite && TryGetNotice(notice->ID))) return false;
    m_gameAccount.Strings().Set(KeyFor(notice->ID), notice->CreateParameterString());
    const std::string id = notice->ID;
    CachedNotices().Set(id, std::move(notice));
    return true;
}

bool GameAccountNoticeSource::TryRemoveNotice(std::string_view id) {
    const std::string removed(id);  // a copy, as the id may be a part of the notice that is removed
    if (!CachedNotices().Remove(removed)) return false;
    m_gameAccount.Strings().TryRemove(KeyFor(removed));
    return true;
}

bool GameAccountNoticeSource::DoesNoticeExistInGameAccount(std::string_view id) const {
    return m_gameAccount.Strings().TryGetValue(KeyFor(id)).has_value();
}

void GameAccountNoticeSource::OnNoticeStatusChanged(Notice& changed) {
    const std::shared_ptr<Notice> notice = TryGetNotice(changed.ID);
    if (!notice) {
        foundation::LogUtils::WarningLog("notice " + changed.ID + " notifying status change to notice source " + Name() +
                                         " that does not contain the notice");
        return;
    }
    if (changed.Read() && AutoDeleteReadNotices()) changed.MarkForDeletion(true);
    if (changed.MarkedForDeletion()) {
        TryRemoveNotice(changed.ID);
    } else {
        TryStoreNotice(notice, true);
    }
}

}  // namespace account
