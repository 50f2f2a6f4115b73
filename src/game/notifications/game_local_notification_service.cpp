/*
 * Ties the game to the core that plans local notifications: it supplies channels and builders,
 * knows whether the phone lets notifications through, and decides when the player may be asked for
 * permission. The constructor subscribes to event changes, Init applies the settings and adds the
 * builders, and BeginPlanning lets changes of focus reach the core. From then on losing the focus
 * plans and gaining it reports the return. The preferences carry the player's consent and his last
 * "later" from one run to the next, and several of the checks build on them.
 */
#include "game/notifications/game_local_notification_service.h"

#include <limits>

#include "engine/app/preferences.h"
#include "game/events/core/game_brisa_event_service.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/progress/end_of_content_service.h"
#include "services/analytics/notifications/notification_centre.h"
#include "services/content/game_content_service.h"
#include "services/settings/iremote_settings_service.h"

namespace notifications {

// The day on which the player said "later", as a number from DayOf. HasPlayerDeclined takes 0 to
// mean that he never did.
static constexpr const char* k_saidLaterOnDayKey = "NotificationPermissionsLaterDay";
static constexpr const char* k_saidLaterAtLevelKey = "NotificationPermissionsLaterLevel";

// Notifications that fall into the night come in the morning, all of them, however often the studio repeats a reminder.
static analytics::QuietTimeBucketSettings QuietNights() {
    // The span runs over midnight, from 22:00 to 9:00, on all days of the week: what falls due at
    // 23:30 waits until 9:00. The queue's limit is the largest int, so that no postponed
    // notification is dropped for lack of room.
    return {.Name = "Nights",
            .Enable = true,
            .StartDayOfWeek = foundation::DayOfWeek::Sunday,
            .EndDayOfWeek = foundation::DayOfWeek::Saturday,
            .StartTimeOfDay = engine::TimeSpan::Hours(22),
            .EndTimeOfDay = engine::TimeSpan::Hours(9),
            .PostponementQueueMaxSize = std::numeric_limits<int>::max()};
}

GameLocalNotificationService::GameLocalNotificationService(const Setup& setup,
                                                           std::shared_ptr<const LocalNotificationServiceSettings> bundledSettings)
    : m_setup(setup), m_settings(std::move(bundledSettings), setup.remoteSettingsService) {
    LocalNotificationService().AddQuietTimeBucket(QuietNights());
    // Events may be refreshed before Init or many times after it. AddEventNotifications can take
    // both, because it skips the events it already knows.
    setup.brisaEventService.OnRefreshedEvents.Add(this, &GameLocalNotificationService::AddEventNotifications);
    setup.brisaEventService.OnEventDLCChanged.Add(this, &GameLocalNotificationService::AddEventNotifications);
}

void GameLocalNotificationService::Init(const engine::List<std::shared_ptr<NotificationBuilderBase>>& notificationBuilders) {
    using Channels = LocalNotificationChannels;
    // A second call does nothing at all, so builders passed to it are not added.
    if (std::exchange(m_isInitialised, true)) return;
    analytics::LocalNotificationService& core = LocalNotificationService();
    const LocalNotificationSettings& settings = m_settings.GetSettings();
    // The settings are copied into the core once. Since Init runs only once, settings that arrive
    // later don't reach these four values from here.
    core.Enable = settings.Enable;
    core.PrintDebug = settings.PrintDebug;
    core.MinTimeBetweenNotifications = settings.MinTimeBetweenNotifications;
    core.MinTimeFromAppBackground = settings.MinTimeFromAppBackground;

    if (m_setup.centre) m_setup.centre->Initialise({"notifications", "Notifications", "Game notifications"});
    LoadPermissionData();
    // These channels exist once each and serve as their own context. The channel for ended events
    // is missing from the list because AddEventNotifications adds it with the first event that
    // needs it.
    for (const char* id : {Channels::k_PosOrNegSocialFeatureChannelID, Channels::k_InactivityChannelID, Channels::k_PromoPlayChannelID}) {
        AddNotificationChannelWithContext(id, Channels::CreateChannel(id));
    }
    for (const auto& builder : notificationBuilders) AddBuilder(builder);
    AddEventNotifications();
    // Notes the phone's permission, as AppGainedFocus does later: the window has the focus from its start, so AppGainedFocus isn't
    // called for that.
    HasNotificationsPermission.SetValue(HasAndroidNotificationPermission());
}

void GameLocalNotificationService::BeginPlanning(bool hasFocus) {
    // Until this is set, AppLostFocus and AppGainedFocus leave the core alone. If the window
    // already has the focus, its gain has gone by unreported, so the core is told here.
    m_isPlanning = true;
    if (hasFocus) LocalNotificationService().OnForeground();
}

void GameLocalNotificationService::LoadPermissionData() {
    const auto read = [this](const std::string& text) {
        m_notificationsPermissionData = foundation::Json::Deserialize<NotificationsPermissionData>(text);
    };
    // The settings of the permission may have been downloaded; a bad file must not keep the game from starting.
    engine::Guarded(k_notificationPermissionDataPath, [&] { m_setup.cas.ReadText(k_notificationPermissionDataPath, read); });
}

void GameLocalNotificationService::AddEventNotifications() {
    constexpr const char* k_channel = LocalNotificationChannels::k_EventEndedChannelID;
    for (const auto& [id, event] : m_setup.brisaEventService.BrisaEventService().GetAllEvents()) {
        // The context joins the event's id and the channel, so each event gets one builder
        // although all of them share one channel. It is also the mark by which a later refresh
        // sees that the event has been dealt with.
        const std::string context = id + k_channel;
        // Only events that implement IEventNotificationsHandler get a notification about their
        // end.
        if (DoesNotificationChannelWithContextExist(context) || !dynamic_cast<const events::IEventNotificationsHandler*>(event.get()))
            continue;
        AddBuilder(std::make_shared<EventEndedNotificationBuilder>(BuilderServices(), m_setup.brisaEventService, id));
        AddNotificationChannelWithContext(context, LocalNotificationChannels::CreateChannel(k_channel));
    }
}

ConfiguredNotificationBuilder::Services GameLocalNotificationService::BuilderServices() const {
    return {LocalNotificationService(), m_setup.localisationService, m_setup.remoteSettingsService, m_setup.timeProvider};
}

void GameLocalNotificationService::AddBuilder(std::shared_ptr<NotificationBuilderBase> builder) {
    // The core is handed the object itself, while m_builders keeps it alive. The order matters:
    // after the move the pointer is empty and couldn't be dereferenced.
    LocalNotificationService().AddFactory(*builder);
    m_builders.Add(std::move(builder));
}

void GameLocalNotificationService::AddNotificationChannelWithContext(std::string_view context,
                                                                     const analytics::NotificationChannel& channel) {
    m_notificationContexts.Add(context);
    LocalNotificationService().AddNotificationChannel(channel);
}

bool GameLocalNotificationService::HasAndroidNotificationPermission() const {
    // Without the phone's services, as on another platform, the answer is no.
    if (!m_setup.centre || !m_setup.permission) return false;
    // From this API level on Android has a permission of its own, and that alone decides. Older
    // versions don't ask the player, so there his consent within the game counts, provided that he
    // hasn't blocked notifications in the phone's settings.
    if (m_setup.centre->SystemApiLevel() >= k_androidPermissionRequirementMinimumSDK) return m_setup.permission->HasPermission();
    return GetHasPlayerGrantedProvisionalPermission() && !m_setup.centre->AreNotificationsBlocked();
}

bool GameLocalNotificationService::GetHasPlayerGrantedProvisionalPermission() const {
    return m_setup.preferences.GetInt(k_playerPrefsPermissionPopupSeenKey) == 1;
}

void GameLocalNotificationService::SetHasPlayerGrantedProvisionalPermission(bool hasGranted) {
    m_setup.preferences.Set(k_playerPrefsPermissionPopupSeenKey, hasGranted ? 1 : 0);
    m_setup.preferences.Save();
}

engine::Task<bool> GameLocalNotificationService::RequestAndroidAuthorization() {
    // Stored before the phone is asked, so the consent holds even if the request fails. From here
    // on MayAskPlayerForPermission is false, and the game doesn't ask again by itself.
    SetHasPlayerGrantedProvisionalPermission(true);
    bool isGranted = false;
    try {
        // Without a permission service nothing is awaited and the result is false.
        isGranted = m_setup.permission && co_await m_setup.permission->RequestPermission();
    } catch (const std::exception& error) {
        foundation::LogUtils::WarningLog(std::string("The phone didn't ask about notifications: ") + error.what());
    }
    // Worked out anew after the answer or the failure. It follows the combined rule, whereas the
    // returned value is only the phone's answer to this request.
    HasNotificationsPermission.SetValue(HasAndroidNotificationPermission());
    co_return isGranted;
}

int GameLocalNotificationService::LastWonLevel() const {
    // The level index is that of the level to be played next: at 12, the last one won is 11.
    return m_setup.gameAccountService.Account().MatchGameProgress().GetLevelIndex() - 1;
}

// Counts whole calendar days, not spans of 24 hours: 23:59 and 00:01 of the same night lie one day
// apart.
static int DayOf(engine::DateTime time) { return static_cast<int>(time.ticks / engine::TimeSpan::k_ticksPerDay); }

// Whether an event waits to show its end to the player, and may have a prize for him. Offers don't count: they have an end to show,
// too, but no prize.
static bool IsAnyPrizeDue(const events::GameBrisaEventService& events) {
    return std::ranges::any_of(events.GetAllEvents(), [](const events::IEvent* event) {
        const auto* const concludable = dynamic_cast<const events::IEventConcludable*>(event);
        const auto* const introducable = dynamic_cast<const events::IEventIntroducable*>(event);
        // An event that isn't introducable can't say that it is an offer, so it counts as one with
        // a prize.
        return concludable && concludable->CanConcludeEvent() && !(introducable && introducable->IsOffer());
    });
}

bool GameLocalNotificationService::MayAskPlayerForPermission() const {
    // The difference is negative if the clock has been set back since: "later" on day 100 and
    // today day 99 give -1. The player may then be asked at once, as he would otherwise have to
    // wait until the clock had caught up.
    const int daysSince = DayOf(m_setup.timeProvider.UtcNow()) - m_setup.preferences.GetInt(k_saidLaterOnDayKey);
    return !HasAndroidNotificationPermission() && !GetHasPlayerGrantedProvisionalPermission() &&
           (daysSince < 0 || daysSince >= k_daysAfterLater) && !IsAnyPrizeDue(m_setup.brisaEventService);
}

void GameLocalNotificationService::NoteThatPlayerSaidLater() {
    m_setup.preferences.Set(k_saidLaterOnDayKey, DayOf(m_setup.timeProvider.UtcNow()));
    // The level is kept as well as the day, so that the passing of days alone doesn't bring the
    // question back at the same level.
    m_setup.preferences.Set(k_saidLaterAtLevelKey, LastWonLevel());
    m_setup.preferences.Save();
}

std::optional<NotificationPermissionPopupContext> GameLocalNotificationService::CanPresentNotificationsPermissionPopup() const {
    if (!MayAskPlayerForPermission()) return std::nullopt;
    // The end of the content goes first and needs neither the loaded conditions nor a newly won
    // level, as a player without further levels couldn't win one.
    if (m_setup.endOfContent.CanShowEndOfContentNotification()) return NotificationPermissionPopupContext::EndOfContentReached;
    // If he said "later" after level 11 and has won nothing since, both sides are 11 and he isn't
    // asked, however many days have passed.
    if (!m_notificationsPermissionData || m_setup.preferences.GetInt(k_saidLaterAtLevelKey) == LastWonLevel()) return std::nullopt;

    framework::PrerequisitePackage lastWon;
    lastWon.Set("LevelIndex", LastWonLevel());
    for (const auto& prerequisite : m_notificationsPermissionData->Prerequisites.prerequisites) {
        // One condition that is met is enough. They see only the last won level, so a condition on
        // anything else finds no value in this package.
        if (prerequisite->IsMet(lastWon)) return NotificationPermissionPopupContext::PrerequisitesMet;
    }
    return std::nullopt;
}

void GameLocalNotificationService::OpenNotificationSettings() const {
    if (m_setup.centre) m_setup.centre->OpenNotificationSettings();
}

// The stored day is never cleared here, but it stops counting once the permission is there.
bool GameLocalNotificationService::HasPlayerDeclined() const {
    return !HasAndroidNotificationPermission() && m_setup.preferences.GetInt(k_saidLaterOnDayKey) != 0;
}

// Plans the notifications, but not for two kinds of player. One who has asked for the deletion of his data wants to hear nothing
// more. One who has declined notifications is asked again some day, but an older phone would show them all the same until then.
void GameLocalNotificationService::AppLostFocus() {
    using enum account::DataDeletionRequestState;
    if (!m_isPlanning) return;
    const auto& account = m_setup.gameAccountService.ActiveAccount();
    // Without an active account the state is Unknown, which doesn't prevent planning.
    const auto deletion = account ? account->DataDeletion().GetGmRequestState() : Unknown;
    if (deletion != RequestMade && deletion != Succeeded && !HasPlayerDeclined()) LocalNotificationService().OnBackground();
}

void GameLocalNotificationService::AppGainedFocus() {
    if (m_isPlanning) LocalNotificationService().OnForeground();
    // The player may have changed the permission in the phone's settings while the game was away.
    // This is noted even before planning has begun.
    HasNotificationsPermission.SetValue(HasAndroidNotificationPermission());
}

}  // namespace notifications
