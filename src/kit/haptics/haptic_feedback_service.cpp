/*
 * Keeps effects in a sorted queue and passes due ones to the adapter while there is room. Play
 * raises the running count and the adapter's callback lowers it, so room returns only through that
 * callback.
 */
#include "kit/haptics/haptic_feedback_service.h"

#include <algorithm>

namespace haptics {

HapticFeedbackService::HapticFeedbackService(IHapticsPluginAdapter& plugin, int maxNumberConcurrentEffects, int bufferLimit)
    : m_plugin(plugin), m_maxNumberConcurrentEffects(maxNumberConcurrentEffects), m_frameBufferLimit(bufferLimit) {}

void HapticFeedbackService::SetEnabled(bool enabled) {
    if (enabled == m_enabled) return;
    m_enabled = enabled;
    OnEnabledChanged(enabled);
}

void HapticFeedbackService::QueueHapticEffect(HapticEffectType effectType, std::uint16_t priority, float delay) {
    // The queue may exceed its limit by one: the size is compared before the effect is added.
    if (!m_enabled || !HasCapacity() || std::ssize(m_frameBuffer) > m_frameBufferLimit) return;
    // Goes behind entries of equal priority: into 10, 20, 20 a new 20 is put last.
    const auto place = std::ranges::upper_bound(m_frameBuffer, priority, {}, &HapticPlayback::Priority);
    m_frameBuffer.insert(place, {priority, effectType, delay});
}

void HapticFeedbackService::HandleUpdate(float deltaTime) {
    if (!m_enabled) return;
    // Walks from the back, where the highest priority is; erasing an entry then shifts only those
    // already visited.
    for (auto i = std::ssize(m_frameBuffer) - 1; i >= 0; --i) {
        HapticPlayback& next = m_frameBuffer[i];
        next.Delay -= deltaTime;
        if (next.Delay > 0) continue;
        if (!HasCapacity()) return;
        // Copied first, because the erase invalidates the reference.
        const HapticEffectType effect = next.EffectType;
        m_frameBuffer.erase(m_frameBuffer.begin() + i);
        Play(effect);
    }
}

void HapticFeedbackService::Play(HapticEffectType effect) {
    // Counted before the call, so a callback that comes at once still finds its own effect
    // counted.
    ++m_numCurrentlyPlaying;
    m_plugin.Play(effect, [this] { --m_numCurrentlyPlaying; });
}

}  // namespace haptics
