#include "services/events/inbox_module.h"

namespace events {

static engine::List<Notification> ViewsOf(const engine::OrderedMap<std::string, NotificationStoreModel>& stored) {
    engine::List<Notification> views;
    for (const auto& [id, notification] : stored) views.emplace_back(notification);
    return views;
}

std::string Notification::BuiltInTypes::GetTypeFromEventStateCategory(EventStateCategory category) {
    switch (category) {
        case EventStateCategory::Loading: return EventLoading;
        case EventStateCategory::Announcement: return EventAnnouncing;
        case EventStateCategory::Active: return EventStarted;
        case EventStateCategory::Ending: return EventEnding;
        case EventStateCategory::Terminated: break;
    }
    return {};
}

NotificationBuilder::NotificationBuilder(std::string id, std::string type) {
    m_notification.Id = std::move(id);
    m_notification.Type = std::move(type);
}

NotificationBuilder& NotificationBuilder::MergeOnAdd() {
    m_notification.MergeOnAdd = true;
    return *this;
}

NotificationBuilder& NotificationBuilder::RemoveConsumedOnAdd() {
    m_notification.RemoveConsumedOnAdd = true;
    return *this;
}

NotificationBuilder& NotificationBuilder::WithPayload(std::shared_ptr<NotificationPayloadDataModel> payload) {
    m_notification.PayloadContainer.Payload = std::move(payload);
    return *this;
}

void InboxModule::AddNotification(const NotificationBuilder& builder) {
    const NotificationStoreModel added = builder.Build();
    if (added.Id.empty() || added.Type.empty()) return;
    if (IsConsumed(added.Id) && !added.RemoveConsumedOnAdd) return;
    SavedDataNotificationInbox& data = Data();
    if (!data.PendingNotifications.TryAdd(added.Id, added)) {
        if (!added.MergeOnAdd) return;
        data.PendingNotifications.At(added.Id).Merge(added);
    }
    data.ConsumedNotifications.Remove(added.Id);
}

bool InboxModule::HasPendingNotificationsOfType(std::string_view type) const {
    return !type.empty() && std::ranges::any_of(Data().PendingNotifications, [&](const auto& entry) { return entry.second.Type == type; });
}

engine::List<Notification> InboxModule::GetPendingNotifications() const { return ViewsOf(Data().PendingNotifications); }

engine::List<Notification> InboxModule::GetConsumedNotifications() const { return ViewsOf(Data().ConsumedNotifications); }

engine::List<Notification> InboxModule::GetAllPendingNotificationsOfType(std::string_view type) const {
    engine::List<Notification> found;
    for (const auto& [id, notification] : Data().PendingNotifications) {
        if (!type.empty() && notification.Type == type) found.emplace_back(notification);
    }
    return found;
}

int InboxModule::GetPendingAmountOfType(std::string_view type) const {
    int sum = 0;
    for (const Notification& notification : GetAllPendingNotificationsOfType(type)) {
        if (const auto amount = notification.TryGetPayloadOfType<IntegerPayloadDataModel>())
            sum = engine::SaturatedSum(sum, amount->Integer);
    }
    return sum;
}

void InboxModule::ConsumeNotification(std::string_view id) {
    SavedDataNotificationInbox& data = Data();
    const NotificationStoreModel* const pending = data.PendingNotifications.Find(id);
    if (!pending) return;
    data.ConsumedNotifications.Set(id, *pending);
    data.PendingNotifications.Remove(id);
}

void InboxModule::ConsumeAllNotificationsOfType(std::string_view type) {
    for (const Notification& notification : GetAllPendingNotificationsOfType(type)) ConsumeNotification(notification.Id);
}

void InboxModule::ConsumeAllNotifications() {
    SavedDataNotificationInbox& data = Data();
    for (const auto& [id, notification] : data.PendingNotifications) data.ConsumedNotifications.Set(id, notification);
    data.PendingNotifications.Clear();
}

void InboxModule::ForgetIf(const std::function<bool(const NotificationStoreModel&)>& isMeant) {
    const auto isEntryMeant = [&](const auto& entry) { return isMeant(entry.second); };
    Data().PendingNotifications.RemoveIf(isEntryMeant);
    Data().ConsumedNotifications.RemoveIf(isEntryMeant);
}

void InboxModule::Forget(std::string_view type) {
    ForgetIf([&](const NotificationStoreModel& each) { return each.Type == type; });
}

void InboxModule::ForgetEnd() {
    ForgetIf([](const NotificationStoreModel& each) { return !each.RemoveConsumedOnAdd; });
}

}  // namespace events
