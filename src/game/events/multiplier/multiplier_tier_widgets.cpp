#include "game/events/multiplier/multiplier_tier_widgets.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/mask.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "game/hud/medallions/medallion_input.h"
#include "kit/foundation/log_utils.h"

namespace events {

static const engine::Registered<MultiplierTierView> s_multiplierTierView;
static const engine::Registered<MultiplierLeaderboardRewardTiersDisplay> s_multiplierRewardTiersDisplay;

void MultiplierTierView::TextPair::Describe(engine::Fields& f) { f("Text", Text)("HighlightedText", HighlightedText); }

void MultiplierTierView::Describe(engine::Fields& f) {
    f("TextPairs", m_textPairs)("MaskElement", m_maskElement)("WidgetWidth", m_widgetWidth)("SliderTransform", m_sliderTransform);
    f("AnimationTime", m_animationTime)("MotionCurve", m_motionCurve);
}

void MultiplierTierView::SetMultipliers(const engine::List<int>& tiers) {
    if (tiers.Count() != k_tiers) return foundation::LogUtils::WarningLog("MultiplierTierView expects exactly 5 tiers");
    for (int i = 0; i < k_tiers; ++i) {
        const std::string text = "x" + std::to_string(tiers[i]);
        m_textPairs[i].Text->SetText(text);
        m_textPairs[i].HighlightedText->SetText(text);
    }
}

void MultiplierTierView::AnimateSlider(int tierToStart, int tierToEnd) {
    m_start = static_cast<float>(tierToStart) * k_step;
    m_end = static_cast<float>(tierToEnd) * k_step;
    m_updateSliderTimer = tierToStart == tierToEnd ? std::nullopt : std::optional(m_animationTime);
    SetSliderPosition(m_start);
}

void MultiplierTierView::SetSliderPosition(float position) {
    const float way = m_maskElement->Object().LocalRect().Size().x - m_widgetWidth;
    engine::RectPlacement slider = m_sliderTransform->Placement();
    slider.anchoredPosition.x = (position - 0.5f) * way;
    m_sliderTransform->SetPlacement(slider);
    const glm::vec4 padding = m_maskElement->GetPadding();
    m_maskElement->SetPadding({way * position, padding.y, way * (1 - position), padding.w});
}

void MultiplierTierView::OnUpdate() {
    if (!m_updateSliderTimer) return;
    const float left = std::max(*m_updateSliderTimer - GetEngine().Time().Delta(), 0.0f);
    m_updateSliderTimer = left > 0 ? std::optional(left) : std::nullopt;
    const float share = std::clamp(m_motionCurve.Evaluate(left > 0 ? left / m_animationTime : 0), 0.0f, 1.0f);
    SetSliderPosition(m_end + (m_start - m_end) * share);
}

void MultiplierLeaderboardRewardTiersDisplay::Describe(engine::Fields& f) {
    RewardTiersDisplay::Describe(f);
    f("LockedMessageKey", m_lockedMessageKey);
}

void MultiplierLeaderboardRewardTiersDisplay::PostDisplaySetup() {
    RewardTiersDisplay::PostDisplaySetup();
    for (const auto& item : DisplayItems()) {
        if (item->Locked())
            item->FIButton->Object().Find<engine::Button>()->Clicked().Add(this,
                                                                           &MultiplierLeaderboardRewardTiersDisplay::OnLockedTierPressed);
    }
}

void MultiplierLeaderboardRewardTiersDisplay::OnLockedTierPressed() { m_messageDisplayer->DisplayMessageWithKey(m_lockedMessageKey); }

}  // namespace events
