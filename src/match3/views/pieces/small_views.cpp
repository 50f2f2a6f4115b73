/*
 * Small components for the scene objects of views, for the most part independent of each other.
 * Their Describe methods hand the engine stored fields and callable methods under fixed names, and
 * clips reach the methods that way. The sprite swapper alone builds on another type here: it asks
 * the identifiers for their renderers and remembers the chosen one, so a clip chooses a renderer
 * first and then sets the sprite or material.
 */
#include "match3/views/pieces/small_views.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/label.h"
#include "kit/profiling/app_memory_usage.h"
#include "match3/core/grid/board_space.h"

namespace match3 {

static const engine::Registered<TextViewDriverMono> s_text;
static const engine::Registered<SpriteRendererIdentifier> s_identifier;
static const engine::Registered<AnimationSpriteSwapperMono> s_swapper;
static const engine::Registered<ContainerDispensePositionProvider> s_dispensePositions;
static const engine::Registered<RippleEffect> s_ripple;
static const engine::Registered<SettingMemoryWidgetButton> s_memoryButton;

void TextViewDriverMono::Describe(engine::Fields& f) { f("Text", m_text); }

void TextViewDriverMono::UpdateText(const std::string& text) {
    // The search runs only while no label is known, and its result is kept for later calls. When
    // it finds none, the text is dropped and the next call searches again.
    if (!m_text) m_text = Object().FindInChildren<engine::Label>().Get();
    if (m_text) m_text->SetText(text);
}

void SpriteRendererIdentifier::Describe(engine::Fields& f) { f("Identifier", m_identifier)("SpriteRenderer", m_spriteRenderer); }

Maybe<engine::SpriteRenderer> SpriteRendererIdentifier::Renderer() const {
    return m_spriteRenderer ? m_spriteRenderer.Get() : Object().Find<engine::SpriteRenderer>();
}

void AnimationSpriteSwapperMono::Describe(engine::Fields& f) {
    f("SpriteRendererIdentifiers", m_spriteRendererIdentifiers)("DefaultSpriteRendererIdentifier", m_defaultSpriteRendererIdentifier);
    f("SetSpriteRendererByIdentifier", &AnimationSpriteSwapperMono::SetSpriteRendererByIdentifier);
    f("SetSprite", &AnimationSpriteSwapperMono::SetSprite)("SetMaterial", &AnimationSpriteSwapperMono::SetMaterial);
}

void AnimationSpriteSwapperMono::SetSpriteRendererByIdentifier(const std::string& identifier) {
    // The loop doesn't stop at a match, so of two entries with the same identifier the later one
    // wins. An unknown identifier leaves the earlier choice in place.
    for (const auto& known : m_spriteRendererIdentifiers) {
        if (known && known->Identifier() == identifier) m_currentSpriteRenderer = known->Renderer().Get();
    }
}

Maybe<engine::SpriteRenderer> AnimationSpriteSwapperMono::Current() {
    // The default steps in only while nothing is chosen, and then counts as the choice itself
    // until another identifier is set.
    if (!m_currentSpriteRenderer && m_defaultSpriteRendererIdentifier) {
        m_currentSpriteRenderer = m_defaultSpriteRendererIdentifier->Renderer().Get();
    }
    return m_currentSpriteRenderer.Get();
}

void AnimationSpriteSwapperMono::SetSprite(const std::shared_ptr<engine::Sprite>& sprite) {
    if (const auto renderer = Current()) renderer->SetSprite(sprite);
}

void AnimationSpriteSwapperMono::SetMaterial(const std::shared_ptr<engine::Material>& material) {
    if (const auto renderer = Current()) renderer->SetSharedMaterial(material);
}

void ContainerDispensePositionProvider::Describe(engine::Fields& f) { f("OrderedRemovableContents", m_orderedRemovableContents); }

NumberVector2 ContainerDispensePositionProvider::GetNext() {
    const bool hasContents = m_next < m_orderedRemovableContents.size();
    // The index moves on only while contents are left, so it stops at their number. With two
    // contents, the first two calls give their places, and the third and later ones the
    // container's own.
    const engine::SceneObject& source = hasContents ? *m_orderedRemovableContents[m_next++] : Object();
    // An entity's place is its cell's corner, that of a picture its middle.
    return SceneToBoard(source.Position());
}

void RippleEffect::Describe(engine::Fields& f) { f("FinishEffect", &RippleEffect::FinishEffect); }

void RippleEffect::FinishEffect() { Object().Destroy(); }

void SettingMemoryWidgetButton::Describe(engine::Fields& f) {
    f("Widget", m_widget)("OnButtonPressed", &SettingMemoryWidgetButton::OnButtonPressed);
}

void SettingMemoryWidgetButton::OnButtonPressed() {
    // The memory is measured at each press, even at the one that hides the label; this class
    // doesn't refresh the text in between.
    m_widget->SetText(profiling::AppMemoryUsage::CaptureAppMemoryUsage().ToString());
    engine::SceneObject& widget = m_widget->Object();
    widget.SetActive(!widget.IsActive());
}

}  // namespace match3
