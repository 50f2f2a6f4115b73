#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Material;
class SpriteRenderer;
}  // namespace engine

namespace presentation {

class AnimationFSMMono;

// Gives a group of pictures another surface by name.
class MaterialModifierMono : public engine::Component {
public:
    // Changes the surface; nothing happens for an unknown name.
    void ChangeMaterial(std::string_view key);
    void Describe(engine::Fields& f) override;

private:
    engine::OrderedMap<std::string, std::shared_ptr<engine::Material>> m_materials;
    engine::List<engine::Ref<engine::SpriteRenderer>> m_renderers;
};

// A token looks special while it appears, and ordinary from the end of that animation on.
class TokenMaterialModifierMono : public MaterialModifierMono {
public:
    void SwapToSpawnMaterial() { ChangeMaterial("SpawnMaterial"); }
    void SwapToDefaultMaterial() { ChangeMaterial("DefaultMaterial"); }
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnStateChanged(const std::string& oldState, const std::string& newState);

    std::string m_spawnStateAnimName;
    engine::Ref<AnimationFSMMono> m_animator;
};

}  // namespace presentation
