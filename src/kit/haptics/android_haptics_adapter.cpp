/*
 * Starts vibrations through the plug-in and reports their end from a timer. Each effect thus holds
 * its place among the running ones for 100 milliseconds, whatever the phone really does.
 */
#include "kit/haptics/android_haptics_adapter.h"

#include "engine/base/enum_names.h"
#include "engine/base/waits.h"

namespace haptics {

void AndroidHapticsAdapter::Play(HapticEffectType effect, std::function<void()> onFinished) {
    Finish(std::move(onFinished));  // reports the end of every effect, also of one that the phone refuses
    // Values outside the enum's range reach no plug-in method, yet their end is still reported.
    if (effect >= HapticEffectType::Selection && effect <= HapticEffectType::ImpactHard) {
        m_plugin.Call("vibrateAs" + engine::EnumName(effect), k_oneShotMilliseconds);
    }
}

engine::Task<> AndroidHapticsAdapter::Finish(std::function<void()> onFinished) {
    co_await engine::Delay(m_clock, engine::TimeSpan::Milliseconds(k_oneShotMilliseconds));
    onFinished();
}

bool AndroidHapticsAdapter::VibrationEnabledInSystemSettings() const {
    // Stays true when the setting can't be read, so an unreadable setting counts as enabled.
    bool isEnabled = true;
    engine::Guarded(typeid(*this), [&] { isEnabled = m_plugin.SystemSetting("haptic_feedback_enabled") == 1; });
    return isEnabled;
}

}  // namespace haptics
