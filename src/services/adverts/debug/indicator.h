#pragma once

#include "engine/scene/component.h"

namespace adverts {

// A light on a button; a tap puts it out.
class ButtonImageToWhite : public engine::Component {
public:
    // Shows the light green or red.
    void Show(bool isGood);
    void Reset();

    void Describe(engine::Fields& f) override;
};

}  // namespace adverts
