#pragma once

#include "engine/base/task.h"
#include "kit/debug/debug_menu_page.h"

namespace debug {

// Takes pictures of the game, larger than the screen if wanted.
class MiscPage : public DebugMenuPage {
public:
    // Takes the picture a second later: the menu is put away first, and the tester needs the password again.
    void TakeSuperScreenshot(int scale);

    void Describe(engine::Fields& f) override;

private:
    engine::Task<> InternalDelayedTakeSuperScreenshot();

    int m_pendingScreenShotScale = 1;
};

// Shows and hides the log over the game, and hands it on.
class DebugConsolePage : public DebugMenuPage {
public:
    void ToggleConsole();
    void SendLogs();
    void CopyLogs();
    void SaveLogs();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_enabledContent, m_disabledContent;
};

}  // namespace debug
