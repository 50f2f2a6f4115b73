#pragma once

#include "kit/debug/debug_menu_page.h"

namespace engine {
class Slider;
}

namespace debug {

// Lets the game run slower or faster, also after the page is closed.
class TimeScalePage : public DebugMenuPage {
public:
    void OnSliderChanged(float scale);
    void ResetTimeScale();

    void OnPageOpened() override;
    void OnPageClosed() override;
    void Describe(engine::Fields& f) override;

private:
    void UpdateTimeScaleLabel();

    engine::Ref<engine::Label> m_timeScaleLabel;
    engine::Ref<engine::Slider> m_slider;
};

}  // namespace debug
