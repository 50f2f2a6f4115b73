#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "match3/views/bridge/entity_view.h"

namespace engine {
class ParticleSystem;
class Template;
}  // namespace engine

namespace match3 {

// An effect over the whole board that several may ask for at once.
class ISceneViewEffect {
public:
    virtual ~ISceneViewEffect() = default;
    virtual void AddOwner(const void* owner) = 0;
    virtual void RemoveOwner(const void* owner) = 0;
};

// Darkens the board as long as it has an owner.
class IDarkeningLayer : public ISceneViewEffect {
public:
    virtual void SetAlpha(float alpha) = 0;
    virtual void SetZ(float z) = 0;
    virtual void SetDefaultZ() = 0;
};

// Shakes the board; the shaking ends by itself.
class IScreenshake : public ISceneViewEffect {
public:
    virtual void SetScreenshakeSettings(std::string_view screenshakeType) = 0;
};

// Makes the bursts and sparks that views ask for, and clears away those that have ended. It refuses new ones when too many
// are alive. A clip's call names the effect's template as its asset.
class PFXManager {
public:
    explicit PFXManager(engine::SceneObject& root) : m_root(root) {}

    // Does what the call's text says: "createParticleFX", "createChildParticleFX", "createDetachedParticleFX" or
    // "createChildParticleFXWithPosition"; false for another one.
    bool TryHandleAnimationEvent(const engine::OperationCall& event, engine::SceneObject& invokingObject, const glm::vec3& position);

    // Makes an effect where the parent is now; it goes on when the parent has gone. None without a template, or when refused.
    Maybe<engine::SceneObject> CreateParticleFX(const engine::OperationCall& event, engine::SceneObject& parent);
    Maybe<engine::SceneObject> CreateParticleFX(const std::shared_ptr<engine::Template>& original, const glm::vec3& position);
    // Makes an effect that follows the parent and ends with it.
    Maybe<engine::SceneObject> CreateChildParticleFX(const engine::OperationCall& event, engine::SceneObject& parent);
    void CreateDetachedParticleFX(const engine::OperationCall& event, engine::SceneObject& source);
    void CreateChildParticleFXWithPosition(const engine::OperationCall& event, engine::SceneObject& parent, const glm::vec3& position);

    void Update();
    int ActiveParticlesCount() const { return m_activeParticlesCount; }

private:
    static constexpr int k_maxParticleNumber = 1000;  // counts particle systems, not particles

    struct Effect {
        engine::Ref<engine::SceneObject> object;
        std::vector<engine::Ref<engine::ParticleSystem>> systems;

        bool IsAlive() const;
    };

    // Keeps track of a new effect. Where it would be too much, the effect is destroyed at once, and the result is false.
    bool Register(engine::SceneObject& effect);

    engine::SceneObject& m_root;
    std::vector<Effect> m_effects;
    int m_activeParticlesCount = 0;
};

// What all views of a match share: particle effects, the layers they stand in, and, where the scene has them, the
// darkening behind large specials and the shaking of the board.
class MatchGameSceneEffectsMono : public engine::Component, public IMatchGameSceneEffects, public engine::IUpdated {
public:
    ~MatchGameSceneEffectsMono() override;

    PFXManager& PfxManager() { return *m_pfxManager; }

    // Sets the layers, before any view is made.
    void SetViewLayerProvider(std::unique_ptr<IViewLayerProvider> provider) { m_viewLayerProvider = std::move(provider); }
    Maybe<IViewLayerProvider> ViewLayerProvider() const { return m_viewLayerProvider.get(); }
    void SetupEffects(engine::Ref<IDarkeningLayer> darkeningLayer, engine::Ref<IScreenshake> screenshakeEffect);

    void InvokeDarkeningLayerEffect(const void* owner);
    void InvokeDarkeningLayerEffect(const void* owner, float z) override;
    void CompleteDarkeningLayerEffect(const void* owner) override;
    void InvokeScreenshakeEffect(std::string_view screenshakeType);

    void OnUpdate() override { m_pfxManager->Update(); }

protected:
    void OnCreated() override;

private:
    std::unique_ptr<PFXManager> m_pfxManager;
    std::unique_ptr<IViewLayerProvider> m_viewLayerProvider;
    engine::Ref<IDarkeningLayer> m_darkeningLayer;
    engine::Ref<IScreenshake> m_screenshakeEffect;
};

}  // namespace match3
