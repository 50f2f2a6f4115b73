#pragma once

#include "engine/base/list.h"
#include "engine/draw/graphic.h"

namespace engine {

class DrawList;
class ParticleSystem;

// Draws the particle systems of its object and of those below in the canvas, in the order of the widgets. One unit of
// the world is a hundred of the canvas.
class UIParticle : public Graphic {
public:
    UIParticle() { SetRaycastTarget(false); }

    void Play();
    void Stop();
    bool IsAlive() const;

    List<ParticleSystem*> Systems() const;

protected:
    void Build(Shape&, const Rect&, float) override {}
};

}  // namespace engine
