#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"

namespace engine {
class Label;
}

namespace match3 {

class IMatchGameRegulator;
class UIGraph;

// One column of a graph.
class UIGraphBar : public engine::Component {
public:
    // Makes the bar as high as the graph at x.
    void Init(const UIGraph& graph, float x);
};

// Draws a function as a row of bars, with its axes and a needle at the present input.
class UIGraph : public engine::Component {
public:
    void Init(const NumberGraph& graph);
    void SetNeedle(float x);

    const NumberGraph& Graph() const { return m_graph; }
    float HeightAt(float y) const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_needle;
    engine::Ref<engine::SceneObject> m_originX;  // the line at x = 0
    engine::Ref<engine::SceneObject> m_originY;
    engine::Ref<engine::Label> m_minX;
    engine::Ref<engine::Label> m_minY;
    engine::Ref<engine::Label> m_maxX;
    engine::Ref<engine::Label> m_maxY;
    glm::vec2 m_min{0};  // the lowest x and y that the graph shows
    glm::vec2 m_max{1};
    float m_height = 100;  // the height of a bar at the highest y
    NumberGraph m_graph;
};

// The root of a scene in which a level is played.
class IDistributionRegulatorSource {
public:
    virtual ~IDistributionRegulatorSource() = default;
    // The level's regulator; none before the level is set up.
    virtual Maybe<IMatchGameRegulator> DistributionRegulator() = 0;
};

// Shows developers how the level's regulator arrives at its difficulty.
class DistributionRegulatorDebugUI : public engine::Component, public engine::IUpdated {
public:
    // Names the regulator to show. Without this call the page finds the scene's own.
    void Init(IMatchGameRegulator& regulator);
    void OnUpdate() override;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<UIGraph> m_graph;  // shown only for regulators that follow a graph
    engine::Ref<engine::Label> m_debugString;
    engine::Ref<IDistributionRegulatorSource> m_source;  // owns the scene's regulator, which ends with it
    bool m_isFromScene = false;
    Maybe<IMatchGameRegulator> m_regulator;
};

}  // namespace match3
