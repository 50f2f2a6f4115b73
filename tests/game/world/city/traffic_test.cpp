#include <gmock/gmock.h>

#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "game/world/city/traffic/world_entity_states.h"
#include "game/world/city/traffic/world_vehicle.h"
#include "test_engine.h"

namespace world {
namespace {

class TrafficTest : public testing::Test {
protected:
    struct Never : framework::IPrerequisite {
        bool IsMet(const framework::PrerequisitePackage&) const override { return false; }
    };
    struct Diary : engine::Asset {
        void Note(std::string what) { text += what + " "; }
        void Describe(engine::Fields& f) override { f("Note", &Diary::Note); }
        std::string text;
    };
    struct Rock : IWorldEntityCollider {
        Rock(glm::vec3 position, float radius) : position(position), radius(radius) {}
        WorldEntityBoundingShape BoundingShape() const override { return {radius}; }
        glm::vec3 Position() const override { return position; }
        glm::vec3 position;
        float radius;
    };

    TrafficTest() {
        web.SetNavigationWebParent(parent);
        traveller.Zone = ZoneFlags::Outside;
    }

    GameNavigationWebNode& Node(float x, float z) {
        auto& node = stage.Create("Node").Add<GameNavigationWebNode>();
        node.Object().SetPosition({x, 0, z});
        node.Zone = ZoneFlags::Outside;
        parent.Nodes.Add(node);
        return node;
    }
    std::shared_ptr<NavigationWebNodeEvent> Noting(const std::string& what) {
        auto event = std::make_shared<NavigationWebNodeEvent>();
        AssetCall& call = event->Events.emplace_back();
        call.target = diary;
        call.name = "Note";
        call.text = what;
        return event;
    }
    WorldVehicleMono& MakeCar() {
        auto& made = stage.Create("Car").Add<WorldVehicleMono>();
        made.Speed = 1;
        return made;
    }

    TestEngine engine;
    engine::Stage& stage = engine->GetStage();
    GameNavigationWebParent& parent = stage.Create("Web").Add<GameNavigationWebParent>();
    GameNavigationWebManager web;
    std::shared_ptr<Diary> diary = std::make_shared<Diary>();
    WorldVehicleMono& car = MakeCar();
    WorldEntityTraveller traveller{car, web, 0.3f, 6};
    WorldEntityPhysics physics{car};
    WorldEntityFSM::Signals signals;
    WorldEntityFSM fsm{signals};
    WorldEntityAI ai{fsm, signals, CreateFSMStateToAIStateMap(car, physics, traveller)};
};

TEST_F(TrafficTest, ANodeTurnsATravellerBackOnlyWhenNothingElseIsOpen) {
    auto &crossing = Node(0, 0), &behind = Node(0, -1), &open = Node(1, 0), &closed = Node(0, 1), &indoors = Node(-1, 0);
    closed.Prerequisites.prerequisites.Add(std::make_shared<Never>());
    indoors.Zone = {};
    crossing.WayPoints = {behind, open, closed, indoors};
    for (int i = 0; i < 20; ++i) EXPECT_EQ(&open, crossing.GetRandomNode(ZoneFlags::Outside, behind).Get());
    crossing.WayPoints.RemoveAt(1);
    EXPECT_EQ(&behind, crossing.GetRandomNode(ZoneFlags::Outside, behind).Get());
    crossing.WayPoints = {closed};
    EXPECT_EQ(&closed, crossing.GetRandomNode(ZoneFlags::Outside, behind).Get()) << "a single way point is always taken";

    EXPECT_EQ(&crossing, web.GetNearestNode({-1, 0, 1}, ZoneFlags::Outside).Get());
    EXPECT_FALSE(web.GetNearestNode({}, ZoneFlags{2}));
}

TEST_F(TrafficTest, TheSpeedStaysEvenOverHopsAndNodesHearOfTheCar) {
    auto &a = Node(0, 0), &b = Node(0, 1), &c = Node(0, 2), &d = Node(0, 9);
    a.WayPoints = {b};
    b.WayPoints = {c};
    c.WayPoints = {d};
    a.LeaveEvents = {Noting("left-a")};
    b.ArriveEvents = {Noting("at-b"), Noting("never")};
    b.ArriveEvents[1]->Prerequisites.prerequisites.Add(std::make_shared<Never>());
    b.LeaveEvents = {Noting("left-b")};
    traveller.DestinationNode = a;
    fsm.GoToState(WorldEntityStatesEnum::PlanRoute);
    for (int step = 1; step <= 8; ++step) {
        ai.Update(0.37f);
        EXPECT_NEAR(0.37f * step, car.Position().z, 1e-4) << step;
    }
    EXPECT_EQ("left-a at-b left-b ", diary->text);
}

TEST_F(TrafficTest, ACarThatHasStrayedGoesToTheNearestNode) {
    auto &far = Node(0, 5), &near = Node(2, 0);
    far.WayPoints = {Node(0, 9)};
    far.LeaveEvents = {Noting("left")};
    traveller.DestinationNode = far;
    fsm.GoToState(WorldEntityStatesEnum::PlanRoute);
    EXPECT_EQ(&near, traveller.DestinationNode.Get());
    EXPECT_EQ("", diary->text);
}

TEST_F(TrafficTest, OnlyACarThatMindsCollisionsSwervesRightAndStillArrives) {
    const Rock rock({0, 0, 1.5f}, 0.5f);
    for (const bool minds : {false, true}) {
        fsm.GoToState(WorldEntityStatesEnum::None);
        car.SetPositionAndDirection({}, {0, 0, 1});
        traveller.StartDirection = {0, 0, 1};
        traveller.WayPoints = {{0, 0, 0}, {0, 0, 4}};
        fsm.GoToState(WorldEntityStatesEnum::ReceiveRoute, WorldEntityAITravelData{.AllowCollisions = minds, .Speed = 1});
        float right = 0;
        for (int step = 0; step < 200; ++step) {
            physics.Update({.Obstacles = {&car, &rock}});
            ai.Update(0.05f);
            right = std::max(right, car.Position().x);
        }
        EXPECT_EQ(minds, right > 0.2f);
        EXPECT_NEAR(4, car.Position().z, 0.06f);
    }
    EXPECT_TRUE(WorldEntityPhysics::Intersects({}, 9, Rock({5, 0, 0}, 4)));
    EXPECT_FALSE(WorldEntityPhysics::Intersects({}, 9, Rock({6, 0, 0}, 4)));
}

}  // namespace
}  // namespace world
