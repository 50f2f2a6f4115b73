#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/haptics/haptics_trigger.h"
#include "kit/presentation/audio/audio_triggers.h"
#include "match3/views/bridge/entity_view_mono.h"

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
    engine::Shared<presentation::AudioDictionarySO> m_audioForMessages;
};

// The haptic effects, by the message that they answer.
class HapticDictionarySO : public engine::Asset {
public:
    engine::OrderedMap<std::string, haptics::HapticInstance> Dictionary;

    void Describe(engine::Fields& f) override;
};

// Answers messages to its view with a haptic effect.
class EVMLHapticsTrigger : public haptics::HapticsTrigger, public IEntityViewMessageListener {
public:
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<HapticDictionarySO> m_hapticsForMessages;
};

// Answers messages to its view with a particle effect at its own place.
class EVMLParticleEffectTrigger : public engine::Component, public IEntityViewMessageListener {
public:
    EntityViewMessageResponseEnum ReceiveMessage(std::string_view message) override;

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<presentation::ParticleEffectDictionarySO> m_particleEffectsForMessages;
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
