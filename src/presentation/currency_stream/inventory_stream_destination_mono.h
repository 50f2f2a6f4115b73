#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ClipPlayer;
}

namespace presentation {

// Where icons of won things fly to.
class InventoryStreamDestinationMono : public engine::Component {
public:
    // Plays "InventoryTweenLanded" when one lands.
    engine::Maybe<engine::ClipPlayer> StreamTweenLandedAnimator() const;
    void SetStreamTweenLandedAnimator(engine::Maybe<engine::ClipPlayer> animator);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_streamTweenLandedAnimator;
};

}  // namespace presentation
