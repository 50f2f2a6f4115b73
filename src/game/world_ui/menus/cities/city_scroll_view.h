#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/pointer_handlers.h"

namespace account {
class GameAccount;
}

namespace board {
class IBoardInfoService;
}

namespace engine {
class ScrollView;
class Template;
class VerticalLayout;
}  // namespace engine

namespace foundation {
class LocalisationManager;
}

namespace world_ui {

class CityViewMono;

// The list of all cities, the first at the bottom. It stands beside its scroll view, whose drags bring up two buttons for a while.
class CityScrollViewMono : public engine::Component, public engine::IUpdated, public engine::IDragHandler {
public:
    enum class ScrollPosition { Top, Current, Bottom };

    // Fills the list, which opens on the player's city.
    void Init(account::GameAccount& account, board::IBoardInfoService& boards, foundation::LocalisationManager& localisation,
              bool disableProgressBar);
    void Release();

    // Scrolls to an end of the list, or stops at the player's city when that lies on the way.
    void ScrollToTop();
    void ScrollToBottom();
    float GetScrollTargetY(ScrollPosition position) const;
    // Scrolls one step towards the target. While the tab is open it is called twice in each frame: by the tab, and by the list
    // itself.
    void Update();

    // Begins to count the time after which the buttons go.
    void StartTimer() { m_idleTime = 0; }
    void ResetTimer(bool stop);

    void OnDragBegin(const engine::PointerEvent&) override;
    void OnDragEnd(const engine::PointerEvent&) override { StartTimer(); }

    void Describe(engine::Fields& f) override;

protected:
    void OnUpdate() override;

private:
    CityViewMono& AddCityView();
    void PrepareForSnap(ScrollPosition target);
    void ShowButtons(bool areShown);

    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Ref<engine::VerticalLayout> m_verticalLayout;  // arranges the cards within the scroll view
    engine::Shared<engine::Template> m_cityViewTemplate;
    engine::Ref<engine::SceneObject> m_topButton, m_bottomButton;
    float m_snapForce = 100;
    int m_playerInactivityTime = 4;  // seconds
    std::string m_comingSoonLocKey = "Info[ComingSoon]";

    engine::List<engine::Ref<CityViewMono>> m_cityViews;
    int m_currentCityIndex = 0;                    // from the top
    std::optional<ScrollPosition> m_scrollTarget;  // where the list is scrolling to by itself
    float m_snapSpeed = 0;                         // units a step
    std::optional<float> m_idleTime;               // seconds since the last drag, until the buttons go
};

}  // namespace world_ui
