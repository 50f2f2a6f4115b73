#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "app/bootstrap/outside_world.h"
#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/life.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/services/service_manager.h"

namespace bootstrap {

// What the steps of the composition root build with. All that it makes lives as long as the app, and later steps find it by its
// class. Only the steps see it: a service is handed what it needs.
class Composition {
public:
    Composition(engine::Engine& engine, engine::Life& life, framework::ServiceManager& appServices, const OutsideWorld& outside)
        : m_engine(engine), m_life(life), m_appServices(appServices), m_outside(outside) {}
    ~Composition();

    engine::Engine& Engine() const { return m_engine; }
    const OutsideWorld& Outside() const { return m_outside; }
    framework::ServiceManager& AppServices() const { return m_appServices; }

    // Makes an object that isn't registered as a service. Later steps can find it.
    template <class T, class... Args>
    T& Keep(Args&&... args) {
        return Provide(m_life.New<T>(std::forward<Args>(args)...));
    }
    // Makes one of the app's services. They are called in the order in which they were added.
    template <class T, class... Args>
    T& Add(Args&&... args) {
        return Register(Keep<T>(std::forward<Args>(args)...));
    }
    // Makes one of the backend-facing services of the static registry.
    template <class T, class... Args>
    T& AddCore(Args&&... args) {
        return RegisterCore(Keep<T>(std::forward<Args>(args)...));
    }

    // Adds a service that was made earlier; from here on it has its place in the order of calls.
    template <class T>
    T& Register(T& service) {
        m_appServices.AddService(service);
        return service;
    }
    template <class T>
    T& RegisterCore(T& service) {
        foundation::ServiceManager::Add(service);
        m_coreRemovals.push_back(&foundation::ServiceManager::Remove<T>);
        return service;
    }
    // Lets later steps find an object by the class T, which may be one of its interfaces. Where T has an object already, that one
    // stays.
    template <class T>
    T& Provide(T& object) {
        m_made.try_emplace(typeid(T), const_cast<std::remove_const_t<T>*>(&object));
        return object;
    }

    // The object of class T that an earlier step has made. Asking too early is an error.
    template <class T>
    T& Get() const {
        return *static_cast<T*>(Find(typeid(T)));
    }
    // One of the settings that the app brings along. A missing one is an error.
    template <class T>
    std::shared_ptr<T> Settings(const std::string& path) const {
        auto asset = m_engine.GetAssets().Load<T>(path);
        if (!asset) throw engine::Error("The game can't start without " + path);
        return asset;
    }

private:
    void* Find(const std::type_info& type) const;

    engine::Engine& m_engine;
    engine::Life& m_life;
    framework::ServiceManager& m_appServices;
    const OutsideWorld& m_outside;
    std::unordered_map<std::type_index, void*> m_made;
    std::vector<void (*)()> m_coreRemovals;
};

}  // namespace bootstrap
