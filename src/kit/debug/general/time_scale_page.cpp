#include "kit/debug/general/time_scale_page.h"

#include <fmt/core.h>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/ui/slider.h"

namespace debug {

static const engine::Registered<TimeScalePage> s_timeScalePage;

void TimeScalePage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("TimeScaleLabel", m_timeScaleLabel)("Slider", m_slider)("ResetTimeScale", &TimeScalePage::ResetTimeScale);
}

void TimeScalePage::OnPageOpened() {
    m_slider->Changed().Clear();
    m_slider->Changed().Add(this, &TimeScalePage::OnSliderChanged);
    UpdateTimeScaleLabel();
    m_slider->SetValue(GetEngine().Time().Scale());
    DebugMenuPage::OnPageOpened();
}

void TimeScalePage::OnPageClosed() { m_slider->Changed().Clear(); }

void TimeScalePage::OnSliderChanged(float scale) {
    GetEngine().Time().SetScale(scale);
    UpdateTimeScaleLabel();
}

void TimeScalePage::ResetTimeScale() {
    GetEngine().Time().SetScale(1);
    m_slider->SetValue(1);
    UpdateTimeScaleLabel();
}

void TimeScalePage::UpdateTimeScaleLabel() {
    m_timeScaleLabel->SetText(fmt::format("TimeScale: {:.0f}%", GetEngine().Time().Scale() * 100));
}

}  // namespace debug
