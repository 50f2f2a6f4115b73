/*
 * Turns messages to a view into sounds, haptic effects and particles. Each of the three listeners
 * looks the message up in a dictionary asset, plays the entry it finds and answers Responded, or
 * answers Ignored when the asset or the entry is missing. None of them consumes a message, so they
 * don't keep it from listeners that are asked later. The fourth component is no listener: it sends
 * a list of animations to one state when a clip calls it.
 */
#include "match3/views/bridge/message_listeners.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/audio/audio_data.h"
#include "kit/presentation/particles/particle_effect_dictionary.h"
#include "match3/views/bridge/scene_effects.h"

namespace match3 {

// Nothing refers to these objects by name: constructing them at startup is what makes the types
// known to the registry.
static const engine::Registered<EVMLAudioTrigger> s_audioTrigger;
static const engine::Registered<HapticDictionarySO> s_haptics;
static const engine::Registered<EVMLHapticsTrigger> s_messageHapticsTrigger;
static const engine::Registered<EVMLParticleEffectTrigger> s_particleEffectTrigger;
static const engine::Registered<EntityChildAnimationTrigger> s_childAnimationTrigger;

void EVMLAudioTrigger::Describe(engine::Fields& f) {
    // This override replaces the base's, so the base's own fields are listed only through this
    // call.
    AudioTrigger::Describe(f);
    f("AudioForMessages", m_audioForMessages);
}

EntityViewMessageResponseEnum EVMLAudioTrigger::ReceiveMessage(std::string_view message) {
    const auto* sound = m_audioForMessages ? m_audioForMessages->Dictionary().Find(message) : nullptr;
    if (!sound) return EntityViewMessageResponseEnum::Ignored;
    PlaySfxWithData(*sound);
    return EntityViewMessageResponseEnum::Responded;
}

void HapticDictionarySO::Describe(engine::Fields& f) { f("Dictionary", Dictionary); }

void EVMLHapticsTrigger::Describe(engine::Fields& f) {
    HapticsTrigger::Describe(f);
    f("HapticsForMessages", m_hapticsForMessages);
}

EntityViewMessageResponseEnum EVMLHapticsTrigger::ReceiveMessage(std::string_view message) {
    const auto* effect = m_hapticsForMessages ? m_hapticsForMessages->Dictionary.Find(message) : nullptr;
    if (!effect) return EntityViewMessageResponseEnum::Ignored;
    Queue(*effect);
    return EntityViewMessageResponseEnum::Responded;
}

void EVMLParticleEffectTrigger::Describe(engine::Fields& f) {
    f("ParticleEffectsForMessages", m_particleEffectsForMessages)("EntityViewMono", m_entityViewMono);
}

EntityViewMessageResponseEnum EVMLParticleEffectTrigger::ReceiveMessage(std::string_view message) {
    const auto* effect = m_particleEffectsForMessages ? m_particleEffectsForMessages->Dictionary().Find(message) : nullptr;
    if (!effect) return EntityViewMessageResponseEnum::Ignored;
    const Maybe<MatchGameSceneEffectsMono> effects = m_entityViewMono ? m_entityViewMono->SceneEffects() : nullptr;
    if (effects) effects->PfxManager().CreateParticleFX(*effect, Object().Position());
    // A known message counts as answered even when no view is set or the view has no scene
    // effects, and so no particles appear.
    return EntityViewMessageResponseEnum::Responded;
}

void EntityChildAnimationTrigger::Describe(engine::Fields& f) {
    f("ChildAnimations", m_childAnimations);
    // The quoted name is how a call from the data finds the method, so the two have to agree.
    f("TriggerAnimationOnChildren", &EntityChildAnimationTrigger::TriggerAnimationOnChildren);
}

void EntityChildAnimationTrigger::TriggerAnimationOnChildren(std::string_view animation) {
    for (const auto& child : m_childAnimations) {
        if (child) child->GoToState(animation);
    }
}

}  // namespace match3
