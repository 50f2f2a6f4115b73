#pragma once

#include "game/analytics/local_notification_service.h"

namespace foundation {
class TextLocalisationManager;
}

namespace account {

class PlayerLivesService;

// Tells players who have left that all their lives are back.
class LivesRefilledNotificationBuilder : public analytics::INotificationBuilder {
public:
    LivesRefilledNotificationBuilder(const PlayerLivesService& playerLivesService, const foundation::TextLocalisationManager& texts,
                                     const engine::IDeviceClock& clock)
        : m_playerLivesService(playerLivesService), m_texts(texts), m_clock(clock) {}

    engine::List<analytics::LocalNotification> BuildNotifications() override;

private:
    const PlayerLivesService& m_playerLivesService;
    const foundation::TextLocalisationManager& m_texts;
    const engine::IDeviceClock& m_clock;
};

}  // namespace account
