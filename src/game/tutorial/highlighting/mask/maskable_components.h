#pragma once

#include <glm/vec2.hpp>
#include <memory>

#include "engine/base/list.h"
#include "game/tutorial/highlighting/finder/object_identifier.h"

namespace engine {
class Button;
class Canvas;
class Graphic;
class Image;
class Material;
}  // namespace engine

namespace framework {
class FIButton;
}

namespace tutorial {

// Widgets whose shape no rectangle fits. They are lifted by a canvas of their own, which is off at other times and sorts above
// the tutorial's, and may wear another material meanwhile.
class MaskableGraphicsComponent : public ObjectIdentifier {
public:
    bool MaskApplied() const { return m_isMaskApplied; }
    virtual void ApplyMask() { SetLifted(true); }
    virtual void RemoveMask() { SetLifted(false); }

    void Describe(engine::Fields& f) override;

private:
    void SetLifted(bool isLifted);

    engine::Ref<engine::Canvas> m_liftingCanvas;
    engine::Shared<engine::Material> m_maskableMaterial, m_defaultMaterial;
    engine::List<engine::Ref<engine::Graphic>> m_graphics;
    bool m_isMaskApplied = false;
};

// A button that can be pressed while it is lifted, also where something lies over it.
class MaskableButtonComponent : public MaskableGraphicsComponent, public engine::IUpdated {
public:
    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    // Whether the button would be pressed although something lies over it. Where it is the frontmost, the engine presses it.
    bool IsHitUnderCover(glm::vec2 pixel) const;

    engine::Ref<framework::FIButton> m_flowInput;
    engine::Ref<engine::Button> m_button;
    bool m_isHeld = false;  // whether a finger or the mouse is down, wherever it is
    glm::vec2 m_pressedAt{0};
    bool m_isPressed = false;
};

class MaskableButtonArrowComponent : public MaskableButtonComponent, public IArrowObjectIdentifier {
public:
    TutorialArrowDirection OverrideDirection() const override { return m_overrideDirection; }
    void Describe(engine::Fields& f) override;

private:
    TutorialArrowDirection m_overrideDirection{};
};

// The mascot, who has a cut-out of the darkening to himself.
class MaskableMrParcelloComponent : public MaskableGraphicsComponent {
public:
    void ApplyMask() override;
    void RemoveMask() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> m_cutOut;
};

}  // namespace tutorial
