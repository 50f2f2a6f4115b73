/*
 * Announces an object to the finder under its key while the component is active, and withdraws it
 * afterwards. Both calls are guarded by m_isRegistered, so the overlapping start, enable, disable
 * and destroy events reach the finder once per change.
 */
#include "game/tutorial/highlighting/finder/object_identifier.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "kit/foundation/log_utils.h"

namespace tutorial {

static const engine::Registered<ObjectIdentifier> s_objectIdentifier;
static const engine::Registered<ArrowObjectIdentifier> s_arrowObjectIdentifier;

void ObjectIdentifier::ChangeKey(std::string key) {
    // Must come before the new key is set, since the finder looks the identifier up by its present
    // key.
    DeregisterFromSystem();
    m_key = std::move(key);
    if (IsActiveAndEnabled()) RegisterWithSystem();
}

void ObjectIdentifier::RegisterWithSystem() {
    if (m_isRegistered || m_key.empty()) return;
    if (!m_finder) {
        const auto system = GameHighlightingSystem::Find();
        // The flag stays false here, so the next start or enable tries again.
        if (!system) return foundation::LogUtils::WarningLog("ObjectIdentifier " + Object().Name() + " couldn't register with a system");
        m_finder = system->ObjectFinderSystem();
    }
    // Set before the call, so that a listener that disables the object during it can deregister
    // properly.
    m_isRegistered = true;
    m_finder->OnObjectIdentifierBecomesAvailable(*this);
}

void ObjectIdentifier::DeregisterFromSystem() {
    if (std::exchange(m_isRegistered, false) && m_finder) m_finder->OnObjectIdentifierBecomesUnavailable(*this);
}

void ObjectIdentifier::Describe(engine::Fields& f) { f("Key", m_key); }

void ArrowObjectIdentifier::Describe(engine::Fields& f) {
    ObjectIdentifier::Describe(f);
    f("OverrideDirection", m_overrideDirection, engine::FieldStyle::ByName);
}

}  // namespace tutorial
