#pragma once

#include "engine/base/living.h"
#include "engine/base/ref.h"

namespace tutorial {

class HighlightingCanvasMono;

// One of the ways in which the tutorial draws the player's eye. The service outlives the scenes; its requests wait while there is no
// canvas.
class IHighlightingService : public engine::Living {
public:
    virtual void Update() {}
    virtual void OnCanvasMonoChanged(engine::Maybe<HighlightingCanvasMono>) {}
    virtual bool Highlighting() const = 0;
};

}  // namespace tutorial
