#pragma once

#include "engine/base/random.h"
#include "game/notifications/notification_builders.h"

namespace account {

class PlayerLivesService;

// Tells players who have left that all their lives are back, in one of several wordings.
class LivesRefilledNotificationBuilder : public notifications::ConfiguredNotificationBuilder {
public:
    LivesRefilledNotificationBuilder(const Services& services, const PlayerLivesService& playerLivesService, engine::Random& random)
        : ConfiguredNotificationBuilder(services), m_playerLivesService(playerLivesService), m_random(random) {}

protected:
    engine::List<analytics::LocalNotification> Build(const notifications::LocalNotificationConfigSettings& config) override;

private:
    const PlayerLivesService& m_playerLivesService;
    engine::Random& m_random;
};

}  // namespace account
