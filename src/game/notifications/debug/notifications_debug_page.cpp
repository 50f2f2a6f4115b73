/*
 * A debug page that shows the state of the notification service and changes it. Opening the page
 * fetches the service and fills the fields; after that the toggle, the slider and the two methods
 * named in Describe act on it. The test button only registers a builder with the service, and the
 * planning itself happens when the app loses the focus.
 */
#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "game/notifications/game_local_notification_service.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/framework/roots/app_mono.h"

namespace notifications {

namespace {

// Shows whether the game may send notifications, and lets the tester plan one. It is due some time after the page was used, and
// comes when the game has been left.
class NotificationsDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        // Fetched before anything else, because the lines below and the handlers of the toggle and
        // the buttons use it without a check.
        m_notificationService = framework::AppMono::Service<GameLocalNotificationService>();
        // Set silently, as this only shows the stored value; it isn't a choice of the tester that
        // OnPermissionsToggleUpdate would have to store.
        m_provisionalPermissionGrantedToggle->SetOnSilently(m_notificationService->GetHasPlayerGrantedProvisionalPermission());
        // The slider reports only changes, so its text is written once by hand to match the value
        // it opens with.
        ScheduleNotificationSliderChanged(m_scheduleTimeSlider->Value());
        RefreshNotificationInfoFields();
    }

    void Describe(engine::Fields& f) override {
        using Page = NotificationsDebugPage;
        DebugMenuPage::Describe(f);
        f("NotificationPermissionStatus", m_notificationPermissionStatus)("InitialisedStatus", m_initialisedStatus);
        f("ScheduleTimeText", m_scheduleTimeText)("ScheduledNotificationInfoText", m_scheduledNotificationInfoText);
        f("ScheduleTimeSlider", m_scheduleTimeSlider)("ProvisionalPermissionGrantedToggle", m_provisionalPermissionGrantedToggle);
        // The methods are bound by these names, as the widgets above are, so a name that changes
        // here must change wherever the page's data uses it.
        f("OnRequestNotificationsPermission", &Page::OnRequestNotificationsPermission);
        f("ScheduleTestNotification", &Page::ScheduleTestNotification);
    }

protected:
    void OnCreated() override {
        m_scheduleTimeSlider->Changed().Add(this, &NotificationsDebugPage::ScheduleNotificationSliderChanged);
        m_provisionalPermissionGrantedToggle->Changed().Add(this, &NotificationsDebugPage::OnPermissionsToggleUpdate);
    }

private:
    void RefreshNotificationInfoFields() {
        const auto say = [](bool value) { return value ? "True" : "False"; };
        // This is the service's combined answer. On older phones it depends on the toggle, too,
        // which is why OnPermissionsToggleUpdate refreshes the fields after it has stored the new
        // value.
        m_notificationPermissionStatus->SetText(
            fmt::format("Has notification authorisation: {}", say(m_notificationService->HasAndroidNotificationPermission())));
        m_initialisedStatus->SetText(fmt::format("Is LocalNotificationsService enabled: {}", say(m_notificationService->Enabled())));
    }

    void OnPermissionsToggleUpdate(bool isOn) {
        m_notificationService->SetHasPlayerGrantedProvisionalPermission(isOn);
        RefreshNotificationInfoFields();
    }
    // Asks the phone for permission. The answer comes later, and shows at the page's next refresh.
    void OnRequestNotificationsPermission() {
        m_notificationService->RequestAndroidAuthorization();
        RefreshNotificationInfoFields();
    }

    void ScheduleNotificationSliderChanged(float minutes) {
        m_scheduleTimeText->SetText(fmt::format("Schedule notification {} minutes from now", minutes));
    }
    void ScheduleTestNotification() {
        // Only whole minutes count: a slider at 2.7 gives a delay of 2 minutes, and one below 1
        // gives none.
        const engine::TimeSpan delay = engine::TimeSpan::Minutes(std::trunc(m_scheduleTimeSlider->Value()));
        analytics::LocalNotificationService& notifications = m_notificationService->LocalNotificationService();
        // The service's Init doesn't add the test channel, and Android shows no notification on a
        // channel that doesn't exist.
        notifications.AddNotificationChannel(LocalNotificationChannels::CreateChannel(LocalNotificationChannels::k_TestChannelID));
        // The tester waits for the notification, so the minimum times after leaving and between notifications are lifted. In this
        // run that also holds for the game's own notifications.
        notifications.MinTimeFromAppBackground = notifications.MinTimeBetweenNotifications = {};
        // The service keeps the builder, and nothing here takes it out again, so each press adds
        // one more with the delay of that moment.
        m_notificationService->AddBuilder(
            std::make_shared<TestNotificationBuilder>(notifications, delay, m_notificationService->TimeProvider()));
        // The time shown is worked out here from the same delay, in local time and in a format
        // that doesn't depend on the phone's language.
        m_scheduledNotificationInfoText->SetText(
            "Scheduled notification for " + foundation::CultureInfo::InvariantCulture()->FormatDateTime(notifications.LocalNow() + delay));
    }

    engine::Ref<engine::Label> m_notificationPermissionStatus, m_initialisedStatus, m_scheduleTimeText, m_scheduledNotificationInfoText;
    engine::Ref<engine::Slider> m_scheduleTimeSlider;  // in minutes
    engine::Ref<engine::Toggle> m_provisionalPermissionGrantedToggle;
    engine::Maybe<GameLocalNotificationService> m_notificationService;
};

// Nothing else in the code here names the page; this object enters it in the type registry when
// the program starts.
const engine::Registered<NotificationsDebugPage> s_notificationsDebugPage;

}  // namespace

}  // namespace notifications
