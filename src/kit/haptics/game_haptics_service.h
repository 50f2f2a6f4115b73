#pragma once

#include "engine/assets/asset.h"
#include "kit/framework/services/service.h"

namespace haptics {
class HapticFeedbackService;
}
namespace engine {
class Preferences;
}

namespace haptics {

class HapticsServiceSettings : public engine::Asset {
public:
    int MaxNumberConcurrentEffects = 1;
    int BufferLimit = 0;  // how many effects may wait

    void Describe(engine::Fields& f) override;
};

// The player's switch for haptics, remembered on the device. It is on at first, where the device can vibrate.
class GameHapticsService : public framework::IService {
public:
    GameHapticsService(HapticFeedbackService& feedbackService, engine::Preferences& preferences);

    bool IsSupported() const;
    bool Enabled() const;
    void SetEnabled(bool enabled);

    HapticFeedbackService& FeedbackService() { return m_feedbackService; }

private:
    bool GetIsEnabledPlayerPref() const;

    HapticFeedbackService& m_feedbackService;
    engine::Preferences& m_preferences;
};

}  // namespace haptics
