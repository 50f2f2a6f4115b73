#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "kit/foundation/service_manager.h"

namespace haptics {

enum class HapticEffectType { Selection, ImpactLight, ImpactMedium, ImpactHard };

// The device's vibrator.
class IHapticsPluginAdapter {
public:
    virtual ~IHapticsPluginAdapter() = default;
    // Plays an effect. `onFinished` is called on the main thread.
    virtual void Play(HapticEffectType effect, std::function<void()> onFinished) = 0;
    virtual bool VibrationSupported() const = 0;
    virtual bool VibrationEnabledInSystemSettings() const = 0;
};

// Stands in on a device that can't vibrate.
class DisabledHapticsAdapter : public IHapticsPluginAdapter {
public:
    void Play(HapticEffectType, std::function<void()>) override {}
    bool VibrationSupported() const override { return false; }
    bool VibrationEnabledInSystemSettings() const override { return false; }
};

// Lets the device tick and thump in the player's hand. Effects wait in a short queue; each frame plays those that are due,
// the most important first, as many at a time as the settings allow. Off until somebody switches it on.
class HapticFeedbackService : public foundation::IService {
public:
    HapticFeedbackService(IHapticsPluginAdapter& plugin, int maxNumberConcurrentEffects, int bufferLimit);

    bool Supported() const { return m_plugin.VibrationSupported(); }
    bool Enabled() const { return m_enabled; }
    // Switches the effects on or off. While off, new ones are dropped and those in the queue wait.
    void SetEnabled(bool enabled);
    engine::Listeners<bool> OnEnabledChanged;

    bool HasCapacity() const { return m_numCurrentlyPlaying < m_maxNumberConcurrentEffects; }
    // Adds an effect, which is dropped when no more can play now or the queue is full. `delay` is in seconds.
    void QueueHapticEffect(HapticEffectType effectType, std::uint16_t priority, float delay);

    void HandleUpdate(float deltaTime) override;

private:
    struct HapticPlayback {
        std::uint16_t Priority;
        HapticEffectType EffectType;
        float Delay;
    };

    void Play(HapticEffectType effect);

    IHapticsPluginAdapter& m_plugin;
    const int m_maxNumberConcurrentEffects;
    const int m_frameBufferLimit;
    engine::List<HapticPlayback> m_frameBuffer;  // by ascending priority, equal ones as they came
    int m_numCurrentlyPlaying = 0;
    bool m_enabled = false;
};

}  // namespace haptics
