#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/audio/audio_triggers.h"
#include "match3/views/bridge/entity_view_mono.h"

namespace haptics {
enum class HapticEffectType;
}
namespace haptics {
class GameHapticsService;
}
namespace presentation {
class AudioDictionarySO;
class ParticleEffectDictionarySO;
}  // namespace presentation

namespace match3 {

// Answers messages to its view with a sound.
class EVMLAudioTrigger : public presentation::AudioTrigger, public IEntityViewMessageListener {
public:
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<presentation::AudioDictionarySO> m_audioForMessages;
};

// A short effect of the device's vibrator.
struct HapticInstance {
    haptics::HapticEffectType Type{};
    std::uint16_t Priority = 0;  // higher ones come first
    float Delay = 0;             // seconds

    void Describe(engine::Fields& f);
};

// Haptic effects by the message that they answer.
class HapticDictionarySO : public engine::Asset {
public:
    engine::OrderedMap<std::string, HapticInstance> Dictionary;

    void Describe(engine::Fields& f) override;
};

// Lets buttons and clips play haptic effects.
class HapticsTrigger : public engine::Component {
public:
    void PlaySelectionHaptics(std::uint16_t priority);
    void PlaySelectionImpactLight(std::uint16_t priority);
    void PlaySelectionImpactMedium(std::uint16_t priority);
    void PlaySelectionImpactHard(std::uint16_t priority);

    void Describe(engine::Fields& f) override;

protected:
    // Nothing is felt in a scene that runs without the game's services.
    void Queue(const HapticInstance& effect);

private:
    Maybe<haptics::GameHapticsService> m_hapticsService;  // looked up when first needed
};

// Answers messages to its view with a haptic effect.
class EVMLHapticsTrigger : public HapticsTrigger, public IEntityViewMessageListener {
public:
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<HapticDictionarySO> m_hapticsForMessages;
};

// Answers messages to its view with a particle effect at its own place.
class EVMLParticleEffectTrigger : public engine::Component, public IEntityViewMessageListener {
public:
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<presentation::ParticleEffectDictionarySO> m_particleEffectsForMessages;
    engine::Ref<EntityViewMono> m_entityViewMono;
};

// Lets a clip of the view send animations of parts of it to a state.
class EntityChildAnimationTrigger : public engine::Component {
public:
    void TriggerAnimationOnChildren(std::string_view animation);

    void Describe(engine::Fields& f) override;

private:
    std::vector<engine::Ref<presentation::AnimationFSMMono>> m_childAnimations;
};

}  // namespace match3
