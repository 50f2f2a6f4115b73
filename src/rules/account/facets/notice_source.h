#pragma once

#include <optional>

#include "rules/analytics/notices/notice.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

// Notices that are kept with the player's account. A source whose notices come from elsewhere derives from it and leaves only their marks
// here.
class GameAccountNoticeSource : public engine::Living, public analytics::INoticeSource {
public:
    explicit GameAccountNoticeSource(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {}

    std::string Name() const override { return "GameAccount"; }
    bool Ready() const override { return true; }
    bool Refresh(std::string_view) override { return true; }
    std::vector<std::shared_ptr<analytics::Notice>> GetNotices(const analytics::NoticeFilterOptions& options) override;
    std::shared_ptr<analytics::Notice> TryGetNotice(std::string_view id) override;
    void OnNoticeStatusChanged(analytics::Notice& notice) override;

    // Stores a notice. False for one that isn't valid and, without `overwrite`, for one that is there already.
    bool TryStoreNotice(std::shared_ptr<analytics::Notice> notice, bool overwrite);
    bool TryRemoveNotice(std::string_view id);
    // Whether the account has a notice of that id, even one that can't be read at present.
    bool DoesNoticeExistInGameAccount(std::string_view id) const;

protected:
    virtual std::string NoticeKeyPrefix() const { return "GANotice_"; }
    // Whether a notice is gone once it was read.
    virtual bool AutoDeleteReadNotices() const { return true; }
    virtual bool IsNoticeIDObsolete(std::string_view) const { return false; }
    // Makes a notice of a stored line. A line for which this gives none stays as it is.
    virtual std::shared_ptr<analytics::Notice> CreateNotice(const std::string& id, const std::string& text);
    void ForgetCachedNotices() { m_cachedNotices.reset(); }

private:
    using Notices = engine::OrderedMap<std::string, std::shared_ptr<analytics::Notice>>;

    Notices& CachedNotices();
    std::string KeyFor(std::string_view id) const { return NoticeKeyPrefix() + std::string(id); }

    foundation::IBufferedDataProvider& m_gameAccount;
    std::optional<Notices> m_cachedNotices;  // read when somebody first asks for them
};

}  // namespace account
