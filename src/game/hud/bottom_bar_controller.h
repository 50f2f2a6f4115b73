#pragma once

#include <optional>
#include <string_view>

#include "kit/framework/flow/flow_state.h"
#include "kit/framework/scenes/shared_states.h"

namespace account {
class IEndOfContentStateProvider;
}
namespace config {
class GameConfigurationService;
}
namespace framework {
class NotificationEvaluatorProviderService;
}
namespace presentation {
class FlowSpyRepeater;
}

namespace hud {

class WorldHUDBottomBarSettings;
class WorldHUDBottomBarTab;

// Keeps one tab of the bottom bar selected: the one that was tapped, or the one of the screen that came to the front.
class BottomBarController : public engine::Living {
public:
    BottomBarController(const framework::NotificationEvaluatorProviderService& notificationEvaluators,
                        presentation::FlowSpyRepeater& flowSpyRepeater, WorldHUDBottomBarSettings& settings,
                        const account::IEndOfContentStateProvider& endOfContentService);

    void ArrangeTabsBasedOnConfiguration(const config::GameConfigurationService& configuration);
    // Makes room for the screen's lower edge, and shares the width among the tabs. Call it once, after the tabs are arranged.
    void Init();
    // Puts on the artwork of the end of content, for those who take part in it.
    void Refresh();
    // Shares the width anew when the window has changed, or a tab has come or gone.
    void Update();

    void FocusOnTab(std::string_view inputName);
    void OnButtonSelected(WorldHUDBottomBarTab& tab);
    WorldHUDBottomBarTab& FocusedTab() const { return *m_currentFocusedTab; }

    void RefreshAllTabImages(bool isInEndOfContent);
    void RefreshThemeableImages(bool isInEndOfContent);

    void Release();

private:
    // What the widths of the tabs depend on.
    struct Room {
        float width = 0;
        float bottomInset = 0;
        int tabs = 0;
        friend bool operator==(const Room&, const Room&) = default;
    };

    void OnFlowStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum newState);
    Room PresentRoom() const;
    void MeasureTabs();
    void OnSwapProgress(float progress);

    const engine::Ref<WorldHUDBottomBarSettings> m_settings;
    presentation::FlowSpyRepeater& m_flowSpyRepeater;
    const account::IEndOfContentStateProvider& m_endOfContentService;

    engine::Ref<WorldHUDBottomBarTab> m_previousFocusedTab;
    engine::Ref<WorldHUDBottomBarTab> m_currentFocusedTab;
    std::optional<framework::AsyncRunner> m_swapSelection;
    Room m_room;
    float m_selectedTabWidth = 0;
    float m_normalTabWidth = 0;
};

}  // namespace hud
