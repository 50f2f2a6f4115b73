/*
 * Counts the providers with something to show and hands out evaluators by key. An evaluator
 * listens to its providers and, when one reports a changed rule, counts them all afresh and passes
 * the number on, so no running total can drift.
 */
#include "kit/framework/widgets/notifications.h"

namespace framework {

NotificationEvaluator::NotificationEvaluator(const engine::List<INotificationProvider*>& providers) {
    for (INotificationProvider* provider : providers) AddProvider(*provider);
}

void NotificationEvaluator::AddProvider(INotificationProvider& provider) {
    provider.NotificationRuleChanged.Add(this, &NotificationEvaluator::OnNotificationRuleChanged);
    // The list holds a plain pointer that each count follows, so a provider must be removed before
    // it is destroyed. Adding one raises no event by itself.
    m_providers.Add(&provider);
}

void NotificationEvaluator::RemoveProvider(INotificationProvider& provider) {
    if (m_providers.Remove(&provider)) provider.NotificationRuleChanged.Remove(this, &NotificationEvaluator::OnNotificationRuleChanged);
}

int NotificationEvaluator::GetPendingNotificationsCount() const {
    const auto shouldNotify = [](const INotificationProvider* provider) { return provider->ShouldNotify(); };
    return static_cast<int>(std::count_if(m_providers.begin(), m_providers.end(), shouldNotify));
}

void NotificationEvaluatorProviderService::AddEvaluator(const std::string& key, std::shared_ptr<INotificationEvaluator> evaluator) {
    // On a taken key the evaluator added earlier stays in place.
    if (!m_notificationEvaluators.TryAdd(key, std::move(evaluator))) throw engine::Error("There are notifications for " + key + " already");
}

std::shared_ptr<INotificationEvaluator> NotificationEvaluatorProviderService::TryGetEvaluator(const std::string& key) const {
    const auto* evaluator = m_notificationEvaluators.Find(key);
    // Returns a shared pointer of its own, so the caller keeps the evaluator alive too.
    return evaluator ? *evaluator : nullptr;
}

}  // namespace framework
