#include "game/sweepstakes/picker/collectible_row.h"

#include "engine/animation/clip.h"
#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/ui_particle.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace sweepstakes {

static const engine::Registered<SweepStakeCollectibleViewSettings> s_collectibleViewSettings;
static const engine::Registered<SweepStakeCardPickerCollectibleListSettings> s_collectibleListSettings;
static const engine::Registered<SweepStakeCollectibleEntryMono> s_collectibleEntry;
static const engine::Registered<SweepStakeCollectibleMono> s_collectible;

void SweepStakeCollectibleViewSettings::Describe(engine::Fields& f) {
    f("Normal", Normal)("Darkened", Darkened)("InactiveIcon", InactiveIcon);
}

void SweepStakeCardPickerCollectibleListSettings::Describe(engine::Fields& f) { f("StaggerDelay", StaggerDelay); }

void SweepStakeCollectibleEntryMono::SetVisibility(bool isLit) {
    if (isLit == std::exchange(m_visibility, isLit)) return;
    if (isLit) {
        m_animation->Play();
        m_particleSystem->Play();
    } else {
        m_animation->Sample(m_animation->DefaultClip(), 0);
    }
}

bool SweepStakeCollectibleEntryMono::IsAnimationPlaying() const { return m_isWaveQueued || m_animation->IsPlaying(); }

void SweepStakeCollectibleEntryMono::OnLateUpdate() {
    if (!m_animation->IsPlaying() && std::exchange(m_isWaveQueued, false)) m_animation->Play("SweepstakesRewardsCard_Wave");
}

void SweepStakeCollectibleEntryMono::StopParticleEffect() { m_particleSystem->Stop(); }

void SweepStakeCollectibleEntryMono::SetSprite(const std::shared_ptr<engine::Sprite>& sprite) {
    for (const auto& image : m_iconImages) image->SetSprite(sprite);
}

void SweepStakeCollectibleEntryMono::SetColour(const engine::Colour& colour) {
    for (const auto& graphic : m_graphics) graphic->SetTint(colour);
}

void SweepStakeCollectibleEntryMono::SetIconColour(const engine::Colour& colour) {
    for (const auto& image : m_iconImages) image->SetColour(colour);
}

void SweepStakeCollectibleEntryMono::Describe(engine::Fields& f) {
    f("Animation", m_animation)("ParticleSystem", m_particleSystem)("IconImages", m_iconImages)("Graphics", m_graphics);
}

void SweepStakeCollectibleMono::Describe(engine::Fields& f) {
    f("EntryTemplate", EntryTemplate)("ListSettings", ListSettings)("ViewSettings", ViewSettings)("Layout", Layout)("Graphics", Graphics);
    f("TargetImage", TargetImage)("TargetAnimation", TargetAnimation)("Animation", Animation)("DarkenFade", DarkenFade);
}

SweepStakeCollectibleView::SweepStakeCollectibleView(SweepStakeCollectibleMono& mono, promo_play::PlayReward symbol,
                                                     const promo_play::EventCardState& card, const std::shared_ptr<engine::Sprite>& sprite)
    : m_mono(mono), m_playReward(std::move(symbol)) {
    mono.DidApplyAnimationProperties.Add(this, &SweepStakeCollectibleView::Tint);
    for (int i = 0; i < card.EventCardConfig.RequiredMatches; ++i) {
        auto& segment = *mono.Object().GetStage().Create(*mono.EntryTemplate, mono.Layout.Get()).Find<SweepStakeCollectibleEntryMono>();
        if (sprite) segment.SetSprite(sprite);
        m_collectibles.Add(&segment);
    }
    if (sprite) mono.TargetImage->SetSprite(sprite);
    mono.TargetAnimation->Sample(mono.TargetAnimation->DefaultClip(), 0);
    Tint();
    Refresh(card);
}

void SweepStakeCollectibleView::Refresh(const promo_play::EventCardState& card) {
    std::size_t matches = 0;
    for (const auto& [slot, revealed] : card.RevealedSlots) matches += revealed.rewardType == m_playReward.rewardType;
    for (std::size_t i = 0; i < m_collectibles.size(); ++i) m_collectibles[i]->SetVisibility(i < matches);
    m_currentState = matches >= m_collectibles.size() ? StateEnum::Rewarding : StateEnum::NotRewarding;
}

void SweepStakeCollectibleView::Update(float seconds) {
    if (m_currentState != StateEnum::Rewarding) return;
    m_time -= seconds;
    if (m_rewardingIndex == m_collectibles.size()) {
        if (std::ranges::none_of(m_collectibles, &SweepStakeCollectibleEntryMono::IsAnimationPlaying))
            m_currentState = StateEnum::NotRewarding;
    } else if (m_time <= 0) {
        m_collectibles[m_rewardingIndex++]->PlayRewardAnimation();
        m_time = m_mono.ListSettings->StaggerDelay;
        if (m_rewardingIndex == m_collectibles.size()) m_mono.TargetAnimation->Play();
    }
}

void SweepStakeCollectibleView::Darken() {
    m_mono.DarkenFade = 0;
    m_mono.Animation->Play();
    for (SweepStakeCollectibleEntryMono* segment : m_collectibles) segment->StopParticleEffect();
}

void SweepStakeCollectibleView::Tint() {
    const SweepStakeCollectibleViewSettings& colours = *m_mono.ViewSettings;
    const auto darkened = [&](const engine::Colour& colour) {
        return engine::Colour::Mix(colour, colours.Darkened, std::clamp(m_mono.DarkenFade, 0.f, 1.f));
    };
    const engine::Colour white;
    for (const auto& graphic : m_mono.Graphics) graphic->SetTint(darkened(white));
    for (SweepStakeCollectibleEntryMono* segment : m_collectibles) {
        segment->SetColour(darkened(white));
        segment->SetIconColour(darkened(segment->Visible() ? white : colours.InactiveIcon));
    }
}

void SweepStakeCollectibleView::Destroy() { m_mono.Object().DestroyNow(); }

}  // namespace sweepstakes
