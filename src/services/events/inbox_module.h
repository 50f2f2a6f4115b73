#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "services/events/event_module.h"
#include "services/events/ievent.h"
#include "services/events/saved/event_saved_data.h"
#include "services/events/saved/saved_records.h"

namespace events {

// Something that the player is to be shown, or has been.
class Notification {
public:
    struct BuiltInTypes {
        static constexpr const char* EventLoading = "event-loading";
        static constexpr const char* EventAnnouncing = "event-announcing";
        static constexpr const char* EventStarted = "event-started";
        static constexpr const char* EventEnding = "event-ended";
        static constexpr const char* GoalComplete = "goal-complete";
        static constexpr const char* RewardClaimable = "reward-claimable";
        static constexpr const char* RewardClaimed = "reward-claimed";

        // The type of the inbox entry for a state; empty for Terminated.
        static std::string GetTypeFromEventStateCategory(EventStateCategory category);
    };

    explicit Notification(const NotificationStoreModel& stored)
        : Id(stored.Id), Type(stored.Type), m_payload(stored.PayloadContainer.Payload) {}

    std::string Id;
    std::string Type;

    template <class T>
    engine::Maybe<const T> TryGetPayloadOfType() const {
        return dynamic_cast<const T*>(m_payload.get());
    }

private:
    std::shared_ptr<const NotificationPayloadDataModel> m_payload;
};

class NotificationBuilder {
public:
    NotificationBuilder(std::string id, std::string type);

    // Merges the payload into that of a pending entry with the same id.
    NotificationBuilder& MergeOnAdd();
    // Adds the entry even when an earlier one with the same id was consumed.
    NotificationBuilder& RemoveConsumedOnAdd();
    NotificationBuilder& WithPayload(std::shared_ptr<NotificationPayloadDataModel> payload);
    NotificationStoreModel Build() const { return m_notification; }

private:
    NotificationStoreModel m_notification;
};

// The entries in an event's inbox, which tell its screens what to show. Entries are told apart by their ids alone, and a plain one comes
// once until the event's end.
class InboxModule : public EventModule {
public:
    explicit InboxModule(const ISavedDataLocator& savedDataLocator) : m_savedDataLocator(savedDataLocator) {}

    // Adds an entry; one without an id or a type is dropped.
    void AddNotification(const NotificationBuilder& builder);

    bool HasPendingNotifications() const { return !Data().PendingNotifications.empty(); }
    bool HasPendingNotificationsOfType(std::string_view type) const;
    bool IsConsumed(std::string_view id) const { return Data().ConsumedNotifications.Contains(id); }
    engine::List<Notification> GetPendingNotifications() const;
    engine::List<Notification> GetConsumedNotifications() const;
    engine::List<Notification> GetAllPendingNotificationsOfType(std::string_view type) const;
    // The sum of the numbers that the pending entries carry: of a collectable item, what the player hasn't seen arrive.
    int GetPendingAmountOfType(std::string_view type) const;

    void ConsumeNotification(std::string_view id);
    void ConsumeAllNotificationsOfType(std::string_view type);
    void ConsumeAllNotifications();

    // Lets entries of this type come again.
    void Forget(std::string_view type);
    // Lets entries come again that come only once until the event's end: the event has got another end.
    void ForgetEnd() override;

private:
    void ForgetIf(const std::function<bool(const NotificationStoreModel&)>& isMeant);
    SavedDataNotificationInbox& Data() const { return m_savedDataLocator.GetSavedDataOfType<SavedDataNotificationInbox>(); }

    const ISavedDataLocator& m_savedDataLocator;
};

}  // namespace events
