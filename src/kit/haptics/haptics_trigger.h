#pragma once

#include <cstdint>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace haptics {

enum class HapticEffectType;
class GameHapticsService;

// A short effect of the device's vibrator.
struct HapticInstance {
    HapticEffectType Type{};
    std::uint16_t Priority = 0;  // higher ones come first
    float Delay = 0;             // seconds

    void Describe(engine::Fields& f);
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
    // Plays the effect. Nothing is felt in a scene that runs without the game's services.
    void Queue(const HapticInstance& effect);

private:
    engine::Maybe<GameHapticsService> m_hapticsService;  // looked up when first needed
};

}  // namespace haptics
