#pragma once

#include "engine/base/list.h"
#include "engine/draw/graphic.h"

namespace engine {

class ParticleSystem;

// Draws the particle systems of its object and of those below in the canvas, in the order of the widgets.
class UIParticle : public Graphic {
public:
    // How many units of the canvas are one of the world, in which effects are made.
    static constexpr float k_unitsPerWorldUnit = 100;

    UIParticle() { SetRaycastTarget(false); }

    void Play();
    void Stop();
    bool IsAlive() const;

    List<ParticleSystem*> Systems() const;

    void Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) override;

protected:
    void Build(Shape&, const Rect&, float) override {}
};

}  // namespace engine
