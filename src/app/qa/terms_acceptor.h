#pragma once

#include <string_view>

#include "engine/scene/component.h"

namespace engine {
class Stage;
}

namespace qa {

// Ticks the box and accepts the terms when the start asks for that, in runs without a player.
class TermsAcceptor : public engine::Component, public engine::IUpdated {
public:
    // Adds an acceptor that works for the rest of the run.
    static void AddTo(engine::Stage& stage);
    // Accepts once, if the start asks now.
    static void TryAccept(const engine::Stage& stage, std::string_view acceptButton);

protected:
    void OnUpdate() override;
};

}  // namespace qa
