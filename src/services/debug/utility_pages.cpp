/*
 * Saves pictures of the game and works the log console from two pages of the testers' menu. The
 * screenshot runs as a coroutine, which picks up after its wait the scale that TakeSuperScreenshot
 * left in a member. The console page holds no console of its own but looks it up in the stage at
 * each press. DebugMenuService is looked up when needed as well, and may be absent.
 */
#include "services/debug/utility_pages.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/general/log_console.h"
#include "kit/debug/menu_note.h"
#include "services/debug/debug_menu_service.h"
#include "services/debug/debug_menu_settings.h"

namespace debug {

namespace {

const engine::Registered<MiscPage> s_miscPage;
const engine::Registered<DebugConsolePage> s_debugConsolePage;

// The scene's log console; none, and an error in the log, when there is no such console.
engine::Maybe<LogConsole> ConsoleFor(const char* action, engine::Stage& stage) {
    const auto console = stage.Find<LogConsole>();
    // For SendLogs the line reads "[DebugConsolePage] Cannot do SendLogs as the LogConsole does
    // not have an instance". The caller gets the empty result and does nothing more.
    if (!console)
        engine::WriteLog(engine::LogLevel::Error,
                         fmt::format("[{}] Cannot do {} as the {} does not have an instance", "DebugConsolePage", action, "LogConsole"));
    return console;
}

}  // namespace

void MiscPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("TakeSuperScreenshot", &MiscPage::TakeSuperScreenshot);
}

void MiscPage::TakeSuperScreenshot(int scale) {
    if (const auto service = foundation::ServiceManager::Get<DebugMenuService>()) service->OnHideDebug();
    // The coroutine reads this member after its wait, so the scale that counts is the one it has
    // then.
    m_pendingScreenShotScale = scale;
    InternalDelayedTakeSuperScreenshot();
}

engine::Task<> MiscPage::InternalDelayedTakeSuperScreenshot() {
    engine::Engine& engine = GetEngine();
    co_await engine::Delay(engine.Clock(), engine::TimeSpan::Seconds(1));
    const std::string file = fmt::format("{}_Screenshot_{}.png", engine.GetFolders().PersistentData(), engine.Clock().UtcNow().ticks);
    // A failed save ends here, without a line of its own in the log.
    if (!engine.GetDrawing().SavePicture(file, m_pendingScreenShotScale)) co_return;
    engine::WriteLog(engine::LogLevel::Info, fmt::format("Saved {}X screen to {}", m_pendingScreenShotScale, file));
}

void DebugConsolePage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("EnabledContent", m_enabledContent)("DisabledContent", m_disabledContent)("ToggleConsole", &DebugConsolePage::ToggleConsole);
    f("SendLogs", &DebugConsolePage::SendLogs)("CopyLogs", &DebugConsolePage::CopyLogs)("SaveLogs", &DebugConsolePage::SaveLogs);
}

void DebugConsolePage::OnPageOpened() {
    if (const auto service = foundation::ServiceManager::Get<DebugMenuService>()) {
        // One flag drives both objects, so exactly one of them is set active. Without the service
        // both stay as they were, and the base page opens all the same.
        m_enabledContent->SetActive(!service->ConsoleDisabled());
        m_disabledContent->SetActive(service->ConsoleDisabled());
    } else {
        engine::WriteLog(engine::LogLevel::Error, "Cannot find DebugMenuService service");
    }
    DebugMenuPage::OnPageOpened();
}

void DebugConsolePage::ToggleConsole() {
    engine::Stage& stage = Object().GetStage();
    const auto tell = [&](bool isShown) { MenuNote::Show(stage, isShown ? "The log lies over the game." : "The log is hidden."); };
    if (const auto console = stage.Find<LogConsole>()) {
        console->Object().SetActive(!console->Object().IsActive());
        return tell(console->Object().IsActive());
    }
    // The service is needed just for the first console, as its settings hold the template. A
    // console already in the stage is toggled without it.
    const auto service = foundation::ServiceManager::Get<DebugMenuService>();
    if (!service) return engine::WriteLog(engine::LogLevel::Error, "Cannot toggle Console as Debug Menu Service is null");
    stage.Create(*service->Settings().DebugConsoleTemplate);
    tell(true);
}

void DebugConsolePage::SendLogs() {
    if (const auto console = ConsoleFor("SendLogs", Object().GetStage())) console->SendLogs();
}

void DebugConsolePage::CopyLogs() {
    if (const auto console = ConsoleFor("CopyLogs", Object().GetStage())) console->CopyLogs();
}

void DebugConsolePage::SaveLogs() {
    if (const auto console = ConsoleFor("SaveLogs", Object().GetStage())) console->SaveLogs();
}

}  // namespace debug
