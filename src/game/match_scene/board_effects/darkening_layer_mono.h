#pragma once

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/views/bridge/scene_effects.h"

namespace engine {
class SpriteRenderer;
}

namespace match_scene {

// A translucent sprite over the board that lets a large special stand out. It fades in and out.
class DarkeningLayerMono : public engine::Component, public match3::IDarkeningLayer, public engine::IUpdated {
public:
    void AddOwner(const void* owner) override { m_invokingObjects.Add(owner); }
    void RemoveOwner(const void* owner) override { m_invokingObjects.Remove(owner); }
    // Sets how dark the layer is, as a share of its full darkness.
    void SetAlpha(float alpha) override;
    void SetZ(float z) override;
    void SetDefaultZ() override { SetZ(m_defaultDarkeningLayerZPosition); }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    float m_maxAlpha = 0.5f;
    float m_darkeningLayerFadeTime = 0.5f;  // seconds
    float m_defaultDarkeningLayerZPosition = 5;
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;

    engine::OrderedSet<const void*> m_invokingObjects;
    float m_fade = 0;  // 0 to 1
};

}  // namespace match_scene
