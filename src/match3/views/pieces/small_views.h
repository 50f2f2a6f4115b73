#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/views/bridge/entity_view_mono.h"

namespace engine {
class Label;
class Material;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace match3 {

// Shows a view's text on a label: on its own object, or the first below it.
class TextViewDriverMono : public engine::Component, public IEntityViewTextOutput {
public:
    void UpdateText(const std::string& text) override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_text;
};

// Names a sprite renderer for clips.
class SpriteRendererIdentifier : public engine::Component {
public:
    const std::string& Identifier() const { return m_identifier; }
    // The renderer; the one of the same object when none is named.
    Maybe<engine::SpriteRenderer> Renderer() const;

    void Describe(engine::Fields& f) override;

private:
    std::string m_identifier;
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;
};

// Lets clips choose one of several renderers and give it another sprite or material.
class AnimationSpriteSwapperMono : public engine::Component {
public:
    void SetSpriteRendererByIdentifier(const std::string& identifier);
    void SetSprite(const std::shared_ptr<engine::Sprite>& sprite);
    void SetMaterial(const std::shared_ptr<engine::Material>& material);

    void Describe(engine::Fields& f) override;

private:
    Maybe<engine::SpriteRenderer> Current();

    std::vector<engine::Ref<SpriteRendererIdentifier>> m_spriteRendererIdentifiers;
    engine::Ref<SpriteRendererIdentifier> m_defaultSpriteRendererIdentifier;
    engine::Ref<engine::SpriteRenderer> m_currentSpriteRenderer;
};

// Says from where a container lets its contents out. A component of the container's view.
class IContainerDispensePositionProvider {
public:
    virtual ~IContainerDispensePositionProvider() = default;
    virtual NumberVector2 GetNext() = 0;
};

// Lets things out from each of the pictured contents in turn, and in the end from the container itself.
class ContainerDispensePositionProvider : public engine::Component, public IContainerDispensePositionProvider {
public:
    NumberVector2 GetNext() override;
    void Describe(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_orderedRemovableContents;
    std::size_t m_next = 0;
};

// Destroys its own object when a clip calls FinishEffect.
class RippleEffect : public engine::Component {
public:
    void FinishEffect();
    void Describe(engine::Fields& f) override;
};

// Shows how much memory the game takes; pressed again, hides it.
class SettingMemoryWidgetButton : public engine::Component {
public:
    void OnButtonPressed();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_widget;
};

}  // namespace match3
