#pragma once

#include <typeindex>
#include <typeinfo>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace framework {

// The services of the app or of one scene, in the order in which they were added. Its root passes each event of the
// engine on to those who want it, in that order. One that throws is logged, and the next is called.
//
// Services added or removed meanwhile come and go when the event has been passed to all, removals first.
class ServiceManager {
public:
    // Adds a service; false when it is here already.
    bool AddService(IService& service);
    void RemoveService(IService& service);

    // The first service of exactly this class.
    template <class T>
    engine::Maybe<T> GetService() const {
        const Services* services = m_servicesOfType.Find(typeid(T));
        return services ? static_cast<T*>(First(*services, "GetService", typeid(T))) : nullptr;
    }
    template <class T>
    engine::List<T*> GetServices() const {
        engine::List<T*> found;
        if (const Services* services = m_servicesOfType.Find(typeid(T))) {
            for (IService* service : *services) found.Add(static_cast<T*>(service));
        }
        return found;
    }

    // The first service that is a T or implements it.
    template <class T>
    engine::Maybe<T> GetServiceImplementing() const {
        for (const auto& [type, services] : m_servicesOfType) {
            if (!dynamic_cast<T*>(services.front())) continue;
            return dynamic_cast<T*>(First(services, "GetServiceImplementing", typeid(T)));
        }
        return {};
    }
    template <class T>
    engine::List<T*> GetServicesImplementing() const {
        engine::List<T*> found;
        for (const auto& [type, services] : m_servicesOfType) {
            for (IService* service : services) {
                if (T* wanted = dynamic_cast<T*>(service)) found.Add(wanted);
            }
        }
        return found;
    }

    void UpdateServices();
    void FixedUpdateServices();
    void LateUpdateServices();
    void VeryLateUpdateServices();
    void AppPausedServices();
    void AppResumedServices();
    void AppLostFocusServices();
    void AppGainedFocusServices();
    void AppQuitServices();

    // Calls the scheduled services whose time has come, at most once in each second or minute of the clock.
    void CheckScheduledUpdateServices(engine::DateTime now);

private:
    using Services = engine::List<IService*>;

    struct ScheduledUpdatePair {
        IScheduledUpdateSubscriber* subscriber;
        engine::DateTime next;
    };
    using Schedule = engine::List<ScheduledUpdatePair>;

    static IService* First(const Services& services, const char* operation, const std::type_info& asked);

    bool IsRegistered(IService& service) const;
    void Register(IService& service);
    void Deregister(IService& service);
    void ApplyPendingChanges();

    template <class Subscriber>
    void CallEach(const engine::List<Subscriber*>& subscribers, void (Subscriber::*call)());
    static void Walk(Schedule& schedule, engine::DateTime now);

    engine::OrderedMap<std::type_index, Services> m_servicesOfType;
    engine::List<IUpdateSubscriber*> m_updateServicesInExecutionOrder;
    engine::List<IFixedUpdateSubscriber*> m_fixedUpdateServicesInExecutionOrder;
    engine::List<ILateUpdateSubscriber*> m_lateUpdateServicesInExecutionOrder;
    engine::List<IVeryLateUpdateSubscriber*> m_veryLateUpdateServicesInExecutionOrder;
    engine::List<IAppPauseSubscriber*> m_appPauseServicesInExecutionOrder;
    engine::List<IAppFocusSubscriber*> m_appFocusServicesInExecutionOrder;
    engine::List<IAppQuitSubscriber*> m_appQuitServicesInExecutionOrder;
    Schedule m_secondPrecisionScheduledUpdateSubscribersInExecutionOrder;
    Schedule m_minutePrecisionScheduledUpdateSubscribersInExecutionOrder;
    engine::DateTime m_lastScheduleCheckTime;

    int m_iterating = 0;  // events being passed on: one may arise inside another
    Services m_servicesPendingAddition;
    Services m_servicesPendingRemoval;
};

}  // namespace framework
