/*
 * Finds where icons fly to, from a list of scene objects set as data, with the component's own
 * object as the last resort.
 */
#include "kit/presentation/currency_stream/inventory_stream_destination_mono.h"

#include "engine/animation/clip_player.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace presentation {

namespace {

const engine::Registered<InventoryStreamDestinationMono> s_inventoryStreamDestination;

}  // namespace

engine::SceneObject& InventoryStreamDestinationMono::StreamDestinationPosition() {
    // List order is priority. The choice is made anew on each call, so switching an object on or
    // off can move the destination.
    for (const auto& source : m_alternativePositionSources) {
        if (source && source->IsActive()) return *source;
    }
    return Object();
}

void InventoryStreamDestinationMono::Describe(engine::Fields& f) {
    f("AlternativePositionSources", m_alternativePositionSources)("StreamTweenLandedAnimator", m_streamTweenLandedAnimator);
}

}  // namespace presentation
