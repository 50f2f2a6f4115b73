#pragma once

#include "game/notifications/notification_builders.h"
#include "kit/foundation/prefixed_logger.h"

namespace promo_play {
struct PromotionalPlayBaseInfo;
}

namespace sweepstakes {

class SweepStakeEventComponentProxy;
class SweepStakeService;

// Plans the phone's reminders of a sweepstakes that is announced or runs: its start, two Saturdays, the cut-off and the time of
// grace. A player isn't called to what he can't take part in.
class PromoPlayLocalNotificationBuilder : public notifications::NotificationBuilderBase {
public:
    PromoPlayLocalNotificationBuilder(const analytics::LocalNotificationService& notificationService, const SweepStakeService& sweepstakes,
                                      presentation::GameLocalisationService& localisationService,
                                      const framework::ITimeProvider& timeProvider)
        : NotificationBuilderBase(notificationService, timeProvider),
          m_sweepstakes(sweepstakes),
          m_localisationService(localisationService) {}

    engine::List<analytics::LocalNotification> BuildNotifications() override;

private:
    void AddPendingTickets(const promo_play::PromotionalPlayBaseInfo& info, const SweepStakeEventComponentProxy& theme,
                           engine::List<analytics::LocalNotification>& notifications);
    analytics::LocalNotification CreatePlain(std::string body, std::string fallbackBody, engine::DateTime time);
    // Makes a notification with the game's title and icons.
    analytics::LocalNotification Create(std::string body, std::string fallbackBody, engine::DateTime time);

    const SweepStakeService& m_sweepstakes;
    presentation::GameLocalisationService& m_localisationService;
    foundation::PrefixedLogger m_logger{"PromoPlayLocalNotificationBuilder"};
};

}  // namespace sweepstakes
