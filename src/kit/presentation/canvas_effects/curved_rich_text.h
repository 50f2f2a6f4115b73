#pragma once

#include "engine/base/ref.h"
#include "engine/draw/text/label.h"
#include "engine/scene/component.h"

namespace foundation {
class BezierCurve;
}

namespace presentation {

// Bends a label's letters along a curve, such as a title over its ribbon. The curve lies in the space of the label, from
// the left of the text to its right.
class CurvedRichText : public engine::Component, public engine::IUpdated {
public:
    void UpdateCharsPositions();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void OnTextLaidOut(engine::Label& label);
    // The letter's place along the curve, 0 to 1.
    float CurvePosition(float x) const;
    float Scale(float curvePosition) const;
    void Bend(engine::Label::Character& character) const;

    engine::Ref<engine::Label> m_text;
    engine::Ref<foundation::BezierCurve> m_curve;
    bool m_fitInCurve = false;  // the text fills the whole curve, however short it is; otherwise its rectangle does
    bool m_rotateChars = false;
    bool m_alwaysUpdate = false;  // bends the letters anew in each frame, for a curve that moves
    bool m_updateOnTextChanged = true;

    // Whether the height of a second curve sets the size of the letters along the text.
    bool m_useScaleCurve = false;
    engine::Ref<foundation::BezierCurve> m_scaleCurve;
    float m_minScaleValue = 0;
    float m_maxScaleValue = 1;
    float m_maxCurveYPosition = 100;

    engine::List<engine::Label::Character> m_straight;  // the letters as the label laid them out, before they are bent
    engine::Rect m_straightBounds;
};

}  // namespace presentation
