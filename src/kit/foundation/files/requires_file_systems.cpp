/*
 * Registers the component during static initialisation and passes two file systems to an object
 * that carries it. The component refers to the caller's file systems and makes no copy of them.
 */
#include "kit/foundation/files/requires_file_systems.h"

#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace foundation {

namespace {

const engine::Registered<RequiresFileSystems> s_component;

}  // namespace

void RequiresFileSystems::SetRequiredFileSystems(engine::SceneObject& object, IFileSystem& unencrypted, IFileSystem& encrypted) {
    const engine::Maybe<RequiresFileSystems> target = object.Find<RequiresFileSystems>();
    if (!target) return;
    target->m_unencrypted = unencrypted;
    target->m_encrypted = encrypted;
}

}  // namespace foundation
