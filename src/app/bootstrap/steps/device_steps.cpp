#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/game_age_verification_info_service.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"

namespace bootstrap {

static void CreateEntryGates(Composition& c) {
    auto& place = c.Add<compliance::GameGeoLocationInfoService>(c.Get<promo_play::ZendryGeoLocationService>());
    place.Refresh();
    c.Add<compliance::GameAgeVerificationInfoService>(place);
}

void CreateDeviceServices(Composition& c) {
    c.Keep<framework::DeferredServiceInitialisationTracker>();
    CreateEntryGates(c);
    c.Add<haptics::GameHapticsService>(c.Get<haptics::HapticFeedbackService>(), c.Engine().GetPreferences());
}

}  // namespace bootstrap
