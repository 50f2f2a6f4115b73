#include "game/match_scene/board_effects/darkening_layer_mono.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite_renderer.h"

namespace match_scene {

static const engine::Registered<DarkeningLayerMono> s_darkeningLayer;

void DarkeningLayerMono::Describe(engine::Fields& f) {
    f("MaxAlpha", m_maxAlpha)("DarkeningLayerFadeTime", m_darkeningLayerFadeTime);
    f("DefaultDarkeningLayerZPosition", m_defaultDarkeningLayerZPosition)("SpriteRenderer", m_spriteRenderer);
}

void DarkeningLayerMono::SetAlpha(float alpha) {
    engine::Colour colour = m_spriteRenderer->GetColour();
    colour.a = m_maxAlpha * alpha;
    m_spriteRenderer->SetColour(colour);
}

void DarkeningLayerMono::SetZ(float z) {
    const glm::vec3 position = Object().Position();
    Object().SetPosition({position.x, position.y, z});
}

void DarkeningLayerMono::OnUpdate() {
    const float target = m_invokingObjects.empty() ? 0 : 1;
    if (m_fade == target && m_spriteRenderer->IsEnabled() == (target > 0)) return;
    const float step = m_darkeningLayerFadeTime > 0 ? GetEngine().Time().Delta() / m_darkeningLayerFadeTime : 1;
    m_fade = target > m_fade ? std::min(m_fade + step, target) : std::max(m_fade - step, target);
    m_spriteRenderer->SetEnabled(m_fade > 0);
    SetAlpha(m_fade);
}

}  // namespace match_scene
