#include "kit/presentation/currency_stream/ceremony_stream_destination.h"

#include "engine/animation/clip_player.h"

namespace presentation {

namespace {

constexpr const char* k_inventoryStreamLandedAnimName = "InventoryTweenLanded";

}  // namespace

void CeremonyStreamDestination::PlayArrivalAnimation() {
    if (!m_streamTweenLandedAnimator) return;
    engine::ClipPlayer& animator = *m_streamTweenLandedAnimator;
    if (!animator.IsPlaying(k_inventoryStreamLandedAnimName)) animator.Play(k_inventoryStreamLandedAnimName);
    if (const auto pulse = animator.Playback(k_inventoryStreamLandedAnimName)) pulse->isLooping = true;
}

void CeremonyStreamDestination::StopArrivalAnimation() {
    if (!m_streamTweenLandedAnimator) return;
    if (const auto pulse = m_streamTweenLandedAnimator->Playback(k_inventoryStreamLandedAnimName)) pulse->isLooping = false;
}

engine::Maybe<engine::ClipPlayer> CeremonyStreamDestination::StreamTweenLandedAnimator() const { return m_streamTweenLandedAnimator.Get(); }

void CeremonyStreamDestination::SetStreamTweenLandedAnimator(engine::Maybe<engine::ClipPlayer> animator) {
    m_streamTweenLandedAnimator = animator.Get();
}

}  // namespace presentation
