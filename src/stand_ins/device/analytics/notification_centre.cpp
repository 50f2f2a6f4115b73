/*
 * Holds scheduled and shown notifications in one list and tells them apart by comparing their fire
 * time with the device clock, so nothing has to run when one becomes due. What can be seen also
 * depends on the permission and on the registered channels, which are asked anew at each call. A
 * tap travels to the next run through a small file in the cache folder, which the constructor
 * reads.
 */
#include "stand_ins/device/analytics/notification_centre.h"

#include <filesystem>

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/platform/files.h"
#include "engine/scene/stage.h"

namespace stand_ins {

NotificationCentre::NotificationCentre(engine::Engine& engine, TestSheets& sheets, NotificationPermission& permission)
    : m_engine(engine),
      m_sheets(sheets),
      m_permission(permission),
      m_intentFile(engine.GetFolders().Cache() + "/tapped_notification.json"),
      m_intentData(engine::ReadFile(m_intentFile).value_or("")) {
    // The file goes as soon as it has been read, so a tap counts for one start only. The text
    // stays in m_intentData for the rest of this run.
    std::error_code ignored;
    std::filesystem::remove(m_intentFile, ignored);
}

bool NotificationCentre::IsDue(const Notification& notification) const {
    // Fire times are in the device's local time, hence the offset: at 10:00 UTC with an offset of
    // two hours, one set for 12:00 is due.
    return notification.record.fireTime <= m_engine.Clock().UtcNow() + m_engine.Clock().UtcOffset();
}

engine::List<NotificationCentre::Notification> NotificationCentre::Displayed() const {
    engine::List<Notification> displayed;
    for (const Notification& notification : m_notifications) {
        if (m_permission.HasPermission() && IsDue(notification) && m_channels.Contains(notification.channelId)) displayed.Add(notification);
    }
    return displayed;
}

void NotificationCentre::Tap(const Notification& notification) { engine::WriteFile(m_intentFile, notification.record.intentData); }

int NotificationCentre::Send(const Record& record, const std::string& channelId, std::optional<int> id) {
    if (!id) id = ++m_lastId;
    // Sending with an id already in the list replaces that notification, so an id occurs once at
    // most.
    std::erase_if(m_notifications, [&](const Notification& present) { return present.id == *id; });
    m_notifications.Add({*id, channelId, record});
    return *id;
}

void NotificationCentre::CancelAllScheduled() {
    std::erase_if(m_notifications, [this](const Notification& notification) { return !IsDue(notification); });
}

void NotificationCentre::CancelAllDisplayed() {
    // The log has to come before the removal, since Displayed reads the same list. The removal
    // goes further than the log: due notifications that were hidden by a missing permission or
    // channel go too.
    for (const Notification& shown : Displayed()) {
        engine::WriteLog(engine::LogLevel::Info, "Meanwhile the phone showed: " + shown.record.title + " " + shown.record.text);
    }
    std::erase_if(m_notifications, [this](const Notification& notification) { return IsDue(notification); });
}

// The game is left for as long as the phone's settings are open.
engine::Task<> NotificationCentre::ShowSettings() {
    const TestSheets::Sheet settings{"Phone settings", "Notifications of this game", "None is ever shown", {"Allow", "Refuse"}};
    m_permission.Set(co_await m_sheets.Show(settings) == "Allow");
    // Focus is lost and regained only after the permission is set, so whoever checks it on return
    // finds the new answer.
    m_engine.GetStage().NotifyFocused(false);
    m_engine.GetStage().NotifyFocused(true);
}

}  // namespace stand_ins
