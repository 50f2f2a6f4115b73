#pragma once

#include "engine/scene/component.h"
#include "kit/presentation/currency_stream/ceremony_stream_destination.h"

namespace world {

// The place where the coins of a tax land on the board. The tile shows their arrival by itself.
class FreeParkingStreamDestination : public engine::Component, public presentation::ICeremonyStreamDestination {
public:
    engine::SceneObject& StreamDestinationPosition() override { return Object(); }
    void PlayArrivalAnimation() override {}
    void StopArrivalAnimation() override {}
};

}  // namespace world
