#pragma once

#include "engine/base/random.h"
#include "game/notifications/notification_builders.h"

namespace account {
class PlayerLivesService;
}

namespace notifications {

// Tells players who have left that all their lives are back, in one of several wordings.
class LivesRefilledNotificationBuilder : public ConfiguredNotificationBuilder {
public:
    LivesRefilledNotificationBuilder(const Services& services, const account::PlayerLivesService& playerLivesService,
                                     engine::Random& random)
        : ConfiguredNotificationBuilder(services), m_playerLivesService(playerLivesService), m_random(random) {}

protected:
    engine::List<analytics::LocalNotification> Build(const LocalNotificationConfigSettings& config) override;

private:
    const account::PlayerLivesService& m_playerLivesService;
    engine::Random& m_random;
};

}  // namespace notifications
