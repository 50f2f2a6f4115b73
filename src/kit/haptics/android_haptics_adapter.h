#pragma once

#include "engine/base/task.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace engine {
class IDeviceClock;
}

namespace haptics {

// The app's native plug-in, and what the phone says of its vibrator.
class IVibrationPlugin {
public:
    virtual ~IVibrationPlugin() = default;
    virtual void Call(const std::string& method, std::int64_t milliseconds) = 0;
    virtual bool HasVibrator() const = 0;
    // A setting of the phone; throws when it can't be read.
    virtual int SystemSetting(const std::string& name) const = 0;
};

// Plays effects on the phone. The plug-in doesn't say when it has finished, so every effect counts as lasting the same short time.
class AndroidHapticsAdapter : public engine::Living, public IHapticsPluginAdapter {
public:
    AndroidHapticsAdapter(IVibrationPlugin& plugin, const engine::IDeviceClock& clock) : m_plugin(plugin), m_clock(clock) {}

    void Play(HapticEffectType effect, std::function<void()> onFinished) override;
    bool VibrationSupported() const override { return m_plugin.HasVibrator(); }
    bool VibrationEnabledInSystemSettings() const override;

private:
    static constexpr std::int64_t k_oneShotMilliseconds = 100;

    engine::Task<> Finish(std::function<void()> onFinished);

    IVibrationPlugin& m_plugin;
    const engine::IDeviceClock& m_clock;
};

}  // namespace haptics
