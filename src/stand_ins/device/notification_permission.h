/*
 * Keeps the player's answer as one number in the preferences: no entry means not asked yet, 1
 * allowed and 0 refused. RequestPermission shows the question, stores the outcome through Set, and
 * answers with what HasPermission then reads back.
 */
#pragma once

#include <string>

#include "engine/app/preferences.h"
#include "services/analytics/notification_permission_platform.h"
#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

// Asks, as the phone does, whether the game may show notifications. The answer stays with the device.
class NotificationPermission : public engine::Living, public analytics::INotificationPermissionPlatform {
public:
    NotificationPermission(TestSheets& sheets, engine::Preferences& preferences) : m_sheets(sheets), m_preferences(preferences) {}

    bool HasPermission() const override { return m_preferences.GetInt(k_key, 0) != 0; }
    // HasPermission alone can't tell a refusal from a question not yet asked, as both read as 0;
    // the entry's presence does.
    bool IsRefused() const { return m_preferences.Has(k_key) && !HasPermission(); }
    void Set(bool isAllowed) { m_preferences.Set(k_key, isAllowed ? 1 : 0); }

    bool failsToAsk = false;  // a switch for tests

    engine::Task<bool> RequestPermission() override {
        // Only a yes ends the asking. After a refusal the sheet comes up again.
        if (HasPermission()) co_return true;
        if (failsToAsk) throw engine::Error("The phone can't ask now");
        const TestSheets::Sheet question{
            "Notifications", "May the game send you notifications?", "None is ever shown", {"Allow", "Refuse"}};
        const std::string outcome = co_await m_sheets.Show(question);
        Set(outcome == "Allow");
        co_return HasPermission();
    }

private:
    static constexpr const char* k_key = "StandIn.NotificationPermission";

    TestSheets& m_sheets;
    engine::Preferences& m_preferences;
};

}  // namespace stand_ins
