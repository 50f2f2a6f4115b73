#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ClipPlayback;
}

namespace presentation {

// Gives the player time to read a popup that goes by itself when its clip ends. The clip calls StayUntilRead as soon as all is shown,
// and what is left of it then lasts as long as the texts need in the player's language. A touch spares him the pause.
class ReadingPause : public engine::Component, public engine::IUpdated {
public:
    void StayUntilRead();
    void Describe(engine::Fields& f) override;

protected:
    void OnEnabled() override { m_isHurried = false; }
    void OnUpdate() override;

private:
    bool m_isHurried = false;  // whether the player has touched the screen since the popup came
    engine::Ref<engine::ClipPlayback> m_slowed;
};

}  // namespace presentation
