#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"

namespace framework {

// One thing that the player may want to look at.
class INotificationProvider {
public:
    virtual ~INotificationProvider() = default;
    virtual bool ShouldNotify() const = 0;

    engine::Listeners<> NotificationRuleChanged;
};

// The number on the badge of a menu's tab.
class INotificationEvaluator {
public:
    virtual ~INotificationEvaluator() = default;
    virtual int GetPendingNotificationsCount() const = 0;

    engine::Listeners<int> NotificationsCountChanged;
};

// Counts the providers that have something for the player to look at.
class NotificationEvaluator : public engine::Living, public INotificationEvaluator {
public:
    explicit NotificationEvaluator(const engine::List<INotificationProvider*>& providers = {});

    void AddProvider(INotificationProvider& provider);
    void RemoveProvider(INotificationProvider& provider);
    int GetPendingNotificationsCount() const override;

private:
    void OnNotificationRuleChanged() { NotificationsCountChanged.Raise(GetPendingNotificationsCount()); }

    engine::List<INotificationProvider*> m_providers;
};

// The app's evaluators by the names of the tabs: "Shop", "ShardInventory".
class NotificationEvaluatorProviderService : public IService {
public:
    // Adds an evaluator; a name that is taken is an error.
    void AddEvaluator(const std::string& key, std::shared_ptr<INotificationEvaluator> evaluator);
    // The evaluator of that name; none for an unknown one.
    std::shared_ptr<INotificationEvaluator> TryGetEvaluator(const std::string& key) const;

private:
    engine::OrderedMap<std::string, std::shared_ptr<INotificationEvaluator>> m_notificationEvaluators;
};

}  // namespace framework
