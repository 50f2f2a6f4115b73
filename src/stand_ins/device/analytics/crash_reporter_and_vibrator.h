#pragma once

#include "engine/base/log.h"
#include "engine/base/ordered.h"
#include "kit/haptics/android_haptics_adapter.h"
#include "services/analytics/crash_logging_service.h"

namespace stand_ins {

// Reports no crashes; only keeps the user's metadata that would go with a report.
class CrashReporter : public analytics::ICrashReporter {
public:
    void SetUserMetadata(const std::string& key, const std::string& value) override { m_metadata.Set(key, value); }
    std::string GetUserMetadata(const std::string& key) const override { return m_metadata.Contains(key) ? m_metadata.At(key) : ""; }

private:
    engine::OrderedMap<std::string, std::string> m_metadata;
};

// Counts the effects that the player would have felt, and tells of them in the log.
class Vibrator : public haptics::IVibrationPlugin {
public:
    engine::OrderedMap<std::string, int> calls;  // how often each of the plug-in's methods was called

    void Call(const std::string& method, std::int64_t) override {
        ++calls[method];
        constexpr std::string_view k_vibrateAs = "vibrateAs";
        engine::WriteLog(engine::LogLevel::Info, "[EditorHapticsAdapter] Playing haptic effect: " + method.substr(k_vibrateAs.size()));
    }
    bool HasVibrator() const override { return true; }
    int SystemSetting(const std::string&) const override { return 1; }
};

}  // namespace stand_ins
