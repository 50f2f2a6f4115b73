// The authored types of entities: what is missing in them mostly fails in play without a message.
#include <gmock/gmock.h>
#include <map>

#include "engine/animation/clip.h"
#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/members.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "log_lines.h"
#include "match3/core/entities/library_check.h"
#include "match3/core/levels/match_content.h"
#include "match3/match_game.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/specials/pieces/special_spawn_data.h"
#include "match3/views/pieces/cover_views.h"
#include "match3/views/pieces/verlet_rope.h"
#include "temp_folder.h"

namespace match3 {
namespace {

// The log is opened before the content is built, so errors reported during the building are caught
// as well. Any single error line fails the test, and gmock then prints the lines themselves.
TEST(ContentTest, TypesOfEntitiesHaveWhatTheyNeed) {
    const LogLines log;
    const test::GameContent content;
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

// The content of the real game is made before the log, so its own messages can't disturb the
// counts. The empty library then provokes the complaints. The second MatchContent receives the
// look-ahead patterns of the first one, as happens from the second level on, and has to stay
// silent about the same gaps.
TEST(ContentTest, WhatTypesLackIsToldBeforeTheFirstLevelOnly) {
    const test::GameContent game;
    const EntityLibrary empty({});
    LogLines log;
    const MatchContent first((*game).Assets(), empty);
    EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr("needs the type TokenRed")));
    // Without this the errors of the first content would still be in the list and fail the check
    // of the second.
    log.errors.clear();
    const MatchContent second((*game).Assets(), empty, first.SharedLookAheadPatterns());
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

// One animation that the settings of an entity type ask for, with the time they grant it. The type
// is the one whose view is searched for the clip, which for travel animations differs from the
// type that holds the settings.
struct AnimationOfType {
    std::string type, name;
    Number seconds = 0;
    bool isItsOwn = true;  // whether the module's own view plays it; otherwise another piece, or a part of this one, may do so
};

// Walks the settings as a tree of written values and appends each object that holds both a name
// and a duration. Under the type Bomb, an object with AnimationName "Hit" and AnimationDuration
// 0.2 becomes {Bomb, Hit, 0.2, true}. The type is handed down from parent to child until a travel
// animation changes it.
void FindAnimations(const engine::Value& value, const std::string& type, std::vector<AnimationOfType>& found) {
    if (value.IsArray()) {
        for (const engine::Value& item : value.AsArray()) FindAnimations(item, type, found);
    }
    // Arrays end here too, once their items have been visited; plain values have nothing below
    // them.
    if (!value.IsObject()) return;
    const engine::Value* const spawned = value.Find("SpawnedEntityType");
    // Settings spell the pair in two ways. The long spelling marks an animation that the type's
    // own view must have; one found under the short spelling may be missing there.
    for (const auto& [name, duration] : {std::pair("AnimationName", "AnimationDuration"), std::pair("Name", "Duration")}) {
        const engine::Value* const animation = value.Find(name);
        const engine::Value* const seconds = value.Find(duration);
        // Many objects have a Name without being animations, so the matching duration must stand
        // beside it. An empty name means that no animation was chosen.
        if (!animation || !seconds || animation->AsText().empty()) continue;
        found.push_back({type, animation->AsText(), static_cast<Number>(seconds->AsNumber()), std::string_view(name) == "AnimationName"});
    }
    for (const engine::Value::Member& member : value.AsObject()) {
        // An animation for the way to the target is played by the entity that is spawned, so
        // everything below such a member counts for the spawned type. This holds only for members
        // of the very object that names the spawned type.
        const bool isOfSpawned = spawned && !spawned->AsText().empty() && member.name.find("TravelAnimation") != std::string::npos;
        FindAnimations(member.value, isOfSpawned ? spawned->AsText() : type, found);
    }
}

// Views play clips at their own speed, so a clip that is longer than the time in its piece's settings would be cut off.
TEST(ContentTest, ViewsHaveTheAnimationsOfTheirTypesAndTimeForThem) {
    const TempFolder folder;
    engine::Engine engine{{.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true}};
    const MatchContent content(engine.GetAssets());
    std::vector<AnimationOfType> found;
    for (const EntitySpecification* type : content.EntityLibrary().GetSpecifications({})) {
        FindAnimations(engine::WriteMembers(*type), type->entityType, found);
        if (type->behaviour && type->behaviour->extra) {
            FindAnimations(engine::WriteMembers(*type->behaviour->extra), type->entityType, found);
        }
    }
    // Types can share a view, so each view is created once and kept under its name. A view without
    // a state machine stays in the map as an empty entry and isn't created again.
    std::map<std::string, engine::Maybe<presentation::AnimationFSMMono>> views;
    for (const AnimationOfType& animation : found) {
        // A spawned type may be absent from the library, and a type may have no view; neither has
        // clips to compare.
        const auto type = content.EntityLibrary().TryGetSpecification(animation.type);
        if (!type || !type->view) continue;
        const auto [view, isNew] = views.try_emplace(type->view->type);
        if (isNew) {
            const auto original = engine.GetAssets().Load<engine::Template>("Match/Views/" + type->view->type);
            view->second = engine.GetStage().Create(*original).FindInChildren<presentation::AnimationFSMMono>();
        }
        std::shared_ptr<engine::Clip> clip;
        // The plain state name is tried first and the one with "Down" next, so "Move" is looked up
        // as "Move" and then as "MoveDown". The first clip found is kept.
        for (const char* direction : {"", "Down"}) {
            if (!clip && view->second) clip = view->second->TryGetClipForState(animation.name + direction);
        }
        EXPECT_TRUE(clip || !animation.isItsOwn) << animation.type << " has no animation " << animation.name;
        // A looping clip has no end that could be cut off.
        if (!clip || clip->IsLooping()) continue;
        // The hundredth allows for rounding: with 0.2 seconds in the settings, a clip of 0.205
        // passes and one of 0.25 fails.
        EXPECT_LE(clip->Length(), animation.seconds + 0.01f) << animation.type << " cuts " << animation.name << " off";
    }
}

TEST(ContentTest, AChainHangsStraightHoweverHighItsRug) {
    const TempFolder folder;
    engine::Engine engine{{.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true}};
    const auto load = [&engine](const char* name) { return engine.GetAssets().Load<engine::Template>(name); };
    ResizableCoverParts parts;
    parts.objectiveCordSegment = load("Match/Covers/ChainLink");
    parts.objectivePrefabs.Set("Red", load("Match/Covers/PendantRed"));
    for (int height = 2; height <= 9; ++height) {
        auto& rope = *engine.GetStage().Create(*load("Match/Covers/Chain")).FindInChildren<VerletRope>();
        rope.Setup(engine.GetStage().Create("Anchor"), parts, "Red", height);
        // The rope is stepped by hand, without engine frames, until its swinging has died down. At
        // height 4 the pendant must then hang at -2, give or take 0.1.
        for (int step = 0; step < 500; ++step) rope.OnFixedUpdate();
        EXPECT_NEAR(rope.ObjectiveTargetTransform().Position().y, -0.5f * static_cast<float>(height), 0.1f) << height;
    }
}

// Builds one bomb with many mistakes at once, each of which must appear as its own line.
TEST(ContentTest, NamesWhatIsMissing) {
    const auto bomb = std::make_shared<EntitySpecification>();
    bomb->entityType = "EntitySpecialLineBombH";
    bomb->special.emplace().activatedAnimation = {"Activated", 0.2f, false};
    bomb->special->extra = std::make_shared<LineBombExtraProxySO>();
    bomb->swappable.emplace();
    bomb->entityRules = EntityRulesSpecification{{{"Pressable", ""}}};
    // The child has the bomb's own type and therefore the same layer, which leaves the order of
    // the two undecided.
    bomb->children.emplace().children = {{.entityType = bomb->entityType}};
    bomb->swappable->orderViewDriver.priority = 0;
    bomb->damage.emplace().hitAnimation.animationName = "Hit";
    const auto dynamics = std::make_shared<GravityDynamicsSpecification>();
    dynamics->baseAnimationViewDriver.priority = 100;
    // The landing animation at 200 must be reported as hidden by the base animation at 100.
    dynamics->landedOnAnimationViewDriver = EVDAnimationSpecification{{.priority = 200}, "LandedOn"};
    bomb->dynamics = dynamics;
    const EntityLibrary library({{bomb}});
    EntitySpecialSpawnData specials;
    specials.TryAddEntitySpecialIDsForPattern("Square", {"Cube"});

    const std::string name = "EntitySpecialLineBombH ";
    // A superset is enough, since so bare a library has further problems that don't matter here.
    EXPECT_THAT(
        FindProblems(library, specials),
        testing::IsSupersetOf(
            {"The board needs the type TokenRed", "The board needs the type Cube",
             (name + "needs the type EntitySpecialLineBombUpSegment").c_str(),
             (name + "needs the type EntitySpecialDoubleLineBomb").c_str(), (name + "does not receive the modifier Pressable").c_str(),
             (name + "needs the rule Activatable").c_str(), (name + "lacks an animation for when it goes off").c_str(),
             (name + "stays behind its neighbours while it is swapped").c_str(),
             (name + "has a hit animation that its end always hides").c_str(),
             (name + "has an animation that its base animation always hides: .Dynamics.Data.LandedOnAnimationViewDriver").c_str(),
             (name + "lies neither in front of its EntitySpecialLineBombH nor behind it").c_str()}));
}

}  // namespace
}  // namespace match3
