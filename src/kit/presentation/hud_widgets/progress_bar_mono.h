#pragma once

#include <glm/vec2.hpp>

#include "engine/base/curve.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace engine {
class Image;
class Slider;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {

// A bar that fills up as something is collected, with a text such as "3 / 10". A ProgressBarView drives it.
class ProgressBarMono : public engine::Component {
public:
    // How full the bar is, from 0 to 1.
    virtual void SetSliderValue(float value);
    virtual float GetSliderValue() const;
    virtual float GetNormalisedSliderValue() const;

    // The bar's text, if it has one.
    engine::Maybe<foundation::LocalisedTextLabel> SliderLabel() const { return m_sliderLabel.Get(); }
    // The curve by which the bar fills up: from the share of the time to the share of the way.
    const engine::Curve& SliderPresentCurve() const { return m_sliderPresentCurve; }
    // How many seconds the shortest and the longest way take.
    glm::vec2 MinMaxDuration() const { return m_minMaxDuration; }
    engine::EventList& OnProgressBarAnimationBeginsEvent() { return m_onProgressBarAnimationBeginsEvent; }
    engine::EventList& OnProgressBarAnimationEndsEvent() { return m_onProgressBarAnimationEndsEvent; }

    // The bar's images, for a theme.
    const engine::Ref<engine::Image>& FillImage() const { return m_fillImage; }
    const engine::Ref<engine::Image>& BackgroundImage() const { return m_backgroundImage; }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Slider> m_slider;
    engine::Ref<foundation::LocalisedTextLabel> m_sliderLabel;
    engine::Curve m_sliderPresentCurve = engine::Curve::Linear(0, 0, 1, 1);
    glm::vec2 m_minMaxDuration{0};
    engine::EventList m_onProgressBarAnimationBeginsEvent;
    engine::EventList m_onProgressBarAnimationEndsEvent;
    engine::Ref<engine::Image> m_fillImage;
    engine::Ref<engine::Image> m_backgroundImage;
};

// A bar that is an image of which only a part is shown, such as a ring.
class ImageProgressBarMono : public ProgressBarMono {
public:
    void SetSliderValue(float value) override;
    // The visible share of the image.
    float GetSliderValue() const override;
    float GetNormalisedSliderValue() const override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_image;
    glm::vec2 m_minMaxBoundaries{0, 1};  // the visible shares that stand for empty and full
};

// The bar of one partner of a trade, with the amount that changes hands.
class TradeProgressBarMono : public ProgressBarMono {
public:
    engine::Maybe<foundation::LocalisedTextLabel> TradeAmountLabel() const { return m_tradeAmountLabel.Get(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_tradeAmountLabel;
};

}  // namespace presentation
