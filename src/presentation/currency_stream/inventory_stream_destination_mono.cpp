#include "presentation/currency_stream/inventory_stream_destination_mono.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace presentation {

namespace {

const engine::Registered<InventoryStreamDestinationMono> s_inventoryStreamDestination;

}  // namespace

engine::Maybe<engine::ClipPlayer> InventoryStreamDestinationMono::StreamTweenLandedAnimator() const {
    return m_streamTweenLandedAnimator.Get();
}

void InventoryStreamDestinationMono::SetStreamTweenLandedAnimator(engine::Maybe<engine::ClipPlayer> animator) {
    m_streamTweenLandedAnimator = animator.Get();
}

void InventoryStreamDestinationMono::Describe(engine::Fields& f) { f("StreamTweenLandedAnimator", m_streamTweenLandedAnimator); }

}  // namespace presentation
