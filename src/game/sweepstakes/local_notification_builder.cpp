#include "game/sweepstakes/local_notification_builder.h"

#include <cmath>

#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/utils/date_time_utils.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "kit/presentation/texts/time_localisation_helper.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace sweepstakes {

engine::List<analytics::LocalNotification> PromoPlayLocalNotificationBuilder::BuildNotifications() {
    // The phone has forgotten all calls since the start. Until the partner is heard, what he said last holds.
    SweepStakesEventProvider& provider = m_sweepstakes.SweepStakesEventProvider();
    const SweepStakeCompositeEvent& event = provider.CachedCompositeEvent();
    const auto told = provider.TryGetCachedPreregistrationOrActiveEvent();
    const auto data = m_sweepstakes.AccountData();
    const promo_play::PromotionalPlayBaseInfo info = told   ? *told->TryGetPromoPlayInfo()
                                                     : data ? data->EventTimes()
                                                            : promo_play::PromotionalPlayBaseInfo();
    const engine::DateTime now = m_timeProvider.UtcNow();
    const bool isHeld = event.TryGetGMCEvent() && (info.IsInPreRegistration(now) || info.IsActive(now));
    if (!isHeld || !m_sweepstakes.SweepStakeAvailabilityController().MayBeAvailable()) {
        Log(m_logger, "[BuildNotifications]: no notifications were built.");
        return {};
    }
    using Theme = SweepStakeEventComponentProxy;
    const auto theme = event.TryGetComponentProxy();
    const auto text = [&](std::string (Theme::*own)() const, const char* key) { return TextOr(theme ? (*theme.*own)() : "", key); };
    const SweepStakeLocalNotificationSettings& offsets =
        m_sweepstakes.SweepStakesSettingsProvider().Settings().SweepStakeLocalNotificationSettings;
    const auto seconds = engine::TimeSpan::Seconds;

    engine::List<analytics::LocalNotification> notifications{
        Create(text(&Theme::PPNotificationStart, "Local Notif[PromoStart]"),
               text(&Theme::PPNotificationStartNoemoji, "Local Notif[PromoStart_Noemoji]"), info.StartTime),
        Create(text(&Theme::PPNotificationEnd, "Local Notif[PromoEnd]"),
               text(&Theme::PPNotificationEndNoemoji, "Local Notif[PromoEnd_Noemoji]"),
               info.AmoeCutoffTime + seconds(offsets.EndNotificationOffsetSeconds)),
    };
    // Who plays in the early morning has seen that it has begun. What is about to lapse is worth telling after the night all the same.
    notifications.front().TryToPostpone = info.StartTime > now;
    // From the cut-off on it is open only to those who have taken part.
    if (m_sweepstakes.SweepStakeTermsController().HasTakenPart()) {
        notifications.Add(Create(text(&Theme::PPNotificationGrace1, "Local Notif[PromoGrace1]"),
                                 text(&Theme::PPNotificationGrace1Noemoji, "Local Notif[PromoGrace1_Noemoji]"),
                                 info.AmoeCutoffTime + seconds(offsets.GraceOneNotificationOffsetSeconds)));
        notifications.Add(Create(text(&Theme::PPNotificationGrace2, "Local Notif[PromoGrace2]"),
                                 text(&Theme::PPNotificationGrace2Noemoji, "Local Notif[PromoGrace2_Noemoji]"),
                                 info.GraceStartTime + seconds(offsets.GraceTwoNotificationOffsetSeconds)));
        if (theme) AddPendingTickets(info, *theme, notifications);
    }

    // What falls into the night is heard in the morning, and the last free tickets may be gone by then.
    const engine::DateTime cutoff = ConvertTimeForBrisaPlatform(info.AmoeCutoffTime);
    const auto addIfToCome = [&](std::string body, std::string fallbackBody, engine::DateTime time) {
        const bool isInTime = m_localNotificationService.PostponedTime(ConvertTimeForBrisaPlatform(time)) < cutoff;
        if (time > now && isInTime) notifications.Add(CreatePlain(std::move(body), std::move(fallbackBody), time));
    };
    const auto saturday = [start = info.StartTime](int weeks) {
        return foundation::DateTimeUtils::GetDayOfWeekOnOrAfterWithWeekOffset(start, foundation::DayOfWeek::Saturday, weeks);
    };
    addIfToCome(text(&Theme::PPNotificationSaturday1, "Local Notif[PromoSaturday1]"),
                text(&Theme::PPNotificationSaturday1NoEmoji, "Local Notif[PromoSaturday1_Noemoji]"), saturday(0));
    addIfToCome(text(&Theme::PPNotificationSaturday2, "Local Notif[PromoSaturday2]"),
                text(&Theme::PPNotificationSaturday2NoEmoji, "Local Notif[PromoSaturday2_NoEmoji]"), saturday(1));
    // Until the partner has told of free tickets, there may be some.
    const SweepStakeAmoeDataManager& freeTickets = m_sweepstakes.SweepStakeShopItemCoordinator().SweepStakeAMOEDataManager();
    if (m_sweepstakes.SweepStakeTermsController().HasTakenPart() && (!freeTickets.TryGetAmoeStatus() || freeTickets.IsVisible())) {
        addIfToCome(text(&Theme::PPGrace1NudgeNotification, "Local Notif[PromoNudge1_Noemoji]"), {},
                    info.AmoeCutoffTime - seconds(offsets.GraceOneNudgeNotificationOffsetSeconds));
    }
    return notifications;
}

