#pragma once

#include "engine/base/ordered.h"
#include "events/end_of_content_event.h"
#include "framework/services/service.h"

namespace events {

// The events that run beside the game. There are none yet, so nobody takes what is collected.
class GameBrisaEventService : public framework::IService, public IGameBrisaEventService {
public:
    engine::Maybe<IEndOfContentEvent> GetEarliestEndOfContentEvent() const override { return {}; }
    void CollectItems(const engine::OrderedMap<std::string, int>&) {}
};

}  // namespace events
