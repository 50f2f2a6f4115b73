#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/living.h"

namespace events {
class IGameBrisaEventService;
}

namespace match3 {
class EntitySpecification;
class IEntity;
class IEntityFactory;
class RewardTrackEventInGameSignpostingSettings;
}  // namespace match3

namespace match_scene {

class EventProgressTracker;

// Watches the pieces of a level for one live event: marks those that count, and has whoever removes them credited.
class InGameSignposter : public engine::Living {
public:
    InGameSignposter(match3::IEntityFactory& entityFactory, EventProgressTracker& eventProgressTracker);

protected:
    virtual void OnEntityCreated(const match3::EntitySpecification& specification, match3::IEntity& entity) = 0;

    EventProgressTracker& m_eventProgressTracker;
};

// Lets a level collect for the live events that run when it begins, and show on the board what it collects.
class InGameSignpostingController {
public:
    InGameSignpostingController(const events::IGameBrisaEventService& eventService, match3::IEntityFactory& entityFactory,
                                EventProgressTracker& eventProgressTracker,
                                const match3::RewardTrackEventInGameSignpostingSettings& settings);

private:
    engine::List<std::unique_ptr<InGameSignposter>> m_inGameSignposters;
};

}  // namespace match_scene
