#pragma once

#include <memory>

#include "engine/draw/camera.h"
#include "engine/scene/component.h"

namespace engine {

class DrawList;
class Drawing;
class Material;

// Base of what is drawn in the world. Cameras draw renderers by sorting layer, order, and then the farther ones first.
class Renderer : public Component {
public:
    int SortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(int layer) { m_sortingLayer = layer; }
    int SortingOrder() const { return m_sortingOrder; }
    void SetSortingOrder(int order) { m_sortingOrder = order; }

    // The material: the asset that all its users share; and a copy for this renderer alone, made when first asked for.
    const std::shared_ptr<Material>& SharedMaterial() const { return m_material; }
    void SetSharedMaterial(std::shared_ptr<Material> material);
    Material& OwnMaterial();

    virtual Bounds WorldBounds() const = 0;
    // The point by whose distance renderers of one order are sorted.
    glm::vec3 SortingPoint() const;
    virtual void Draw(DrawList& list, const Camera& camera) = 0;
    // Called in place of Draw: makes what takes long, so that the frame in which the thing comes into view needn't.
    virtual void WaitOutOfView(const Camera&) {}
    // Whether the thing is solid. Solid things hide what lies behind them, whatever their order.
    virtual bool IsSolid() const { return false; }
    // Softens the edges of a solid thing, when all of them are drawn.
    virtual void DrawEdges(DrawList&, const Camera&) {}
    // Draws the thing's shadow on the solid things, before all that is seen through.
    virtual void DrawShadow(DrawList&) {}

    void Describe(Fields& f) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    Drawing& GetDrawing() const;
    // The material's colour, white without one.
    Colour MaterialColour() const;

private:
    int m_sortingLayer = 0;
    int m_sortingOrder = 0;
    Shared<Material> m_material;
    bool m_ownsMaterial = false;
};

}  // namespace engine
