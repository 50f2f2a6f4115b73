#include "kit/haptics/haptics_debug_page.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace haptics {

static const engine::Registered<HapticsDebugPage> s_hapticsDebugPage;

void HapticsDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("PlayHapticEffect", &HapticsDebugPage::PlayHapticEffect);
}

void HapticsDebugPage::PlayHapticEffect(HapticEffectType effect) {
    constexpr std::uint16_t k_priority = 255;
    foundation::ServiceManager::Get<HapticFeedbackService>()->QueueHapticEffect(effect, k_priority, 0);
}

}  // namespace haptics
