/*
 * Offers a debug action that queues a chosen effect and shows a note on the stage. The note is
 * chosen from the service's support and enabled state, not from whether the queue took the effect.
 */
#include "kit/haptics/haptics_debug_page.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "kit/debug/menu_note.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace haptics {

static const engine::Registered<HapticsDebugPage> s_hapticsDebugPage;

void HapticsDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("PlayHapticEffect", &HapticsDebugPage::PlayHapticEffect);
}

void HapticsDebugPage::PlayHapticEffect(HapticEffectType effect) {
    constexpr std::uint16_t k_priority = 255;
    HapticFeedbackService& service = *foundation::ServiceManager::Get<HapticFeedbackService>();
    // With no delay the effect is due at the next update that reaches it. Queued effects with a
    // priority above 255 still go first.
    service.QueueHapticEffect(effect, k_priority, 0);
    debug::MenuNote::Show(Object().GetStage(), !service.Supported() ? "This device has no vibrator."
                                               : !service.Enabled() ? "Vibration is switched off in the game's settings."
                                                                    : "The vibrator plays: " + engine::EnumName(effect));
}

}  // namespace haptics
