#include "kit/foundation/service_manager.h"

namespace foundation {

engine::OrderedMap<std::type_index, IService*>& ServiceManager::Services() {
    static engine::OrderedMap<std::type_index, IService*> s_services;
    return s_services;
}

void ServiceManager::Update(float dt) {
    // Goes over a copy, as a service may add or remove others.
    const std::vector services(Services().begin(), Services().end());
    for (const auto& [type, service] : services) {
        if (Services().Contains(type)) engine::Guarded(typeid(*service), [&] { service->HandleUpdate(dt); });
    }
}

}  // namespace foundation
