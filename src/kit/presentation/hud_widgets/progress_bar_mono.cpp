/*
 * Gives progress bars one way to set and read how full they are. The plain bar leaves this to a
 * slider, while the image bar overrides all three accessors and maps the value to a visible share
 * of its image, so it never touches the slider there.
 */
#include "kit/presentation/hud_widgets/progress_bar_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/ui/slider.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace presentation {

namespace {

const engine::Registered<ProgressBarMono> s_progressBar;
const engine::Registered<ImageProgressBarMono> s_imageProgressBar;
const engine::Registered<TradeProgressBarMono> s_tradeProgressBar;

}  // namespace

void ProgressBarMono::Describe(engine::Fields& f) {
    f("Slider", m_slider)("SliderLabel", m_sliderLabel)("SliderPresentCurve", m_sliderPresentCurve)("MinMaxDuration", m_minMaxDuration);
    f("OnProgressBarAnimationBeginsEvent", m_onProgressBarAnimationBeginsEvent);
    f("OnProgressBarAnimationEndsEvent", m_onProgressBarAnimationEndsEvent);
    f("FillImage", m_fillImage)("BackgroundImage", m_backgroundImage);
}

// The slider is used unchecked here and in the two getters, so a plain bar must have one.
void ProgressBarMono::SetSliderValue(float value) { m_slider->SetNormalisedValue(value); }
// This is in the slider's own units, unlike the normalised value below.
float ProgressBarMono::GetSliderValue() const { return m_slider->Value(); }
float ProgressBarMono::GetNormalisedSliderValue() const { return m_slider->NormalisedValue(); }

void ImageProgressBarMono::Describe(engine::Fields& f) {
    // Without this call the fields shared by all bars would not be described for this type.
    ProgressBarMono::Describe(f);
    f("Image", m_image)("MinMaxBoundaries", m_minMaxBoundaries);
}

void ImageProgressBarMono::SetSliderValue(float value) {
    // With boundaries of 0.1 and 0.9, a value of 0.25 shows 0.3 of the image. Values outside 0 to
    // 1 stop at the boundaries.
    m_image->SetFillAmount(glm::mix(m_minMaxBoundaries.x, m_minMaxBoundaries.y, glm::clamp(value, 0.f, 1.f)));
}

float ImageProgressBarMono::GetSliderValue() const { return m_image->FillAmount(); }

float ImageProgressBarMono::GetNormalisedSliderValue() const {
    const float range = m_minMaxBoundaries.y - m_minMaxBoundaries.x;
    // Reverses the mapping of SetSliderValue: 0.3 less 0.1, divided by the range of 0.8, is 0.25
    // again.
    return (m_image->FillAmount() - m_minMaxBoundaries.x) * foundation::MathExtensions::Reciprocal(range);
}

void TradeProgressBarMono::Describe(engine::Fields& f) {
    ProgressBarMono::Describe(f);
    f("TradeAmountLabel", m_tradeAmountLabel);
}

}  // namespace presentation
