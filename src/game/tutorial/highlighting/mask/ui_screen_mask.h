#pragma once

#include <array>
#include <memory>

#include "engine/scene/component.h"
#include "game/tutorial/highlighting/mask/rectangle_subdivider.h"

namespace engine {
class Canvas;
class CanvasGroup;
class Image;
class Template;
}  // namespace engine

namespace tutorial {

class ScreenMaskingService;

// One piece of the darkening. A dark one is three strips, with inner corners where it is rounded; a clear one shows only the
// outer corners that round its hole.
class UIScreenMaskObject : public engine::Component {
public:
    void Arrange(const LinkedRect& run);
    void SetAlpha(float alpha);

    void Describe(engine::Fields& f) override;

private:
    using ImageRef = engine::Ref<engine::Image>;
    enum Corner { NW, NE, SW, SE };

    void UpdateAlphaOnActiveImages();

    ImageRef m_wStrip, m_centerStrip, m_eStrip;
    std::array<ImageRef, 4> m_outer, m_inner;  // one for each corner of the piece
    engine::List<ImageRef> m_images;           // the pictures that take on m_alpha
    float m_alpha = 0.5f;
};

// The darkening of a scene's screen, with its holes. It comes and goes softly: a popup often follows, with a darkness of its own, and the
// screen would flash between the two.
class UIScreenMask : public engine::Component, public engine::ILateUpdated {
public:
    void Rebuild(const RectDefinitions& holes);
    void SetAlpha(float alpha);
    void SetActive(bool active);
    void DeregisterFromSystem();

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { RegisterWithSystem(); }
    void OnEnabled() override { RegisterWithSystem(); }
    void OnDisabled() override { DeregisterFromSystem(); }

private:
    void RegisterWithSystem();

    engine::Shared<engine::Template> m_pieceTemplate;
    engine::Ref<engine::SceneObject> m_container;
    engine::Ref<engine::CanvasGroup> m_fading;
    engine::Ref<engine::Canvas> m_loweringCanvas;  // sorts the darkness below all widgets while it fades out
    engine::List<UIScreenMaskObject*> m_pieces;    // pieces that aren't needed are kept for later
    LinkedRects m_runs;
    engine::Ref<ScreenMaskingService> m_service;
};

}  // namespace tutorial
