#pragma once

#include "engine/base/ordered.h"
#include "services/analytics/notifications/notification_centre.h"
#include "stand_ins/device/notification_permission.h"

namespace engine {
class Engine;
}

namespace stand_ins {

// Keeps what the game schedules. What has become due when the player returns is written to the log.
class NotificationCentre : public engine::Living, public analytics::INotificationCentre {
public:
    struct Notification {
        int id;
        std::string channelId;
        Record record;
    };

    NotificationCentre(engine::Engine& engine, TestSheets& sheets, NotificationPermission& permission);

    int apiLevel = 34;

    const engine::OrderedMap<std::string, analytics::NotificationChannel>& Channels() const { return m_channels; }
    const engine::List<Notification>& Scheduled() const { return m_notifications; }
    // The notifications that are due, on a known channel, if the player allows any.
    engine::List<Notification> Displayed() const;
    // Taps a notification: the next start of the game comes from this one.
    void Tap(const Notification& notification);

    int SystemApiLevel() const override { return apiLevel; }
    void Initialise(const analytics::NotificationChannel& defaultChannel) override { RegisterChannel(defaultChannel); }
    void RegisterChannel(const analytics::NotificationChannel& channel) override { m_channels.Set(channel.Id, channel); }
    void DeleteChannel(const std::string& channelId) override { m_channels.Remove(channelId); }
    int Send(const Record& record, const std::string& channelId, std::optional<int> id) override;
    void CancelAllScheduled() override;
    void CancelAllDisplayed() override;
    std::string LastIntentData() const override { return m_intentData; }
    bool AreNotificationsBlocked() const override { return m_permission.IsRefused(); }
    void OpenNotificationSettings() override { ShowSettings(); }

private:
    bool IsDue(const Notification& notification) const;
    engine::Task<> ShowSettings();

    engine::Engine& m_engine;
    TestSheets& m_sheets;
    NotificationPermission& m_permission;
    const std::string m_intentFile;
    const std::string m_intentData;
    engine::OrderedMap<std::string, analytics::NotificationChannel> m_channels;
    engine::List<Notification> m_notifications;
    int m_lastId = 0;
};

}  // namespace stand_ins
