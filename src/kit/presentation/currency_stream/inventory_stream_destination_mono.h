#pragma once

#include "engine/base/list.h"
#include "engine/scene/component.h"
#include "kit/presentation/currency_stream/ceremony_stream_destination.h"

namespace presentation {

// A destination that is no counter, such as the button to the next level. Icons fly to the first place that is there.
class InventoryStreamDestinationMono : public engine::Component, public CeremonyStreamDestination {
public:
    engine::SceneObject& StreamDestinationPosition() override;
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<engine::SceneObject>> m_alternativePositionSources;
};

}  // namespace presentation
