#include "kit/presentation/canvas_effects/curved_rich_text.h"

#include <glm/gtx/rotate_vector.hpp>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/maths/bezier_curve.h"

namespace presentation {

using engine::Label;

static const engine::Registered<CurvedRichText> s_curvedText;

void CurvedRichText::Describe(engine::Fields& f) {
    f("Text", m_text)("Curve", m_curve)("ScaleCurve", m_scaleCurve)("FitInCurve", m_fitInCurve)("RotateChars", m_rotateChars);
    f("UseScaleCurve", m_useScaleCurve)("AlwaysUpdate", m_alwaysUpdate)("UpdateOnTextChanged", m_updateOnTextChanged);
    f("MinScaleValue", m_minScaleValue)("MaxScaleValue", m_maxScaleValue)("MaxCurveYPosition", m_maxCurveYPosition);
    f("UpdateCharsPositions", &CurvedRichText::UpdateCharsPositions);
}

void CurvedRichText::OnCreated() {
    m_text->Characters();  // lays the text out before this component listens for that: the next line handles this first layout
    OnTextLaidOut(*m_text);
    GetEngine().GetDrawing().TextLaidOut.Add(this, &CurvedRichText::OnTextLaidOut);
}

void CurvedRichText::OnTextLaidOut(Label& label) {
    if (m_text != &label) return;
    m_straight = label.Characters();
    m_straightBounds = label.TextBounds();
    if (m_updateOnTextChanged) UpdateCharsPositions();
}

void CurvedRichText::OnUpdate() {
    if (m_alwaysUpdate) UpdateCharsPositions();
}

void CurvedRichText::UpdateCharsPositions() {
    if (!m_text || !m_curve) return;
    m_text->Characters();  // a changed text is laid out first
    if (m_straight.empty()) return;
    m_curve->BakeCurvePoints();
    if (m_useScaleCurve) m_scaleCurve->BakeCurvePoints();
    engine::List<Label::Character> bent = m_straight;
    for (Label::Character& character : bent) Bend(character);
    m_text->SetCharacters(std::move(bent));
}

float CurvedRichText::CurvePosition(float x) const {
    const engine::Rect area = m_fitInCurve ? m_straightBounds : m_text->Object().LocalRect();
    const float width = area.Size().x;
    return width > 0 ? (x - area.min.x) / width : 0.5f;
}

float CurvedRichText::Scale(float curvePosition) const {
    if (!m_useScaleCurve) return 1;
    const float height = m_scaleCurve->GetBakedBalancedApproximateCoordinates(curvePosition).y / m_maxCurveYPosition;
    return m_minScaleValue + height * (m_maxScaleValue - m_minScaleValue);
}

void CurvedRichText::Bend(Label::Character& character) const {
    const glm::vec2 low = character.corners[0], high = character.corners[2];
    const float position = CurvePosition((low.x + high.x) / 2);
    const float scale = Scale(position);
    const float halfWidth = (high.x - low.x) / 2 * scale;
    const float top = low.y + (high.y - low.y) * scale;
    character.corners = {glm::vec2(-halfWidth, low.y), {-halfWidth, top}, {halfWidth, top}, {halfWidth, low.y}};

    const glm::vec2 place = m_curve->GetBakedBalancedApproximateCoordinates(position);
    const glm::vec2 direction = m_curve->GetBakedApproximateLineNormal(position);
    const float angle = m_rotateChars ? std::atan2(direction.y, direction.x) : 0;
    for (glm::vec2& corner : character.corners) corner = glm::rotate(corner, angle) + place;
}

}  // namespace presentation
