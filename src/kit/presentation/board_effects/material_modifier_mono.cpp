#include "kit/presentation/board_effects/material_modifier_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace presentation {

static const engine::Registered<MaterialModifierMono> s_materialModifier;
static const engine::Registered<TokenMaterialModifierMono> s_tokenMaterialModifier;

void MaterialModifierMono::Describe(engine::Fields& f) {
    f("Materials", m_materials)("Renderers", m_renderers)("ChangeMaterial", &MaterialModifierMono::ChangeMaterial);
}

void MaterialModifierMono::ChangeMaterial(std::string_view key) {
    const auto* material = m_materials.Find(key);
    if (!material) return;
    for (const auto& renderer : m_renderers) {
        if (renderer) renderer->SetSharedMaterial(*material);
    }
}

void TokenMaterialModifierMono::Describe(engine::Fields& f) {
    MaterialModifierMono::Describe(f);
    f("SpawnStateAnimName", m_spawnStateAnimName)("Animator", m_animator);
    f("SwapToSpawnMaterial", &TokenMaterialModifierMono::SwapToSpawnMaterial);
    f("SwapToDefaultMaterial", &TokenMaterialModifierMono::SwapToDefaultMaterial);
}

void TokenMaterialModifierMono::OnCreated() { m_animator->StateChanged.Add(this, &TokenMaterialModifierMono::OnStateChanged); }

void TokenMaterialModifierMono::OnStateChanged(const std::string& oldState, const std::string&) {
    if (oldState == m_spawnStateAnimName) SwapToDefaultMaterial();
}

}  // namespace presentation
