#pragma once

#include "kit/debug/debug_menu_page.h"

namespace engine {
class Canvas;
class Toggle;
}  // namespace engine

namespace debug {

// For testers who film or check the game: shows where it is touched and what can be touched in the world, hides the widgets, and logs
// which of them each touch meets.
class QAToolsPage : public DebugMenuPage {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnToggleShowInput(bool value) { SetInputTracerEnabled(value); }
    void OnToggleShowColliders(bool value);
    void OnToggleUI(bool value);
    void OnToggleLogWidgets(bool value);
    void SetInputTracerEnabled(bool enabled);

    engine::Ref<engine::Toggle> m_showInputToggle, m_showCollidersToggle, m_hideUIToggle, m_logWidgetsToggle;
    engine::Shared<engine::Template> m_tracerTemplate;
    engine::Ref<engine::SceneObject> m_tracer;  // made when it is first wanted
    engine::List<engine::Ref<engine::Canvas>> m_hiddenCanvases;
};

}  // namespace debug
