#pragma once

#include <type_traits>
#include <typeindex>
#include <typeinfo>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace foundation {

// A backend-facing service, called once a frame with the frame's seconds.
class IService {
public:
    virtual ~IService() = 0;
    virtual void HandleUpdate(float) {}
};
inline IService::~IService() = default;

// The one registry of the backend-facing services, whichever scene runs. A service is found under the class that Add
// names, not under its own; whoever adds a service keeps it alive until Remove or Reset.
class ServiceManager {
public:
    // Adds a service under the class T. The first service of a class stays; nothing is added under an interface.
    template <class T>
    static void Add(T& service) {
        if constexpr (!std::is_abstract_v<T>) Services().TryAdd(typeid(T), &service);
    }

    // The service of that class; none when nothing was added as a T.
    template <class T>
    static engine::Maybe<T> Get() {
        IService* const* found = Services().Find(typeid(T));
        return found ? static_cast<T*>(*found) : nullptr;
    }

    template <class T>
    static void Remove() {
        Services().Remove(typeid(T));
    }

    // Calls the services in the order of their registration; one that throws is logged, and the next is called.
    static void Update(float dt);
    static void Reset() { Services().Clear(); }

private:
    static engine::OrderedMap<std::type_index, IService*>& Services();
};

}  // namespace foundation
