/*
 * Shows a regulator on a debug page: its curve as a row of bars with axes and a needle, and its
 * state as text. OnUpdate drops a scene regulator whose source has ended, looks for one in the
 * stage if none is held, then refreshes text and needle. Axes and bars are laid out in Init; after
 * that only the needle moves.
 */
#include "match3/dynamics/spawning/regulator_debug_ui.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "match3/dynamics/spawning/regulator.h"

namespace match3 {

namespace {

const engine::Registered<UIGraphBar> s_bar;
const engine::Registered<UIGraph> s_graph;
const engine::Registered<DistributionRegulatorDebugUI> s_overlay;

// Moves both anchors to a share of the parent's width or height.
void SetAnchors(engine::SceneObject& object, int axis, float share) {
    engine::RectPlacement placement = object.Placement();
    placement.anchorMin[axis] = placement.anchorMax[axis] = share;
    object.SetPlacement(placement);
}

}  // namespace

void UIGraphBar::Init(const UIGraph& graph, float x) {
    engine::RectPlacement placement = Object().Placement();
    placement.sizeDelta.y = graph.HeightAt(graph.Graph().GetValue(x));
    Object().SetPlacement(placement);
}

void UIGraph::Describe(engine::Fields& f) {
    f("Needle", m_needle)("OriginX", m_originX)("OriginY", m_originY);
    f("MinX", m_minX)("MinY", m_minY)("MaxX", m_maxX)("MaxY", m_maxY);
    f("Min", m_min)("Max", m_max)("Height", m_height);
}

void UIGraph::Init(const NumberGraph& graph) {
    // Must come before the bars are filled, since they read the curve back through Graph().
    m_graph = graph;
    // The share of the shown range at which zero lies: from -1 to 3 that is 1 / 4 = 0.25.
    const glm::vec2 origin = -m_min / (m_max - m_min);
    SetAnchors(*m_originX, 0, origin.x);
    SetAnchors(*m_originY, 1, origin.y);
    m_minX->SetText(ToText(m_min.x));
    m_minY->SetText(ToText(m_min.y));
    m_maxX->SetText(ToText(m_max.x));
    m_maxY->SetText(ToText(m_max.y));

    const engine::List<UIGraphBar*> bars = Object().FindAllInChildren<UIGraphBar>();
    const int last = static_cast<int>(bars.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        // Five bars get the shares 0, 0.25, 0.5, 0.75 and 1, so both ends of the range are drawn.
        // A single bar takes 0, which avoids dividing by zero.
        const float share = last > 0 ? static_cast<float>(i) / static_cast<float>(last) : 0;
        bars[i]->Init(*this, Lerp(m_min.x, m_max.x, share));
    }
}

void UIGraph::SetNeedle(float x) { SetAnchors(*m_needle, 0, (x - m_min.x) / (m_max.x - m_min.x)); }
float UIGraph::HeightAt(float y) const { return m_height * (y - m_min.y) / (m_max.y - m_min.y); }

void DistributionRegulatorDebugUI::Describe(engine::Fields& f) { f("Graph", m_graph)("DebugString", m_debugString); }

void DistributionRegulatorDebugUI::Init(IMatchGameRegulator& regulator) {
    m_regulator = regulator;
    const auto* const curve = dynamic_cast<const MGRGraphBase*>(&regulator);
    if (!m_graph) return;
    // A regulator without a curve hides the graph; its text is still shown.
    m_graph->Object().SetActive(curve != nullptr);
    if (curve) m_graph->Init(curve->Graph());
}

void DistributionRegulatorDebugUI::OnUpdate() {
    // A regulator named through Init has no source here and is kept; one from the scene must go
    // before it is used below.
    if (m_isFromScene && !m_source) m_regulator = nullptr;
    if (!m_regulator) {
        m_source = Object().GetStage().Find<IDistributionRegulatorSource>().Get();
        // While the source has no regulator yet this stays false, and the search is repeated on
        // the next update.
        m_isFromScene = m_source && m_source->DistributionRegulator();
        if (m_isFromScene) Init(*m_source->DistributionRegulator());
    }
    if (!m_regulator) return;
    if (m_debugString) m_debugString->SetText(m_regulator->ToText());
    const auto* const curve = dynamic_cast<const MGRGraphBase*>(m_regulator.Get());
    if (m_graph && curve) m_graph->SetNeedle(curve->InputValue());
}

}  // namespace match3