// He may hear of the cut-off only in the morning.
void PromoPlayLocalNotificationBuilder::AddPendingTickets(const promo_play::PromotionalPlayBaseInfo& info,
                                                          const SweepStakeEventComponentProxy& theme,
                                                          engine::List<analytics::LocalNotification>& notifications) {
    const engine::DateTime cutoff = ConvertTimeForBrisaPlatform(info.AmoeCutoffTime);
    const double hoursLate = std::ceil((m_localNotificationService.PostponedTime(cutoff) - cutoff).TotalSeconds() / 3600);
    const engine::TimeSpan left = info.GraceStartTime - info.AmoeCutoffTime - engine::TimeSpan::Hours(hoursLate);
    if (left <= engine::TimeSpan()) return;
    const foundation::TextLocalisationManager& texts = m_localisationService.LocalisationManager().TextLocalisationManager();
    const presentation::TimeLocalisationHelper wording(texts);
    const foundation::TextParameters parts{theme.PPTitle(), theme.PPEventCurrency(), wording.CustomTimeSpanConcatenated(left)};
    notifications.Add(Create(texts.LookupString("Local Notif[PromoPendingEnd]", parts),
                             texts.LookupString("Local Notif[PromoPendingEnd_Noemoji]", parts), info.AmoeCutoffTime));
}

std::string PromoPlayLocalNotificationBuilder::TextOr(const std::string& eventsText, const char* key) const {
    return eventsText.empty() ? m_localisationService.GetLocalisedTextFromKey(key) : eventsText;
}

analytics::LocalNotification PromoPlayLocalNotificationBuilder::CreatePlain(std::string body, std::string fallbackBody,
                                                                            engine::DateTime time) {
    Log(m_logger, "[BuildNotifications]: {} at {}", body, time.ToText());
    return {.Channel = notifications::LocalNotificationChannels::k_PromoPlayChannelID,
            .Body = std::move(body),
            .FallbackBody = std::move(fallbackBody),
            .DeliveryTime = ConvertTimeForBrisaPlatform(time),
            .TryToPostpone = true,
            .QueuePriority = 1,  // the studio's have 0 where their settings don't say
            .Payload = notifications::LocalNotificationPayload{"General"}.ToJson()};
}

analytics::LocalNotification PromoPlayLocalNotificationBuilder::Create(std::string body, std::string fallbackBody, engine::DateTime time) {
    analytics::LocalNotification notification = CreatePlain(std::move(body), std::move(fallbackBody), time);
    notification.Title = m_localisationService.GetLocalisedTextFromKey("Local Notif[Game_Title]");
    notification.SmallIcon = "ic_stat_favorite_border";
    notification.LargeIcon = "ic_shortcut_favorite";
    return notification;
}

}  // namespace sweepstakes
