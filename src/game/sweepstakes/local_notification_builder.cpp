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

namespace {

using Theme = SweepStakeEventComponentProxy;
using Times = promo_play::PromotionalPlayBaseInfo;
using Offsets = SweepStakeLocalNotificationSettings;

constexpr auto k_seconds = engine::TimeSpan::Seconds;

// The event's own words, or where it has none those of the game.
struct Words {
    std::string (Theme::*EventsOwn)() const = nullptr;
    const char* Key = nullptr;
};

enum class For { Everybody, Participants, ParticipantsWithFreeTickets };

struct Reminder {
    Words Body;
    Words BodyWithoutEmoji;
    engine::DateTime (*Time)(const Times& times, const Offsets& offsets);
    For Whom = For::Everybody;
    engine::DateTime Times::* Until = &Times::AmoeCutoffTime;  // from then on it's no longer true
};

engine::DateTime Saturday(const Times& times, int weeks) {
    return foundation::DateTimeUtils::GetDayOfWeekOnOrAfterWithWeekOffset(times.StartTime, foundation::DayOfWeek::Saturday, weeks);
}

// The reminders of the event's dates. Each is sent, even late: after a night the player still wants to know it, as long as it's
// true. From the cut-off on only participants can play.
constexpr Reminder k_milestones[] = {
    {{&Theme::PPNotificationStart, "Local Notif[PromoStart]"},
     {&Theme::PPNotificationStartNoemoji, "Local Notif[PromoStart_Noemoji]"},
     [](const Times& times, const Offsets&) { return times.StartTime; }},
    {{&Theme::PPNotificationEnd, "Local Notif[PromoEnd]"},
     {&Theme::PPNotificationEndNoemoji, "Local Notif[PromoEnd_Noemoji]"},
     [](const Times& times, const Offsets& offsets) { return times.AmoeCutoffTime + k_seconds(offsets.EndNotificationOffsetSeconds); }},
    {{&Theme::PPNotificationGrace1, "Local Notif[PromoGrace1]"},
     {&Theme::PPNotificationGrace1Noemoji, "Local Notif[PromoGrace1_Noemoji]"},
     [](const Times& times, const Offsets& offsets) { return times.AmoeCutoffTime + k_seconds(offsets.GraceOneNotificationOffsetSeconds); },
     For::Participants,
     &Times::GraceStartTime},
    {{&Theme::PPNotificationGrace2, "Local Notif[PromoGrace2]"},
     {&Theme::PPNotificationGrace2Noemoji, "Local Notif[PromoGrace2_Noemoji]"},
     [](const Times& times, const Offsets& offsets) { return times.GraceStartTime + k_seconds(offsets.GraceTwoNotificationOffsetSeconds); },
     For::Participants,
     &Times::EndTime},
};

// The calls to take part. Each is sent only if the player hears it before the cut-off: afterwards the free tickets that it calls
// him to are gone.
constexpr Reminder k_calls[] = {
    {{&Theme::PPNotificationSaturday1, "Local Notif[PromoSaturday1]"},
     {&Theme::PPNotificationSaturday1NoEmoji, "Local Notif[PromoSaturday1_Noemoji]"},
     [](const Times& times, const Offsets&) { return Saturday(times, 0); }},
    {{&Theme::PPNotificationSaturday2, "Local Notif[PromoSaturday2]"},
     {&Theme::PPNotificationSaturday2NoEmoji, "Local Notif[PromoSaturday2_NoEmoji]"},
     [](const Times& times, const Offsets&) { return Saturday(times, 1); }},
    {{&Theme::PPGrace1NudgeNotification, "Local Notif[PromoNudge1_Noemoji]"},
     {},
     [](const Times& times, const Offsets& offsets) {
         return times.AmoeCutoffTime - k_seconds(offsets.GraceOneNudgeNotificationOffsetSeconds);
     },
     For::ParticipantsWithFreeTickets},
};

}  // namespace

engine::List<analytics::LocalNotification> PromoPlayLocalNotificationBuilder::BuildNotifications() {
    // All calls are planned anew, as the phone has forgotten them since the start. Until the partner has answered, the times that
    // were known last hold.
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
    const auto theme = event.TryGetComponentProxy();
    const auto text = [&](const Words& words) {
        std::string own = theme && words.EventsOwn ? (*theme.*words.EventsOwn)() : "";
        return !own.empty() || !words.Key ? own : m_localisationService.GetLocalisedTextFromKey(words.Key);
    };
    const bool takesPart = m_sweepstakes.SweepStakeTermsController().HasTakenPart();
    // Until the partner has told of free tickets, there may be some.
    const SweepStakeAmoeDataManager& freeTickets = m_sweepstakes.SweepStakeShopItemCoordinator().SweepStakeAMOEDataManager();
    const bool mayHaveFreeTickets = !freeTickets.TryGetAmoeStatus() || freeTickets.IsVisible();
    const auto isFor = [&](const Reminder& reminder) {
        return reminder.Whom == For::Everybody || (takesPart && (reminder.Whom == For::Participants || mayHaveFreeTickets));
    };
    const Offsets& offsets = m_sweepstakes.SweepStakesSettingsProvider().Settings().SweepStakeLocalNotificationSettings;

    const auto isHeardInTime = [&](const Reminder& reminder) {
        const engine::DateTime due = ConvertTimeForBrisaPlatform(reminder.Time(info, offsets));
        return m_localNotificationService.PostponedTime(due) < ConvertTimeForBrisaPlatform(info.*reminder.Until);
    };

    engine::List<analytics::LocalNotification> notifications;
    for (const Reminder& milestone : k_milestones) {
        if (!isFor(milestone)) continue;
        notifications.Add(Create(text(milestone.Body), text(milestone.BodyWithoutEmoji), milestone.Time(info, offsets)));
        notifications.back().TryToPostpone = isHeardInTime(milestone);
    }
    // A start that falls into the night is told in the morning, unless it's past: who plays at night has seen it.
    if (info.StartTime <= now) notifications.front().TryToPostpone = false;
    if (takesPart && theme) AddPendingTickets(info, *theme, notifications);

    for (const Reminder& call : k_calls) {
        const engine::DateTime time = call.Time(info, offsets);
        if (isFor(call) && time > now && isHeardInTime(call))
            notifications.Add(CreatePlain(text(call.Body), text(call.BodyWithoutEmoji), time));
    }
    return notifications;
}

// Tells participants how long their tickets still count. A cut-off in the night is told in the morning, with the time left by then.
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

analytics::LocalNotification PromoPlayLocalNotificationBuilder::CreatePlain(std::string body, std::string fallbackBody,
                                                                            engine::DateTime time) {
    Log(m_logger, "[BuildNotifications]: {} at {}", body, time.ToText());
    return {.Channel = notifications::LocalNotificationChannels::k_PromoPlayChannelID,
            .Body = std::move(body),
            .FallbackBody = std::move(fallbackBody),
            .DeliveryTime = ConvertTimeForBrisaPlatform(time),
            .TryToPostpone = true,
            .QueuePriority = 1,  // the studio's own notifications have 0 where their settings don't say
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
