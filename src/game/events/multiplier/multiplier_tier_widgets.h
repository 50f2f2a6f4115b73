#pragma once

#include "engine/base/curve.h"
#include "game/events/ui/reward_tiers_display.h"

namespace engine {
class Mask;
}

namespace hud {
class IMessageDisplayer;
}

namespace events {

// The five multipliers side by side, and a highlight that slides from one to another.
class MultiplierTierView : public engine::Component, public engine::IUpdated {
public:
    static constexpr int k_tiers = 5;

    void SetMultipliers(const engine::List<int>& tiers);
    void AnimateSlider(int tierToStart, int tierToEnd);
    // Moves the highlight; the position is from 0 to 1.
    void SetSliderPosition(float position);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    static constexpr float k_step = 1.0f / (k_tiers - 1);

    struct TextPair {
        engine::Ref<engine::Label> Text;
        engine::Ref<engine::Label> HighlightedText;  // below the mask, so seen only where the highlight is

        void Describe(engine::Fields& f);
    };

    engine::List<TextPair> m_textPairs;
    engine::Ref<engine::Mask> m_maskElement;
    float m_widgetWidth = 0;
    engine::Ref<engine::SceneObject> m_sliderTransform;
    float m_animationTime = 1;
    // how the highlight slides: the share of its way that is left, by the share of time that is left
    engine::Curve m_motionCurve = engine::Curve::Linear(0, 0, 1, 1);

    std::optional<float> m_updateSliderTimer;  // the seconds that are left of a slide
    float m_start = 0, m_end = 0;
};

// A list of rewards whose locked ones answer a tap.
class MultiplierLeaderboardRewardTiersDisplay : public RewardTiersDisplay {
public:
    // Sets what shows the message when a locked reward is tapped. Call it before the rewards are displayed.
    void SetMessageDisplayer(hud::IMessageDisplayer& displayer) { m_messageDisplayer = displayer; }

    void Describe(engine::Fields& f) override;

protected:
    void PostDisplaySetup() override;

private:
    void OnLockedTierPressed();

    std::string m_lockedMessageKey;
    engine::Maybe<hud::IMessageDisplayer> m_messageDisplayer;
};

}  // namespace events
