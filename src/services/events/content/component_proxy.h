#pragma once

#include <functional>
#include <memory>
#include <typeindex>

#include "engine/base/living.h"
#include "engine/base/ordered.h"

namespace events {

class Event;

// A typed view of all components of one class. Its event makes it anew with every content update, so only the event may keep
// it, and takes it again in OnDataUpdated.
class ComponentProxy : public engine::Living {
public:
    explicit ComponentProxy(Event& parentEvent) : m_parentEvent(parentEvent) {}

    Event& ParentEvent() const { return m_parentEvent; }
    virtual void Release() {}

private:
    Event& m_parentEvent;
};

using ComponentProxyFactoryDelegate = std::function<std::unique_ptr<ComponentProxy>(Event&)>;

// Knows which classes of component have a proxy.
class ComponentProxyFactory {
public:
    ComponentProxyFactory() { Reset(); }

    // Leaves only the framework's own proxies.
    void Reset();
    template <class Component>
    void Register(ComponentProxyFactoryDelegate create) {
        Register(typeid(Component), std::move(create));
    }
    // Registers a proxy that is made of its event alone.
    template <class Component, std::derived_from<ComponentProxy> Proxy>
    void Register() {
        Register<Component>([](Event& event) { return std::make_unique<Proxy>(event); });
    }
    bool IsRegistered(std::type_index componentType) const { return m_proxiesTypes.Contains(componentType); }

    std::unique_ptr<ComponentProxy> CreateComponentProxy(const std::type_info& componentType, Event& parentEvent) const;

private:
    void Register(const std::type_info& componentType, ComponentProxyFactoryDelegate create);

    engine::OrderedMap<std::type_index, ComponentProxyFactoryDelegate> m_proxiesTypes;
};

}  // namespace events
