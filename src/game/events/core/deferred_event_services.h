#pragma once

#include "engine/base/waits.h"
#include "kit/framework/services/deferred_initialise_service.h"

namespace events {

// Lets the live events begin, once the content engine has their catalog.
class DeferredEventService : public framework::DeferredStepService {
public:
    explicit DeferredEventService(engine::Callback<> completeInitialisation)
        : DeferredStepService("deferred-event-service-init", "complete-brisa-event-service-initialisation", [completeInitialisation] {
              completeInitialisation();
              return engine::CompletedTask();
          }) {}
};

// Sends the scores that the running events owe to their leaderboards.
class IScoreSender {
public:
    virtual ~IScoreSender() = default;
    virtual engine::Task<> SendScoresToLeaderboard() = 0;
};

// Sends the scores as soon as the live events have begun.
class DeferredLeaderboardScoreSendingService : public framework::DeferredStepService {
public:
    explicit DeferredLeaderboardScoreSendingService(IScoreSender& scoreSender)
        : DeferredStepService("deferred-leaderboard-score-send", "sending-leaderboard-scores",
                              [&scoreSender] { return scoreSender.SendScoresToLeaderboard(); }) {}
};

}  // namespace events
