#include "game/account/lives/lives_refilled_notification_builder.h"

#include "game/account/lives/player_lives_service.h"
#include "kit/foundation/texts/text_localisation_manager.h"

namespace account {

engine::List<analytics::LocalNotification> LivesRefilledNotificationBuilder::BuildNotifications() {
    const engine::TimeSpan untilFull = m_playerLivesService.GetTimeUntilLivesFull();
    if (untilFull < engine::TimeSpan::Seconds(1)) return {};
    return {{.Channel = "LivesRefilled",
             .Title = m_texts.LookupString("Notification[LivesRefilled_Title]"),
             .Body = m_texts.LookupString("Notification[LivesRefilled_Body]"),
             .DeliveryTime = m_clock.UtcNow() + m_clock.UtcOffset() + untilFull}};
}

}  // namespace account
