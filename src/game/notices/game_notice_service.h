#pragma once

#include "rules/account/game_account_provider.h"
#include "rules/analytics/notices/notice.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace settings {
class IRemoteSettingsService;
}

namespace notices {

class RemoteSettingsNoticeSource;

// Joins several sources of notices into one. They answer in the order in which they were added.
class CompoundNoticeSource : public analytics::INoticeSource {
public:
    void TryAddNoticeSource(analytics::INoticeSource& source) { m_sources.Add(&source); }
    bool TryRemoveNoticeSource(analytics::INoticeSource& source) { return m_sources.Remove(&source); }

    std::string Name() const override { return {}; }
    bool Ready() const override;
    bool Refresh(std::string_view context) override;
    std::vector<std::shared_ptr<analytics::Notice>> GetNotices(const analytics::NoticeFilterOptions& options) override;
    std::shared_ptr<analytics::Notice> TryGetNotice(std::string_view id) override;
    void OnNoticeStatusChanged(analytics::Notice& notice) override;

private:
    engine::List<analytics::INoticeSource*> m_sources;
};

// All notices of whoever plays now: the account's own, then those of the remote settings.
class GameNoticeService : public engine::Living, public framework::IService, public CompoundNoticeSource {
public:
    GameNoticeService(account::GameAccountProvider& gameAccountService, const settings::IRemoteSettingsService& remoteSettingsService,
                      conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService);
    ~GameNoticeService() override;

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);

    account::GameAccountProvider& m_gameAccountService;
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    std::shared_ptr<account::GameAccount> m_activeAccount;
    std::unique_ptr<RemoteSettingsNoticeSource> m_remoteSettingsNotices;  // the notices of m_activeAccount
};

}  // namespace notices
