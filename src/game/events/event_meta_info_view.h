#pragma once

#include "engine/scene/component.h"
#include "rules/account/progress/level_loss_information.h"

namespace engine {
class Label;
}

namespace events {

// How much of an event's progress hangs on the level that is being played: "x3" beside the event's picture.
class EventMetaInfoView : public engine::Component, public account::IQuantityAtStakeView {
public:
    void Setup(int quantity) override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_multiplierLabel;
};

}  // namespace events
