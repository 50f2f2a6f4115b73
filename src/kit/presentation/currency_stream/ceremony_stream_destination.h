#pragma once

#include "engine/base/ref.h"

namespace engine {
class ClipPlayer;
class SceneObject;
}  // namespace engine

namespace presentation {

// Where icons of won things fly to, and what moves when they arrive.
class ICeremonyStreamDestination {
public:
    virtual ~ICeremonyStreamDestination() = default;
    virtual engine::SceneObject& StreamDestinationPosition() = 0;
    // The arrival animation is repeated from the first icon's arrival on. When the last icon has come, the repetition that is
    // playing is the last one.
    virtual void PlayArrivalAnimation() = 0;
    virtual void StopArrivalAnimation() = 0;
};

// Plays the clip "InventoryTweenLanded", if there is a player for it.
class CeremonyStreamDestination : public ICeremonyStreamDestination {
public:
    void PlayArrivalAnimation() override;
    void StopArrivalAnimation() override;

    engine::Maybe<engine::ClipPlayer> StreamTweenLandedAnimator() const;
    void SetStreamTweenLandedAnimator(engine::Maybe<engine::ClipPlayer> animator);

protected:
    engine::Ref<engine::ClipPlayer> m_streamTweenLandedAnimator;
};

}  // namespace presentation
