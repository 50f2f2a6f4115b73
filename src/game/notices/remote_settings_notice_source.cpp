#include "game/notices/remote_settings_notice_source.h"

#include "kit/foundation/log_utils.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "services/settings/iremote_settings_service.h"

namespace notices {

bool RemoteSettingsNoticeSource::Refresh(std::string_view) {
    if (auto model = m_remoteSettingsService.TryGetDataModelCopy<RemoteSettingsNoticesDataModel>()) {
        // Settings from another source have the stored notices read anew. A list that was made without the studio's settings lacks
        // them: they would pass for new, and their gifts be given again.
        if (!m_dataModel || m_dataModel->DataSource != model->DataSource) ForgetCachedNotices();
        m_dataModel = std::move(model);
    }
    if (!m_dataModel) return false;
    const bool hasCreated = CreateNewNotices();
    return TrimObsoleteNotices() || hasCreated;
}

bool RemoteSettingsNoticeSource::CreateNewNotices() {
    const framework::PrerequisitePackage& package = m_prerequisitePackageProviderService.DefaultPackage();
    bool hasCreated = false;
    for (const RemoteSettingsNoticeData& data : m_dataModel->Notices) {
        if (DoesNoticeExistInGameAccount(data.ID) || !data.Prerequisites.CheckPrerequisites(package)) continue;
        TryStoreNotice(CreateNotice(data.ID, data.ContentString), true);
        hasCreated = true;
    }
    return hasCreated;
}

bool RemoteSettingsNoticeSource::TrimObsoleteNotices() {
    bool hasRemoved = false;
    for (const std::string& id : GetNoticeIDs({.IncludeRead = true, .IncludeMarkedForDeletion = true})) {
        if (IsNoticeIDObsolete(id)) hasRemoved |= TryRemoveNotice(id);
    }
    return hasRemoved;
}

bool RemoteSettingsNoticeSource::IsNoticeIDObsolete(std::string_view id) const {
    // Only the studio's settings can withdraw a notice. Until they have come, the app's own settings count, which list none.
    const bool isWithdrawn =
        m_dataModel && m_dataModel->DataSource == settings::GameSettingsDataModel::Source::Remote && !m_dataModel->GetNoticeWithID(id);
    // a notice that was read is never obsolete: the account keeps its mark
    return isWithdrawn && m_account.Strings().TryGetValue(NoticeKeyPrefix() + std::string(id)) == "";
}

std::shared_ptr<analytics::Notice> RemoteSettingsNoticeSource::CreateNotice(const std::string& id, const std::string& text) {
    if (!m_dataModel) {
        foundation::LogUtils::WarningLog("Trying to create Remote Settings Notices with null remote settings");
        return nullptr;
    }
    const auto data = m_dataModel->GetNoticeWithID(id);
    if (!data) return nullptr;  // the account still has the mark of a notice from an earlier list
    auto notice = std::make_shared<RemoteSettingsNotice>(engine::Ref<analytics::INoticeSource>(this), id);
    engine::Guarded("Notice " + id, [&] {
        notice->ApplyParameterString(text);
        notice->ApplyParameterString(data->ContentString);
    });
    notice->ID = id;  // the id in the settings' list, under which the account keeps the notice's mark; the text may name another id
    return notice;
}

}  // namespace notices
