// Entities that take several hits.
#include <gtest/gtest.h>

#include "engine/data/operation.h"
#include "match3/core/levels/level_data.h"
#include "match3/life_board.h"

namespace match3 {
namespace {

using test::LifeBoard;

std::shared_ptr<HealthSpecification> Points(int points) {
    auto health = std::make_shared<HealthSpecification>();
    health->initial = health->maximum = points;
    return health;
}

TEST(Match3Health, LastsAsManyHitsAsItsPointsAndItsParents) {
    struct Case {
        int points, parentPoints;
        bool rollover;
        int damage, hits;
    };
    const Case cases[] = {
        {3, 0, false, 1, 3}, {3, 0, false, 5, 1},                      // an entity without a parent
        {1, 3, false, 1, 3}, {1, 3, false, 3, 3}, {1, 3, true, 3, 1},  // each refill costs the parent a point
        {2, 2, false, 1, 4}, {2, 2, false, 3, 2}, {2, 2, true, 3, 2},
    };
    for (const Case& one : cases) {
        LifeBoard board({"1"});
        const auto depletion = std::make_shared<HealthDepletionSpecification>();
        const auto health = Points(one.points);
        health->allowRollover = one.rollover;
        health->depletionDelegate = depletion;
        if (one.parentPoints > 0) {
            const auto parent = Points(one.parentPoints);
            parent->depletionDelegate = depletion;
            health->parent = parent;
        }
        board.Type("Stone").health = HealthModuleSpecification{{health}};
        IEntity& stone = board.Place("Stone", {0, 0});
        int hits = 0;
        while (!stone.Lifecycle()->ShouldEnd() && hits < 9) {
            EXPECT_TRUE(stone.Health()->TryModifyHealth(-one.damage));
            ++hits;
        }
        EXPECT_EQ(hits, one.hits) << one.points << " of " << one.parentPoints << ", " << one.damage << " a hit";
    }
}

TEST(Match3Health, TheLevelMaySayHowMuchThereIs) {
    LifeBoard board({"1"});
    const HealthModuleSpecification specification{{Points(3)}};
    for (const auto& [said, points] : {std::pair{0, 1}, {2, 2}, {7, 3}}) {
        const EntityData data("Stone", {}, {{"Health", said}}, 0);
        EntityHealthModule health(board.hitter.Entity(), specification, &data);
        EXPECT_EQ(health.GetRemainingHealths(), std::vector{points});
    }
}

TEST(Match3Health, ShowsEachStage) {
    for (const bool hasIdleDriver : {false, true}) {
        LifeBoard board({"1"});
        const auto stages = std::make_shared<HealthStagedAnimationSpecification>();
        stages->transitionDurations = {0.2f, 0.4f, 0.4f};
        if (hasIdleDriver) {
            stages->animationSpecification.active = false;
            stages->idleAnimationSpecification.emplace();
        }
        const auto health = Points(3);
        health->viewDelegate = stages;
        board.Type("Stone").health = HealthModuleSpecification{{health}};
        IEntity& stone = board.Place("Stone", {0, 0});
        board.Frame();
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage3Idle");
        stone.Health()->TryModifyHealth(-1);
        board.Frames(3);
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage2");
        stone.Health()->TryModifyHealth(-1);
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage1");
        board.Frames(4);
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage1Idle");
        stone.Health()->ResetToMaximum();
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage3");
        board.Frames(7);
        EXPECT_EQ(LifeBoard::Playing(stone), "HealthStage3Idle");
    }
}

// Unlimited damage skips the remaining stages, but their animations' events are still raised.
TEST(Match3Health, SkippedStagesStillHaveTheirEffects) {
    class Effects : public engine::Living, public IViewAnimationEvents {
    public:
        std::vector<engine::OperationCall> GetAnimationEvents(std::string_view stateName) override {
            return {{.name = "Sound"}, {.name = "Debris", .time = 0.1f, .text = std::string(stateName)}};
        }
        void FireAnimationEvent(const engine::OperationCall& event) override { fired += event.name + event.text + " "; }
        std::string fired;
    };
    class View : public NullEntityView {
    public:
        Effects effects;

    protected:
        void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override { visitor(effects); }
    };
    LifeBoard board({"1"});
    const auto stages = std::make_shared<HealthStagedAnimationSpecification>();
    stages->validAnimationEventFunctions = {"Debris"};
    stages->unlimitedDamageAnimationOverrides = {{1, "One"}, {2, "Two"}, {3, "Three"}};
    const auto depletion = std::make_shared<HealthDepletionSpecification>();
    depletion->animationSpecification.animationName = "Break";
    depletion->animationClipDuration = 1;
    depletion->unlimitedDamageAnimationSpecification.animationName = "Burst";
    depletion->spawnEntities = {{"Gift", true, {0, 1}}, {"Unknown"}};
    const auto health = Points(3);
    health->initial = 2;
    health->viewDelegate = stages;
    health->depletionDelegate = depletion;
    board.Type("Gift");
    board.Type("Stone").health = HealthModuleSpecification{{health}};
    board.AddDamageable(board.Type("Stone"), DamageableSpecification::AcceptorTypes::Health);
    IEntity& stone = board.Place("Stone", {0, 0});
    View& view = board.match.New<View>();
    stone.View()->TrySetView(view);
    board.Frame();
    EXPECT_TRUE(board.Damage(DamageReasonEnum::Special, true, -9).TryApplyToEntity(stone));
    EXPECT_EQ(view.effects.fired, "DebrisOne DebrisTwo ");
    board.Frame();
    EXPECT_EQ(LifeBoard::Playing(stone), "Burst");
    std::vector<std::string> types;
    for (const IEntity* entity : board.grid.AssociatedEntities()) types.push_back(entity->EntityType());
    EXPECT_EQ(types, (std::vector<std::string>{"Stone", "Gift"}));
}

}  // namespace
}  // namespace match3
