#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Canvas;
class TouchReceiver;
}  // namespace engine

namespace debug {

class DebugMenuService;

// The button that opens the testers' menu, after as many taps as the settings say. While these keep the menu shut, its canvas is
// neither seen nor touched.
class DebugMenuAccessButton : public engine::Component, public engine::IUpdated {
public:
    void ShowDebugMenu();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override { SetUsable(false); }

private:
    engine::Maybe<DebugMenuService> Service();
    void SetUsable(bool usable);

    engine::Ref<engine::TouchReceiver> m_canvasRaycaster;
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<DebugMenuService> m_debugMenuService;
    int m_numClicks = 0;
};

}  // namespace debug
