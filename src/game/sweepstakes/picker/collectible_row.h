#pragma once

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/listeners.h"
#include "engine/scene/component.h"
#include "services/promo_play/event_card.h"

namespace engine {
class ClipPlayer;
class Graphic;
class Image;
class Sprite;
class Template;
class UIParticle;
}  // namespace engine

// The row above a scratch card: for each symbol that can win, how many of it have been uncovered.
namespace sweepstakes {

class SweepStakeCollectibleViewSettings : public engine::Asset {
public:
    engine::Colour Normal, Darkened, InactiveIcon;

    void Describe(engine::Fields& f) override;
};

class SweepStakeCardPickerCollectibleListSettings : public engine::Asset {
public:
    float StaggerDelay = 0;  // seconds between two steps of the wave

    void Describe(engine::Fields& f) override;
};

// One of the matches that a symbol needs. Its default clip lights it.
class SweepStakeCollectibleEntryMono : public engine::Component, public engine::ILateUpdated {
public:
    bool Visible() const { return m_visibility; }
    void SetVisibility(bool isLit);
    // Plays the animation when what plays now has ended.
    void PlayRewardAnimation() { m_isWaveQueued = true; }
    bool IsAnimationPlaying() const;
    void StopParticleEffect();

    void SetSprite(const std::shared_ptr<engine::Sprite>& sprite);
    void SetColour(const engine::Colour& colour);
    void SetIconColour(const engine::Colour& colour);

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;
    engine::Ref<engine::UIParticle> m_particleSystem;
    engine::List<engine::Ref<engine::Image>> m_iconImages;
    engine::List<engine::Ref<engine::Graphic>> m_graphics;
    bool m_visibility = false;
    bool m_isWaveQueued = false;
};

class SweepStakeCollectibleMono : public engine::Component {
public:
    engine::Shared<engine::Template> EntryTemplate;
    engine::Shared<SweepStakeCardPickerCollectibleListSettings> ListSettings;
    engine::Shared<SweepStakeCollectibleViewSettings> ViewSettings;
    engine::Ref<engine::SceneObject> Layout;
    engine::List<engine::Ref<engine::Graphic>> Graphics;
    engine::Ref<engine::Image> TargetImage;
    engine::Ref<engine::ClipPlayer> TargetAnimation;  // plays when the symbol has won
    engine::Ref<engine::ClipPlayer> Animation;        // plays when another symbol has won, and moves DarkenFade from 0 to 1
    float DarkenFade = 0;
    engine::Listeners<> DidApplyAnimationProperties;

    void Describe(engine::Fields& f) override;

protected:
    void OnFieldsAnimated() override { DidApplyAnimationProperties.Raise(); }
};

// One symbol with its matches. When the last one is lit, a wave runs along them.
class SweepStakeCollectibleView : public engine::Living {
public:
    enum class StateEnum { NotRewarding, Rewarding };

    // The symbol's sprite may be none.
    SweepStakeCollectibleView(SweepStakeCollectibleMono& mono, promo_play::PlayReward symbol, const promo_play::EventCardState& card,
                              const std::shared_ptr<engine::Sprite>& sprite);

    StateEnum CurrentState() const { return m_currentState; }
    void Refresh(const promo_play::EventCardState& card);
    void Update(float seconds);
    // Called when another symbol has won.
    void Darken();
    void Destroy();

private:
    void Tint();

    SweepStakeCollectibleMono& m_mono;
    const promo_play::PlayReward m_playReward;
    engine::List<SweepStakeCollectibleEntryMono*> m_collectibles;
    float m_time = 0;  // until the wave's next step
    std::size_t m_rewardingIndex = 0;
    StateEnum m_currentState = StateEnum::NotRewarding;
};

}  // namespace sweepstakes
