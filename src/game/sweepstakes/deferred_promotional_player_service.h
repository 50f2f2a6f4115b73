#pragma once

#include "game/sweepstakes/game_promotional_play_service.h"
#include "kit/framework/services/deferred_initialise_service.h"

namespace sweepstakes {

class DeferredPromotionalPlayerService : public framework::DeferredStepService {
public:
    explicit DeferredPromotionalPlayerService(GamePromotionalPlayService& service)
        : DeferredStepService("deferred-promotional-play-service-init", "promotional-play-service-initialisation",
                              [&service] { return service.Initialise(); }) {}
};

}  // namespace sweepstakes
