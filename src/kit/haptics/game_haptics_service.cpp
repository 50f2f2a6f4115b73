/*
 * Connects the player's stored choice with the feedback service. The constructor hands the stored
 * value to that service; later changes go to the service first and then to the preferences.
 * Enabled reads the service, not the stored value.
 */
#include "kit/haptics/game_haptics_service.h"

#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace haptics {

static const engine::Registered<HapticsServiceSettings> s_settings;

static constexpr const char* k_enabledKey = "HapticsEnabled";

void HapticsServiceSettings::Describe(engine::Fields& f) {
    f("MaxNumberConcurrentEffects", MaxNumberConcurrentEffects)("BufferLimit", BufferLimit);
}

GameHapticsService::GameHapticsService(HapticFeedbackService& feedbackService, engine::Preferences& preferences)
    : m_feedbackService(feedbackService), m_preferences(preferences) {
    // On a device without support the stored choice is left unapplied, and the feedback service
    // keeps the state it had.
    if (IsSupported()) m_feedbackService.SetEnabled(GetIsEnabledPlayerPref());
}

bool GameHapticsService::IsSupported() const { return m_feedbackService.Supported(); }

bool GameHapticsService::Enabled() const { return m_feedbackService.Enabled(); }

void GameHapticsService::SetEnabled(bool enabled) {
    m_feedbackService.SetEnabled(enabled);
    m_preferences.Set(k_enabledKey, enabled ? 1 : 0);
    m_preferences.Save();
}

// A missing entry reads as 1, so haptics start enabled; a stored value other than 1 means off.
bool GameHapticsService::GetIsEnabledPlayerPref() const { return m_preferences.GetInt(k_enabledKey, 1) == 1; }

}  // namespace haptics
