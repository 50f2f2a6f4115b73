#pragma once

#include <glm/vec2.hpp>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace engine {

class Camera;
class CanvasContent;

// Where a canvas stands. Overlay lies on top of everything, one unit of the world to a pixel. Camera stands before a camera and fills its
// view. World is a sheet anywhere in space.
enum class CanvasSpace { Overlay, Camera, World };

// The root of a tree of widgets. On the screen it is scaled so that the size for which the widgets were drawn, 1080
// by 1920, just fits; its rectangle then covers the whole screen.
class Canvas : public Component, public IUpdated {
public:
    Canvas();
    ~Canvas() override;

    // This canvas or, if it lies within others, the outermost of these, which says where they all stand.
    const Canvas& Root() const;
    bool IsRoot() const { return &Root() == this; }

    CanvasSpace Space() const { return Root().m_space; }
    void SetSpace(CanvasSpace space);

    // The camera that sees the canvas: the main one when none is set. None for an overlay.
    Maybe<Camera> GetCamera() const;
    void SetCamera(Maybe<Camera> camera);
    // How far the canvas stands from the camera.
    float PlaneDistance() const { return m_planeDistance; }

    // The order among canvases: higher ones are drawn later. A canvas inside another one only has an order of its own when it says so.
    int SortingLayer() const { return m_sortingLayer; }
    void SetSortingLayer(int layer) { m_sortingLayer = layer; }
    int SortOrder() const { return m_sortOrder; }
    void SetSortOrder(int order) { m_sortOrder = order; }
    bool OverridesSorting() const { return m_overridesSorting; }
    void SetOverridesSorting(bool overrides) { m_overridesSorting = overrides; }

    glm::vec2 ReferenceSize() const { return m_referenceSize; }
    void SetReferenceSize(glm::vec2 size);
    // How many pixels of the screen are one unit of a canvas that is fitted to it: the reference size, in the middle of the screen, reaches
    // under no notch or bar.
    float ScaleFactor() const;

    // Turn points of the screen, in pixels, into points of the world and back. A point of the screen lies on the canvas' sheet.
    glm::vec3 ScreenToWorld(glm::vec2 screenPoint) const;
    glm::vec2 WorldToScreen(const glm::vec3& worldPoint) const;
    // Where a rectangle in the space of one of its widgets lies on the screen, upright whatever the widget's turn.
    Rect OnScreen(const SceneObject& widget, const Rect& rect) const;

    // Fits the rectangle to the screen; happens by itself at the begin of each frame and before drawing.
    void Fit();

    // The canvas' widgets in their order.
    CanvasContent& Content();

    void OnUpdate() override { Fit(); }
    int OrderNumber() const override { return -10000; }
    void Describe(Fields& f) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    CanvasSpace m_space = CanvasSpace::Overlay;
    Ref<Camera> m_camera;
    float m_planeDistance = 10;
    int m_sortingLayer = 0;
    int m_sortOrder = 0;
    bool m_overridesSorting = false;
    glm::vec2 m_referenceSize{1080, 1920};
    std::unique_ptr<CanvasContent> m_content;
};

}  // namespace engine
