#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace hud {

// The player's level, beside his picture.
class ProfileLevelNumberMono : public engine::Component {
public:
    engine::Ref<foundation::LocalisedTextLabel> LevelNumberText;

    void Describe(engine::Fields& f) override;
};

}  // namespace hud
