/*
 * Drives the finale's reward counter from the hero mode service's events. The view's constructor
 * subscribes its handlers and hides the container, which stays hidden until the show event arrives
 * during an active hero mode. Changes of the total rewrite the number, while reward increases and
 * the end of the ceremony switch a pulse and its particles on and off through one shared flag.
 */
#include "game/match_scene/hero_mode/hero_mode_ui.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/particles/trail_renderer.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/progress/hero_mode_service.h"

namespace match_scene {

namespace {

const engine::Registered<HeroModeUIMono> s_heroModeUI;
const engine::Registered<HeroModeTrailEffect> s_trailEffect;

}  // namespace

void HeroModeUIMono::Describe(engine::Fields& f) {
    f("Container", Container)("ProgressBarFillPoint", ProgressBarFillPoint)("ShowHeroModeAnimationState", ShowHeroModeAnimationState);
    f("IncreaseRewardPulseAnimationState", IncreaseRewardPulseAnimationState)("RewardQuantityText", RewardQuantityText);
    f("Animation", Animation)("VFX", VFX);
}

HeroModeUIView::HeroModeUIView(HeroModeUIMono& mono, const presentation::AnimationFSMMono& animation,
                               account::HeroModeService& heroModeService)
    : m_heroModeUIMono(mono), m_animation(animation), m_heroModeService(heroModeService) {
    heroModeService.OnShowHeroModeUI.Add(this, &HeroModeUIView::OnShowHeroModeUI);
    heroModeService.OnRewardIncreased.Add(this, &HeroModeUIView::OnRewardIncreased);
    heroModeService.OnRewardCeremonyComplete.Add(this, &HeroModeUIView::OnRewardCeremonyComplete);
    heroModeService.TotalReward.ValueChanged.Add(this, &HeroModeUIView::OnTotalRewardChanged);
    mono.Container->SetActive(false);
}

void HeroModeUIView::OnShowHeroModeUI() {
    if (!m_heroModeService.IsActive()) return;
    Play(m_heroModeUIMono->ShowHeroModeAnimationState, false);
    m_heroModeUIMono->Container->SetActive(true);
}

void HeroModeUIView::OnTotalRewardChanged(float) {
    if (!m_heroModeUIMono) return;  // the next level has begun, and this one's HUD is being destroyed
    m_heroModeUIMono->RewardQuantityText->SetText(std::to_string(m_heroModeService.TotalRewardAsInt()));
}

void HeroModeUIView::OnRewardIncreased() {
    // The flag is set and its old value read in one step. The first increase finds false and
    // starts the loop; a second one finds true and returns, so a burst of scores does not restart
    // the clip.
    if (std::exchange(m_playingIncreaseRewardAnim, true)) return;
    Play(m_heroModeUIMono->IncreaseRewardPulseAnimationState, true);
    for (const auto& effect : m_heroModeUIMono->VFX) effect->Play();
}

void HeroModeUIView::OnRewardCeremonyComplete() {
    // A ceremony that ends without a single increase finds false here, and there is no pulse to
    // end.
    if (!std::exchange(m_playingIncreaseRewardAnim, false)) return;
    Play(m_heroModeUIMono->IncreaseRewardPulseAnimationState, false);
    for (const auto& effect : m_heroModeUIMono->VFX) effect->Stop();
}

void HeroModeUIView::Play(const std::string& animationState, bool isLooping) {
    const auto clip = m_animation->TryGetClipForState(animationState);
    // A state without a clip, or a clip that yields no playback, is passed over quietly, and the
    // looping flag is then left alone.
    const auto playback = clip ? m_heroModeUIMono->Animation->PlayAlongside(clip) : nullptr;
    if (playback) playback->isLooping = isLooping;
}

void HeroModeTrailEffect::Describe(engine::Fields& f) { f("TrailRenderer", TrailRenderer); }

}  // namespace match_scene
