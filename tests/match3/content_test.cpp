// The authored types of entities: what is missing in them mostly fails in play without a message.
#include <gmock/gmock.h>

#include "log_lines.h"
#include "match3/core/entities/library_check.h"
#include "match3/match_game.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/specials/pieces/special_spawn_data.h"

namespace match3 {
namespace {

TEST(ContentTest, TypesOfEntitiesHaveWhatTheyNeed) {
    const LogLines log;
    const test::GameContent content;
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST(ContentTest, NamesWhatIsMissing) {
    const auto bomb = std::make_shared<EntitySpecification>();
    bomb->entityType = "EntitySpecialLineBombH";
    bomb->special.emplace().activatedAnimation = {"Activated", 0.2f, false};
    bomb->special->extra = std::make_shared<LineBombExtraProxySO>();
    bomb->swappable.emplace();
    bomb->entityRules = EntityRulesSpecification{{{"Pressable", ""}}};
    bomb->children.emplace().children = {{.entityType = bomb->entityType}};
    const EntityLibrary library({{bomb}});
    EntitySpecialSpawnData specials;
    specials.TryAddEntitySpecialIDsForPattern("Square", {"Cube"});

    const std::string name = "EntitySpecialLineBombH ";
    EXPECT_THAT(
        FindProblems(library, specials),
        testing::IsSupersetOf({"The board needs the type TokenRed", "The board needs the type Cube",
                               (name + "needs the type EntitySpecialLineBombUpSegment").c_str(),
                               (name + "needs the type EntitySpecialDoubleLineBomb").c_str(),
                               (name + "does not receive the modifier Pressable").c_str(), (name + "needs the rule Activatable").c_str(),
                               (name + "lacks an animation for when it goes off").c_str(),
                               (name + "lies neither in front of its EntitySpecialLineBombH nor behind it").c_str()}));
}

}  // namespace
}  // namespace match3
