#include "game/world/city/traffic/navigation_web.h"

#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene_object.h"

namespace world {

bool NavigationWebNodeEvent::TryTrigger(const framework::PrerequisitePackage& prerequisitePackage,
                                        engine::Maybe<INavigationWebNodeEventPackage> package) {
    if (Events.empty() || !Prerequisites.CheckPrerequisites(prerequisitePackage)) return false;
    for (const AssetCall& call : Events) call.Run();
    Triggered.Raise(package);
    return true;
}

void NavigationWebNodeEvent::Describe(engine::Fields& f) { f("Events", Events)("Prerequisites", Prerequisites); }

template <class Zones>
glm::vec3 NavigationWebNode<Zones>::Position() const {
    return Object().Position();
}

template <class Zones>
bool NavigationWebNode<Zones>::IsAvailable(Zones zones, const framework::PrerequisitePackage& package) const {
    return (static_cast<unsigned>(Zone) & static_cast<unsigned>(zones)) != 0 && Prerequisites.CheckPrerequisites(package);
}

template <class Zones>
auto NavigationWebNode<Zones>::GetRandomNode(Zones targetZones, engine::Maybe<NavigationWebNode> previousNode)
    -> engine::Maybe<NavigationWebNode> {
    if (WayPoints.size() == 1) return WayPoints.front().Get();
    m_nodeSearchBuffer.clear();
    for (const auto& node : WayPoints) {
        if (node && node.Get() != previousNode.Get() && node->IsAvailable(targetZones, m_prerequisitePackage))
            m_nodeSearchBuffer.Add(node.Get());
    }
    if (m_nodeSearchBuffer.empty()) return previousNode;
    return GetEngine().GetDrawing().EffectsRandom().Choose(m_nodeSearchBuffer);
}

template <class Zones>
void NavigationWebNode<Zones>::TriggerEvents(const engine::List<std::shared_ptr<NavigationWebNodeEvent>>& events,
                                             engine::Maybe<INavigationWebNodeEventPackage> package) const {
    for (const auto& event : events) {
        if (event) event->TryTrigger(EventsPrerequisitePackage(), package);
    }
}

template <class Zones>
void NavigationWebNode<Zones>::Refresh() {
    constexpr float k_halfSize = 0.125f;
    const glm::vec2 onGround(Position().x, Position().z);
    m_bounds = {onGround - k_halfSize, onGround + k_halfSize};
}

template <class Zones>
void NavigationWebNode<Zones>::Describe(engine::Fields& f) {
    f("WayPoints", WayPoints)("Zone", Zone)("Prerequisites", Prerequisites)("ArriveEvents", ArriveEvents)("LeaveEvents", LeaveEvents);
}

template <class Zones>
void NavigationWebParent<Zones>::Init(NodeList nodes) {
    Nodes = std::move(nodes);
    if (!Nodes.empty()) RootNode = Nodes.front();
}

template <class Zones>
void NavigationWebParent<Zones>::Describe(engine::Fields& f) {
    f("Nodes", Nodes)("RootNode", RootNode)("JoiningCPOffset", JoiningCPOffset)("SplineSteps", SplineSteps);
}

template <class Zones>
void NavigationWebParent<Zones>::Check(engine::AssetReader& reader) {
    constexpr int k_mostSteps = 100;
    if (SplineSteps < 1 || SplineSteps > k_mostSteps) reader.AddProblem(fmt::format("a hop can't have {} points", SplineSteps));
}

template <class Zones>
auto NavigationWebManager<Zones>::PopulateListWithAvailableNodes(Zones zone) const -> engine::List<Node*> {
    const framework::PrerequisitePackage package = NodePrerequisitePackage();
    engine::List<Node*> available;
    for (const auto& node : NavigationWebParent().Nodes) {
        if (node && node->IsAvailable(zone, package)) available.Add(node.Get());
    }
    return available;
}

template <class Zones>
auto NavigationWebManager<Zones>::GetNearestNode(const glm::vec3& startPos, Zones zone) const -> engine::Maybe<Node> {
    const engine::List<Node*> nodes = PopulateListWithAvailableNodes(zone);
    if (nodes.empty()) return {};
    return std::ranges::min(nodes, {}, [&](const Node* node) { return glm::distance(node->Position(), startPos); });
}

template class NavigationWebNode<ZoneFlags>;
template class NavigationWebParent<ZoneFlags>;
template class NavigationWebManager<ZoneFlags>;

static const engine::Registered<NavigationWebNodeEvent> s_navigationWebNodeEvent;
static const engine::Registered<GameNavigationWebNode> s_gameNavigationWebNode;
static const engine::Registered<GameNavigationWebParent> s_gameNavigationWebParent;

}  // namespace world
