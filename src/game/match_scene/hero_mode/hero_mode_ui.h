#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace account {
class HeroModeService;
}

namespace engine {
class ClipPlayer;
class ParticleSystem;
class SceneObject;
class TrailRenderer;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class AnimationFSMMono;
}

namespace match_scene {

// The counter in the HUD's top bar that fills while the specials go off at the end of a won level.
class HeroModeUIMono : public engine::Component {
public:
    engine::Ref<engine::SceneObject> Container;             // shown only in the finale
    engine::Ref<engine::SceneObject> ProgressBarFillPoint;  // where scores fly to
    std::string ShowHeroModeAnimationState;
    std::string IncreaseRewardPulseAnimationState;
    engine::Ref<foundation::LocalisedTextLabel> RewardQuantityText;
    engine::Ref<engine::ClipPlayer> Animation;
    engine::List<engine::Ref<engine::ParticleSystem>> VFX;

    void Describe(engine::Fields& f) override;
};

// Shows the counter and lets it pulse while scores arrive. The clips are those that the top bar knows by name.
class HeroModeUIView : public engine::Living {
public:
    HeroModeUIView(HeroModeUIMono& mono, const presentation::AnimationFSMMono& animation, account::HeroModeService& heroModeService);

private:
    void OnShowHeroModeUI();
    void OnTotalRewardChanged(float total);
    void OnRewardIncreased();
    void OnRewardCeremonyComplete();
    void Play(const std::string& animationState, bool isLooping);

    const engine::Ref<HeroModeUIMono> m_heroModeUIMono;
    const engine::Ref<const presentation::AnimationFSMMono> m_animation;
    const account::HeroModeService& m_heroModeService;
    bool m_playingIncreaseRewardAnim = false;
};

// The trail that flies from the moves' counter to the board, where it becomes a special.
class HeroModeTrailEffect : public engine::Component {
public:
    engine::Ref<engine::TrailRenderer> TrailRenderer;

    void Describe(engine::Fields& f) override;
};

}  // namespace match_scene
