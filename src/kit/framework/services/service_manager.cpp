#include "kit/framework/services/service_manager.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"

namespace framework {

namespace {

template <class Subscriber>
void AddTo(engine::List<Subscriber*>& subscribers, IService& service) {
    if (auto* subscriber = dynamic_cast<Subscriber*>(&service)) subscribers.Add(subscriber);
}

template <class Subscriber>
void RemoveFrom(engine::List<Subscriber*>& subscribers, IService& service) {
    if (auto* subscriber = dynamic_cast<Subscriber*>(&service)) subscribers.Remove(subscriber);
}

}  // namespace

bool ServiceManager::AddService(IService& service) {
    if (m_servicesPendingAddition.Contains(&service) || IsRegistered(service)) return false;
    if (m_iterating) {
        m_servicesPendingAddition.Add(&service);
    } else {
        Register(service);
    }
    return true;
}

void ServiceManager::RemoveService(IService& service) {
    if (!m_iterating) {
        Deregister(service);
    } else if (!m_servicesPendingAddition.Remove(&service)) {
        m_servicesPendingRemoval.Add(&service);
    }
}

bool ServiceManager::IsRegistered(IService& service) const {
    const Services* services = m_servicesOfType.Find(typeid(service));
    return services && services->Contains(&service);
}

void ServiceManager::Register(IService& service) {
    AddTo(m_updateServicesInExecutionOrder, service);
    AddTo(m_fixedUpdateServicesInExecutionOrder, service);
    AddTo(m_lateUpdateServicesInExecutionOrder, service);
    AddTo(m_veryLateUpdateServicesInExecutionOrder, service);
    if (auto* subscriber = dynamic_cast<ISecondPrecisionScheduledUpdateSubscriber*>(&service)) {
        m_secondPrecisionScheduledUpdateSubscribersInExecutionOrder.Add({subscriber, subscriber->NextScheduledUpdateTime()});
    }
    if (auto* subscriber = dynamic_cast<IMinutePrecisionScheduledUpdateSubscriber*>(&service)) {
        m_minutePrecisionScheduledUpdateSubscribersInExecutionOrder.Add({subscriber, subscriber->NextScheduledUpdateTime()});
    }
    AddTo(m_appPauseServicesInExecutionOrder, service);
    AddTo(m_appFocusServicesInExecutionOrder, service);
    AddTo(m_appQuitServicesInExecutionOrder, service);
    m_servicesOfType[typeid(service)].Add(&service);
}

void ServiceManager::Deregister(IService& service) {
    Services* services = m_servicesOfType.Find(typeid(service));
    if (!services || !services->Remove(&service)) return;
    if (services->empty()) m_servicesOfType.Remove(typeid(service));

    RemoveFrom(m_updateServicesInExecutionOrder, service);
    RemoveFrom(m_fixedUpdateServicesInExecutionOrder, service);
    RemoveFrom(m_lateUpdateServicesInExecutionOrder, service);
    RemoveFrom(m_veryLateUpdateServicesInExecutionOrder, service);
    RemoveFrom(m_appPauseServicesInExecutionOrder, service);
    RemoveFrom(m_appFocusServicesInExecutionOrder, service);
    RemoveFrom(m_appQuitServicesInExecutionOrder, service);
    const auto isOfService = [&service](const ScheduledUpdatePair& pair) { return dynamic_cast<IService*>(pair.subscriber) == &service; };
    std::erase_if(m_secondPrecisionScheduledUpdateSubscribersInExecutionOrder, isOfService);
    std::erase_if(m_minutePrecisionScheduledUpdateSubscribersInExecutionOrder, isOfService);
}

void ServiceManager::ApplyPendingChanges() {
    if (m_iterating) return;
    for (IService* service : std::exchange(m_servicesPendingRemoval, {})) Deregister(*service);
    for (IService* service : std::exchange(m_servicesPendingAddition, {})) Register(*service);
}

IService* ServiceManager::First(const Services& services, const char* operation, const std::type_info& asked) {
    if (services.Count() > 1) {
        foundation::LogUtils::WarningLog(fmt::format("{} used for type {} and more than 1 exists ({}. Returning first registered service.",
                                                     operation, engine::FullTypeName(asked), services.Count()));
    }
    return services.front();
}

template <class Subscriber>
void ServiceManager::CallEach(const engine::List<Subscriber*>& subscribers, void (Subscriber::*call)()) {
    ++m_iterating;
    for (Subscriber* subscriber : subscribers) engine::Guarded(typeid(*subscriber), [&] { (subscriber->*call)(); });
    --m_iterating;
    ApplyPendingChanges();
}

void ServiceManager::UpdateServices() { CallEach(m_updateServicesInExecutionOrder, &IUpdateSubscriber::Update); }
void ServiceManager::FixedUpdateServices() { CallEach(m_fixedUpdateServicesInExecutionOrder, &IFixedUpdateSubscriber::FixedUpdate); }
void ServiceManager::LateUpdateServices() { CallEach(m_lateUpdateServicesInExecutionOrder, &ILateUpdateSubscriber::LateUpdate); }
void ServiceManager::VeryLateUpdateServices() {
    CallEach(m_veryLateUpdateServicesInExecutionOrder, &IVeryLateUpdateSubscriber::VeryLateUpdate);
}
void ServiceManager::AppPausedServices() { CallEach(m_appPauseServicesInExecutionOrder, &IAppPauseSubscriber::AppPaused); }
void ServiceManager::AppResumedServices() { CallEach(m_appPauseServicesInExecutionOrder, &IAppPauseSubscriber::AppResumed); }
void ServiceManager::AppLostFocusServices() { CallEach(m_appFocusServicesInExecutionOrder, &IAppFocusSubscriber::AppLostFocus); }
void ServiceManager::AppGainedFocusServices() { CallEach(m_appFocusServicesInExecutionOrder, &IAppFocusSubscriber::AppGainedFocus); }
void ServiceManager::AppQuitServices() { CallEach(m_appQuitServicesInExecutionOrder, &IAppQuitSubscriber::AppQuit); }

void ServiceManager::CheckScheduledUpdateServices(engine::DateTime now) {
    const engine::CalendarDate present = now.Calendar();
    const engine::CalendarDate last = m_lastScheduleCheckTime.Calendar();
    if (present.second == last.second) return;

    m_lastScheduleCheckTime = now;
    ++m_iterating;
    Walk(m_secondPrecisionScheduledUpdateSubscribersInExecutionOrder, now);
    if (present.minute != last.minute) Walk(m_minutePrecisionScheduledUpdateSubscribersInExecutionOrder, now);
    --m_iterating;
    ApplyPendingChanges();
}

void ServiceManager::Walk(Schedule& schedule, engine::DateTime now) {
    for (ScheduledUpdatePair& pair : schedule) {
        if (pair.next > now) continue;
        engine::Guarded(typeid(*pair.subscriber), [&] { pair.subscriber->ScheduledUpdate(now); });
        engine::Guarded(typeid(*pair.subscriber), [&] { pair.next = pair.subscriber->NextScheduledUpdateTime(); });
    }
}

}  // namespace framework
