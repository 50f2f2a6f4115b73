/*
 * Turns calls from scene content into queued haptic effects. The play methods differ only in the
 * effect type and all pass through Queue, which finds the game's haptics service and forwards to
 * its feedback service. Whether the effect is then played or dropped is decided there.
 */
#include "kit/haptics/haptics_trigger.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace haptics {

static const engine::Registered<HapticsTrigger> s_hapticsTrigger;

void HapticInstance::Describe(engine::Fields& f) { f("Type", Type)("Priority", Priority)("Delay", Delay); }

void HapticsTrigger::Describe(engine::Fields& f) {
    f("PlaySelectionHaptics", &HapticsTrigger::PlaySelectionHaptics)("PlaySelectionImpactLight", &HapticsTrigger::PlaySelectionImpactLight);
    f("PlaySelectionImpactMedium", &HapticsTrigger::PlaySelectionImpactMedium);
    f("PlaySelectionImpactHard", &HapticsTrigger::PlaySelectionImpactHard);
}

// These methods take just a priority; the delay keeps its default of 0.
void HapticsTrigger::PlaySelectionHaptics(std::uint16_t priority) { Queue({HapticEffectType::Selection, priority}); }
void HapticsTrigger::PlaySelectionImpactLight(std::uint16_t priority) { Queue({HapticEffectType::ImpactLight, priority}); }
void HapticsTrigger::PlaySelectionImpactMedium(std::uint16_t priority) { Queue({HapticEffectType::ImpactMedium, priority}); }
void HapticsTrigger::PlaySelectionImpactHard(std::uint16_t priority) { Queue({HapticEffectType::ImpactHard, priority}); }

void HapticsTrigger::Queue(const HapticInstance& effect) {
    // The service is kept once found. While there is no app the lookup is tried again at the next
    // effect, so a trigger used too early isn't lost for good.
    if (!m_hapticsService) {
        const auto app = framework::AppMono::Instance();
        if (app) m_hapticsService = app->GetServiceManager().GetService<GameHapticsService>();
    }
    if (m_hapticsService) m_hapticsService->FeedbackService().QueueHapticEffect(effect.Type, effect.Priority, effect.Delay);
}

}  // namespace haptics
