#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/foundation/utils/general_pool.h"
#include "kit/framework/services/service.h"

namespace engine {
class ParticleSystem;
class Template;
}  // namespace engine

namespace presentation {

struct CustomParticleData;

// A particle system that is lent out to show one effect after the other. Idle ones rest in their channel's container.
class ParticlesPoolItem : public foundation::GeneralPoolItem {
public:
    void Setup(engine::SceneObject& object, engine::SceneObject& container);

    engine::SceneObject& Object() const { return *m_object; }
    engine::ParticleSystem& System() const { return *m_particleSystem; }

    // Puts the effect at the place and in the size of another object, which it doesn't follow; or at a place of the world in its own size.
    void Place(const engine::SceneObject& at);
    void Place(const glm::vec3& position, const glm::quat& rotation);
    void Play(const CustomParticleData& data);

protected:
    void DerivedOnPooledItemReset() override;

private:
    engine::Ref<engine::SceneObject> m_object;
    engine::Ref<engine::SceneObject> m_defaultContainer;
    engine::Ref<engine::ParticleSystem> m_particleSystem;
};

// Lends particle systems to whoever has an effect to show, by channel: that of the scene, or that of the canvas. Whoever
// took one gives it back with ReturnToPool(). None when all are taken, or without such a channel.
class IParticleService {
public:
    static constexpr std::string_view k_channelDefault = "Empty";
    static constexpr std::string_view k_channelCanvas = "Canvas";

    virtual ~IParticleService() = default;
    // The particle service of the running scene, if it has one.
    static engine::Maybe<IParticleService> OfScene();

    // Plays an effect at the object's place; without an object, in the channel's container.
    virtual engine::Maybe<ParticlesPoolItem> TryRequestParticleEffect(std::string_view channelID,
                                                                      engine::Maybe<const engine::SceneObject> at,
                                                                      const CustomParticleData& data) = 0;
    virtual engine::Maybe<ParticlesPoolItem> TryRequestParticleEffect(std::string_view channelID, const glm::vec3& position,
                                                                      const glm::quat& rotation, const CustomParticleData& data) = 0;
};

// What a scene states about its particle service: how many effects can play at once in each channel, where idle ones rest,
// and what they are made of when a plain particle system isn't enough.
class ParticleServiceMono : public engine::Component {
public:
    static ParticleServiceMono& Create(engine::SceneObject& parent, int poolSize);

    int PoolSize() const { return m_poolSize; }
    engine::SceneObject& Container() const { return *m_container; }
    const std::shared_ptr<engine::Template>& ParticleTemplate() const { return m_template; }

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::Template> m_template;
    engine::Ref<engine::SceneObject> m_container;
    int m_poolSize = 0;
};

// What a scene states when its service has a second channel, whose effects belong to the canvas.
class ExtendedParticleServiceMono : public ParticleServiceMono {
public:
    // The container of the second channel, below a UIParticle.
    engine::SceneObject& CanvasParticleContainer() const { return *m_canvasParticleContainer; }
    const std::shared_ptr<engine::Template>& CanvasParticleTemplate() const { return m_canvasParticleTemplate; }

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::Template> m_canvasParticleTemplate;
    engine::Ref<engine::SceneObject> m_canvasParticleContainer;
};

// A scene's particle service. All its particle systems are made with it.
class ParticleService : public engine::Living, public framework::IService, public IParticleService {
public:
    explicit ParticleService(const ParticleServiceMono& mono);

    // Adds a channel; one that is there already is an error. Without a template its items are plain particle systems.
    void AddChannel(std::string_view channelID, const std::shared_ptr<engine::Template>& original, int poolSize,
                    engine::SceneObject& container);

    engine::Maybe<ParticlesPoolItem> TryRequestParticleEffect(std::string_view channelID, engine::Maybe<const engine::SceneObject> at,
                                                              const CustomParticleData& data) override;
    engine::Maybe<ParticlesPoolItem> TryRequestParticleEffect(std::string_view channelID, const glm::vec3& position,
                                                              const glm::quat& rotation, const CustomParticleData& data) override;
    // Lends a system that is only placed: its user fills it and switches it on.
    engine::Maybe<ParticlesPoolItem> RequestParticleEffect(std::string_view channelID, const engine::SceneObject& at);

    // Ends all effects and forgets the channels.
    void Release();

private:
    using Pool = foundation::GeneralPool<ParticlesPoolItem>;

    engine::Maybe<ParticlesPoolItem> Take(std::string_view channelID);

    engine::OrderedMap<std::string, std::unique_ptr<Pool>> m_channels;
};

class ExtendedParticleService : public ParticleService {
public:
    explicit ExtendedParticleService(const ExtendedParticleServiceMono& mono);
};

}  // namespace presentation
