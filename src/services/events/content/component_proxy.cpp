/*
 * Keeps a table from component class to the function that makes its proxy, and makes proxies from
 * it on demand. The framework's own three are entered first, and later registrations join them.
 * Problems go to the event log and don't throw here.
 */
#include "services/events/content/component_proxy.h"

#include "engine/base/type_name.h"
#include "services/events/content/built_in_proxies.h"
#include "services/events/content/component_models.h"
#include "services/events/event.h"
#include "services/events/event_log.h"

namespace events {

void ComponentProxyFactory::Reset() {
    // Has to come first: registering a class that is still in the table is refused and logged as
    // an error.
    m_proxiesTypes.Clear();
    Register<ComponentCollectableItemsModel, ComponentProxyCollectableItems>();
    Register<ComponentLevelGroupsModel, ComponentProxyLevelGroups>();
    Register<ComponentCriterionModel, ComponentProxyCriteria>();
}

void ComponentProxyFactory::Register(const std::type_info& componentType, ComponentProxyFactoryDelegate create) {
    // The first registration wins, so a framework proxy can't be replaced by registering again.
    if (m_proxiesTypes.TryAdd(componentType, std::move(create))) return;
    EventLog().ErrorFormat("[EventService] ComponentProxy with type '{}' is already registered", engine::SimpleTypeName(componentType));
}

std::unique_ptr<ComponentProxy> ComponentProxyFactory::CreateComponentProxy(const std::type_info& componentType, Event& parentEvent) const {
    const ComponentProxyFactoryDelegate* const create = m_proxiesTypes.Find(componentType);
    // A class without a proxy is an ordinary case, so null is returned without a log entry. Only a
    // registered function that yields null is logged.
    if (!create) return nullptr;
    std::unique_ptr<ComponentProxy> proxy = (*create)(parentEvent);
    if (!proxy) {
        EventLog().ErrorFormat("[EventService] Impossible to create the proxy '{}' for event '{}'.", engine::SimpleTypeName(componentType),
                               parentEvent.Id());
    }
    return proxy;
}

}  // namespace events
