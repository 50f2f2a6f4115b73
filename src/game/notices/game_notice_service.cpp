/*
 * Merges the notices of several sources, and swaps those sources when another account becomes
 * active. The compound holds plain pointers and owns none of its sources. The service therefore
 * takes the old account's two sources out of the list before it lets go of them.
 */
#include "game/notices/game_notice_service.h"

#include "game/notices/remote_settings_notice_source.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"

namespace notices {

// With no sources this is true.
bool CompoundNoticeSource::Ready() const { return std::ranges::all_of(m_sources, &analytics::INoticeSource::Ready); }

bool CompoundNoticeSource::Refresh(std::string_view context) {
    bool hasChanged = false;
    // The |= calls Refresh on each source, even after one has reported a change; a
    // short-circuiting || would skip the rest.
    for (analytics::INoticeSource* source : m_sources) hasChanged |= source->Refresh(context);
    return hasChanged;
}

std::vector<std::shared_ptr<analytics::Notice>> CompoundNoticeSource::GetNotices(const analytics::NoticeFilterOptions& options) {
    std::vector<std::shared_ptr<analytics::Notice>> all;
    for (analytics::INoticeSource* source : m_sources) std::ranges::move(source->GetNotices(options), std::back_inserter(all));
    return all;
}

std::shared_ptr<analytics::Notice> CompoundNoticeSource::TryGetNotice(std::string_view id) {
    for (analytics::INoticeSource* source : m_sources) {
        // If two sources know the same id, the one added first wins.
        if (auto notice = source->TryGetNotice(id)) return notice;
    }
    return nullptr;
}

void CompoundNoticeSource::OnNoticeStatusChanged(analytics::Notice& notice) {
    foundation::LogUtils::WarningLog("notice " + notice.ID + " notified compound notice source of status change.");
}

GameNoticeService::GameNoticeService(account::GameAccountProvider& gameAccountService,
                                     const settings::IRemoteSettingsService& remoteSettingsService,
                                     conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService)
    : m_gameAccountService(gameAccountService),
      m_remoteSettingsService(remoteSettingsService),
      m_prerequisitePackageProviderService(prerequisitePackageProviderService) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &GameNoticeService::OnActiveGameAccountChanged);
    // An account that became active before the subscription raises no event here, so it is taken
    // over by hand.
    if (gameAccountService.ActiveAccount()) OnActiveGameAccountChanged(gameAccountService.Account());
}

// Defined here because the unique_ptr needs the complete RemoteSettingsNoticeSource to delete it,
// and the header only declares that class.
GameNoticeService::~GameNoticeService() = default;

void GameNoticeService::OnActiveGameAccountChanged(account::GameAccount& account) {
    if (&account == m_activeAccount.get()) return;
    if (m_activeAccount) {
        TryRemoveNoticeSource(m_activeAccount->AccountNotices());
        // This must come before the assignment below, which destroys the source and would leave a
        // dangling pointer in the list.
        TryRemoveNoticeSource(*m_remoteSettingsNotices);
    }
    m_remoteSettingsNotices =
        std::make_unique<RemoteSettingsNoticeSource>(account, m_remoteSettingsService, m_prerequisitePackageProviderService);
    // Replaced only after the old source is gone, since that source refers to the old account.
    m_activeAccount = m_gameAccountService.ActiveAccount();
    TryAddNoticeSource(account.AccountNotices());
    TryAddNoticeSource(*m_remoteSettingsNotices);
}

}  // namespace notices
