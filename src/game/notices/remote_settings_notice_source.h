#pragma once

#include "game/notices/remote_settings_notices_data_model.h"
#include "rules/account/facets/notice_source.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace settings {
class IRemoteSettingsService;
}

namespace notices {

// A notice of the remote settings. The account keeps only whether it was read; the rest comes from the settings again.
class RemoteSettingsNotice : public analytics::Notice {
public:
    using analytics::Notice::Notice;
    std::string CreateParameterString() const override { return Read() ? "read=True" : ""; }
};

// Provides one account with the notices of the remote settings. A notice is the player's from the first refresh at which he meets
// its conditions until the settings no longer list it. The mark that he has read it stays for ever, so its gift is paid once,
// whichever list has it again.
class RemoteSettingsNoticeSource : public account::GameAccountNoticeSource {
public:
    RemoteSettingsNoticeSource(foundation::IBufferedDataProvider& account, const settings::IRemoteSettingsService& remoteSettingsService,
                               conditions::PrerequisitePackageProviderService& prerequisitePackageProviderService)
        : GameAccountNoticeSource(account),
          m_account(account),
          m_remoteSettingsService(remoteSettingsService),
          m_prerequisitePackageProviderService(prerequisitePackageProviderService) {}

    std::string Name() const override { return "RemoteSettings"; }
    bool Ready() const override { return m_dataModel.has_value(); }
    bool Refresh(std::string_view context) override;

protected:
    std::string NoticeKeyPrefix() const override { return "RSNotice_"; }
    bool AutoDeleteReadNotices() const override { return false; }
    bool IsNoticeIDObsolete(std::string_view id) const override;
    std::shared_ptr<analytics::Notice> CreateNotice(const std::string& id, const std::string& text) override;

private:
    bool CreateNewNotices();
    bool TrimObsoleteNotices();

    foundation::IBufferedDataProvider& m_account;
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    std::optional<RemoteSettingsNoticesDataModel> m_dataModel;
};

}  // namespace notices
