#pragma once

#include "kit/debug/debug_menu_page.h"

namespace haptics {

enum class HapticEffectType;

// Lets testers feel each haptic effect.
class HapticsDebugPage : public debug::DebugMenuPage {
public:
    void PlayHapticEffect(HapticEffectType effect);
    void Describe(engine::Fields& f) override;
};

}  // namespace haptics
