/*
 * Fills the labels of the bot's overlay: mode and map once at creation, progress and current move
 * after every frame's update, until the service is gone or disabled and the overlay destroys
 * itself.
 */
#include "app/qa/autobot/autobot_state_tracker.h"

#include <fmt/core.h>

#include "app/qa/autobot/autobot_service.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"

namespace qa {

static const engine::Registered<AutobotStateTracker> s_autobotStateTracker;

void AutobotStateTracker::Describe(engine::Fields& f) {
    f("SettingsLabel", m_settingsLabel)("LevelProgressLabel", m_levelProgressLabel);
    f("IterationProgressLabel", m_iterationProgressLabel)("CurrentMoveInfoLabel", m_currentMoveInfoLabel);
    f("Close", &AutobotStateTracker::Close);
}

void AutobotStateTracker::OnCreated() {
    // The service must exist and have a selected map by the time this object is created.
    const AutoBotSettings& settings = foundation::ServiceManager::Get<AutobotService>()->Settings();
    m_settingsLabel->SetText(fmt::format("Mode: {} Map: {}", engine::EnumName(settings.mode), settings.GetSelectedMap().id));
    m_currentMoveInfoLabel->SetText("");
}

void AutobotStateTracker::OnLateUpdate() {
    const auto service = foundation::ServiceManager::Get<AutobotService>();
    // Returns at once after closing, so the labels aren't filled from a service that is missing or
    // stopped.
    if (!service || !service->Enabled()) return Close();
    m_levelProgressLabel->SetText(service->GetLevelProgressString());
    m_iterationProgressLabel->SetText(service->GetIterationProgressString());
    m_currentMoveInfoLabel->SetText(service->GetCurrentMoveString());
}

void AutobotStateTracker::Close() { Object().Destroy(); }

}  // namespace qa
