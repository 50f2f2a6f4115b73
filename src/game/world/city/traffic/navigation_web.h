#pragma once

#include <glm/vec3.hpp>
#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/listeners.h"
#include "engine/scene/component.h"
#include "game/world/city/asset_call.h"
#include "kit/foundation/utils/quadtree.h"
#include "kit/framework/conditions/prerequisite.h"

namespace world {

// What a traveller hands to the events of the nodes that it passes.
class INavigationWebNodeEventPackage {
public:
    virtual ~INavigationWebNodeEventPackage() = default;
};

// Something that happens when a traveller arrives at a node or leaves it.
class NavigationWebNodeEvent : public engine::Asset {
public:
    engine::List<AssetCall> Events;
    framework::PrerequisiteCollection Prerequisites;
    // Raised with the package that the traveller has handed over.
    engine::Listeners<engine::Maybe<INavigationWebNodeEventPackage>> Triggered;

    // Triggers the events; false when there are none or the node's conditions aren't met.
    bool TryTrigger(const framework::PrerequisitePackage& prerequisitePackage, engine::Maybe<INavigationWebNodeEventPackage> package);

    void Describe(engine::Fields& f) override;
};

// A way point, which knows those to which one may go on from it. `Zones` is an enumeration of flags.
template <class Zones>
class NavigationWebNode : public engine::Component, public foundation::IQuadtreeContent {
public:
    engine::List<engine::Ref<NavigationWebNode>> WayPoints;
    Zones Zone{};
    framework::PrerequisiteCollection Prerequisites;
    engine::List<std::shared_ptr<NavigationWebNodeEvent>> ArriveEvents, LeaveEvents;

    glm::vec3 Position() const;
    bool IsAvailable(Zones zones, const framework::PrerequisitePackage& package) const;

    // The values against which the conditions of the next way points are tested.
    void SetPrerequisitePackage(framework::PrerequisitePackage package) { m_prerequisitePackage = std::move(package); }
    // Picks one of the available way points, but not the one that the traveller comes from, unless there is no other. A single way point is
    // taken whatever it is.
    engine::Maybe<NavigationWebNode> GetRandomNode(Zones targetZones, engine::Maybe<NavigationWebNode> previousNode);

    void TriggerArriveEvents(engine::Maybe<INavigationWebNodeEventPackage> package) const { TriggerEvents(ArriveEvents, package); }
    void TriggerLeaveEvents(engine::Maybe<INavigationWebNodeEventPackage> package) const { TriggerEvents(LeaveEvents, package); }

    // The node's place in a quadtree: a small square on the ground, where it stood at the last refresh.
    void Refresh();
    engine::Rect Bounds() const override { return m_bounds; }
    void SetParent(foundation::Quadtree* parent) override { m_quadTreeParent = parent; }

    void Describe(engine::Fields& f) override;

private:
    virtual framework::PrerequisitePackage EventsPrerequisitePackage() const = 0;
    void TriggerEvents(const engine::List<std::shared_ptr<NavigationWebNodeEvent>>& events,
                       engine::Maybe<INavigationWebNodeEventPackage> package) const;

    framework::PrerequisitePackage m_prerequisitePackage;
    engine::List<NavigationWebNode*> m_nodeSearchBuffer;
    engine::Rect m_bounds;
    foundation::Quadtree* m_quadTreeParent = nullptr;
};

// All nodes of a web, and how the paths between them are rounded.
template <class Zones>
class NavigationWebParent : public engine::Component {
public:
    using NodeList = engine::List<engine::Ref<NavigationWebNode<Zones>>>;

    NodeList Nodes;
    engine::Ref<NavigationWebNode<Zones>> RootNode;
    float JoiningCPOffset = 0;  // as a share of a hop's length
    int SplineSteps = 1;        // points of a hop

    void Init(NodeList nodes);

    void Describe(engine::Fields& f) override;
    void Check(engine::AssetReader& reader) override;
};

// Finds nodes of a web. Nobody plans routes on it: travellers go from neighbour to neighbour.
template <class Zones>
class NavigationWebManager {
public:
    using Node = NavigationWebNode<Zones>;
    using Parent = world::NavigationWebParent<Zones>;

    virtual ~NavigationWebManager() = default;

    void SetNavigationWebParent(Parent& parent) { m_navigationWebParent = parent; }
    Parent& NavigationWebParent() const { return *m_navigationWebParent; }

    // The nodes in one of the zones whose conditions are met.
    engine::List<Node*> PopulateListWithAvailableNodes(Zones zone) const;
    engine::Maybe<Node> GetNearestNode(const glm::vec3& startPos, Zones zone) const;

private:
    virtual framework::PrerequisitePackage NodePrerequisitePackage() const = 0;

    engine::Ref<Parent> m_navigationWebParent;
};

// The web of the city's roads. The conditions of its nodes' events are tested against an empty package.
enum class ZoneFlags { Outside = 1 };

class GameNavigationWebNode : public NavigationWebNode<ZoneFlags> {
    framework::PrerequisitePackage EventsPrerequisitePackage() const override { return {}; }
};

class GameNavigationWebParent : public NavigationWebParent<ZoneFlags> {};

class GameNavigationWebManager : public NavigationWebManager<ZoneFlags> {
    framework::PrerequisitePackage NodePrerequisitePackage() const override { return {}; }
};

}  // namespace world
