// A new piece is seen from its first frame on as it arrives. It mustn't flash up in another place or at its full size before.
#include <fmt/core.h>
#include <gmock/gmock.h>
#include <map>

#include "engine/draw/pictures/sprite_renderer.h"
#include "match3/core/grid/grid.h"
#include "match3/match_game.h"
#include "match3/small_level.h"

namespace match3 {
namespace {

struct Look {
    glm::vec2 place{0};
    float size = 0;  // 0 while the piece can't be seen
};

Look LookOf(const IEntity& piece) {
    const auto* const view = dynamic_cast<const MonoBasedEntityView*>(TryGetMainView(piece).Get());
    const auto picture = view && view->GameObject() ? view->GameObject()->FindInChildren<engine::SpriteRenderer>() : nullptr;
    if (!picture || !picture->GetSprite() || !picture->Object().IsActiveInHierarchy()) return {};
    return {picture->Object().Position(), picture->Object().WorldScale().x * picture->GetColour().a};
}

TEST(PiecesShow, NoneFlashesUpBeforeItComes) {
    constexpr float k_jump = 0.4f;  // the largest change in one frame: in cells, and in shares of the piece's size
    test::GameContent content;
    const auto views = content.Views();
    for (const test::SmallLevel& small : test::ReadSmallLevels("small_blockers.json")) {
        SCOPED_TRACE(small.name);
        const LevelData level = test::MakeLevel(small);
        HeadlessMatch match(*content, level, {.autoplay = false, .views = views});
        std::map<const IEntity*, Look> first;  // how each piece looks in the first frame in which it can be seen
        std::map<const IEntity*, Look> second;
        test::Play(match, small.commands, [&] {
            content.RunScene();
            for (const IEntity* piece : match.Session().Grid().AssociatedEntities()) {
                const Look look = LookOf(*piece);
                if (look.size > 0 && !first.try_emplace(piece, look).second) second.try_emplace(piece, look);
            }
        });
        for (const auto& [piece, look] : second) {
            const Look& before = first[piece];
            EXPECT_LT(glm::distance(before.place, look.place), k_jump) << piece->EntityType();
            EXPECT_LT(before.size - look.size, k_jump) << piece->EntityType();
        }
    }
}

}  // namespace
}  // namespace match3
