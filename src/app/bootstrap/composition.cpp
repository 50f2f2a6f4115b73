#include "app/bootstrap/composition.h"

#include "engine/base/type_name.h"

namespace bootstrap {

Composition::~Composition() {
    for (const auto remove : m_coreRemovals) remove();
}

void* Composition::Find(const std::type_info& type) const {
    const auto found = m_made.find(type);
    if (found == m_made.end()) throw engine::Error("No earlier step has made a " + engine::FullTypeName(type));
    return found->second;
}

}  // namespace bootstrap
