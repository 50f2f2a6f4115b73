#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace bootstrap {

void CreateDeviceServices(Composition& c) {
    c.Keep<framework::DeferredServiceInitialisationTracker>();
    c.Add<haptics::GameHapticsService>(c.Get<haptics::HapticFeedbackService>(), c.Engine().GetPreferences());
}

}  // namespace bootstrap
