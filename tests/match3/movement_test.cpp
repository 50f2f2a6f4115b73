// Pieces that fall, slide and come to rest.
#include <gtest/gtest.h>

#include "match3/dynamics/gravity_module.h"
#include "test_board.h"

namespace match3 {
namespace {

constexpr Number k_frame = 1.0f / 60;

class MovingBoard : public test::TestBoard {
public:
    explicit MovingBoard(const std::vector<std::string>& rows) : TestBoard(rows) {
        for (const char* type : {"Piece", "Wide", "Stone", "Roof"}) factory.types[type].entityType = type;
        factory.types["Wide"].width = 2;
        auto settings = std::make_shared<EntitySpeedSettings>();
        speed = settings.get();
        gravity.entitySpeedSettings = settings;
        factory.addModules = [this](Entity& entity) {
            if (entity.EntityType() == "Stone") {
                entity.SetDynamics(match.New<EntityStaticDynamicsModule>(entity, GridLocationCascadePolicyEnum::DenyCascades));
            } else if (entity.EntityType() == "Roof") {
                entity.SetDynamics(match.New<EntityStaticDynamicsModule>(entity, GridLocationCascadePolicyEnum::PermitCascades));
            } else {
                entity.SetDynamics(match.New<EntityGravityDynamicsModule>(entity, gravity));
            }
            entity.Initialise();
        };
    }

    // 'o' is a piece, '#' a stone, '^' a blocker under which others may slide in; the top row first.
    void Draw(const std::vector<std::string>& rows) {
        for (int y = 0; y < grid.Height(); ++y) {
            for (int x = 0; x < grid.Width(); ++x) {
                const char what = rows[rows.size() - 1 - y][x];
                if (what == 'o') Place("Piece", {x, y});
                if (what == '#') Place("Stone", {x, y});
                if (what == '^') Place("Roof", {x, y});
            }
        }
    }
    // The board as it was drawn; '*' where something is under way.
    std::vector<std::string> Picture() const {
        std::vector<std::string> rows;
        for (int y = grid.Height() - 1; y >= 0; --y) {
            std::string row;
            for (int x = 0; x < grid.Width(); ++x) {
                const Maybe<IGridLocation> cell = grid.TryGetLocation({x, y});
                if (!cell || cell->AllUnits().empty()) {
                    row += '.';
                } else if (cell->ContainedUnits().size() != 1 || cell->AllUnits().size() != 1) {
                    row += '*';
                } else {
                    const std::string& type = cell->ContainedUnits().front()->Entity().EntityType();
                    row += type == "Stone" ? '#' : type == "Roof" ? '^' : 'o';
                }
            }
            rows.push_back(row);
        }
        return rows;
    }
    bool Settle(int frames = 600) {
        for (int quiet = 0, frame = 0; frame < frames; ++frame) {
            grid.ResetActivityLevel();
            Frame(k_frame);
            quiet = grid.ActivityLevel() == GridActivityLevelEnum::None ? quiet + 1 : 0;
            if (quiet == 3) return true;
        }
        return false;
    }

    GravityDynamicsSpecification gravity;
    EntitySpeedSettings* speed;
};

// Everything that must hold on a board at rest, whatever happened before.
void ExpectSound(MovingBoard& board) {
    std::size_t placed = 0;
    board.grid.ForEachLocation([&](IGridLocation& cell) {
        EXPECT_TRUE(cell.IncomingUnits().empty() && cell.OutgoingUnits().empty()) << cell.ToText();
        EXPECT_LE(cell.ContainedUnits().size(), 1u) << cell.ToText();
        EXPECT_TRUE(cell.PredictedUnits().empty()) << cell.ToText();
        placed += cell.ContainedUnits().size();
    });
    std::size_t units = 0;
    for (IEntity* entity : board.grid.AttachedEntities()) {
        units += entity->Units().size();
        EXPECT_EQ(entity->DebugString().find("<no state>"), std::string::npos) << entity->ToText() << " is parked";
        EXPECT_FALSE(entity->Position().Travelling()) << entity->ToText();
        bool isHeld = false;
        for (const IEntityUnit* unit : entity->Units()) {
            ASSERT_TRUE(unit->Location()) << entity->ToText();
            EXPECT_EQ(unit->Location()->Coordinates(), entity->Position().Coordinates() + unit->Offset());
            const Maybe<IGridLocation> below = unit->TryGetNeighbourLocation(entity->FlowDirection());
            isHeld |= !below || !below->ContainedUnits().empty();
        }
        const Maybe<IEntitySupportable> supportable = entity->Supportable();
        if (!supportable) continue;
        EXPECT_TRUE(isHeld) << entity->ToText() << " hangs in the air at " << entity->Position().Coordinates().ToText();
        EXPECT_FALSE(entity->Dynamics()->Cascadable()->CascadeAvailable()) << entity->ToText() << " could slide";
        EXPECT_FALSE(supportable->Supporters().empty()) << entity->ToText();
        for (IEntitySupport* support : supportable->Supporters())
            EXPECT_EQ(std::ranges::count(support->Supporting(), supportable.Get()), 1) << entity->ToText();
        for (IEntitySupportable* held : entity->Support()->Supporting())
            EXPECT_EQ(std::ranges::count(held->Supporters(), entity->Support().Get()), 1) << entity->ToText();
    }
    EXPECT_EQ(units, placed);
}

TEST(Match3Movement, PiecesFallAndSlideToWhereTheyBelong) {
    struct Case {
        const char* name;
        std::vector<std::string> before;
        std::vector<std::string> after;
    };
    const Case cases[] = {
        {"a column closes up under what will feed the others", {"###", "o##", "...", "o..", "..."}, {"###", ".##", "...", "o..", "o.."}},
        {"a stone carries", {"o##", "...", "#..", "...", "..."}, {".##", "o..", "#..", "...", "..."}},
        {"cells that nothing feeds are filled diagonally", {"...", "...", "...", ".o.", ".o."}, {"...", "...", "...", "...", "oo."}},
        {"and so is what lies under a roof", {"#o#", "^o^", ".o.", ".o.", ".o."}, {"#.#", "^.^", "...", "oo.", "ooo"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        MovingBoard board({"111", "111", "111", "111", "111"});
        board.Draw(c.before);
        EXPECT_TRUE(board.Settle());
        EXPECT_EQ(board.Picture(), c.after);
        ExpectSound(board);
    }
}

TEST(Match3Movement, RandomBoardsComeToRestSoundly) {
    for (int seed = 1; seed <= 300; ++seed) {
        SCOPED_TRACE(seed);
        engine::Random random(seed);
        const int width = random.Int(2, 10);
        const int height = random.Int(2, 10);
        std::vector<std::string> cells(height, std::string(width, '1'));
        std::vector<std::string> contents(height, std::string(width, '.'));
        for (int i = 0; i < width * height; ++i) {
            const int roll = random.Int(20);
            char& cell = cells[i / width][i % width];
            if (roll < 2) {
                cell = '.';
            } else {
                contents[i / width][i % width] = roll < 3 ? '#' : roll < 5 ? '^' : roll < 14 ? 'o' : '.';
            }
        }
        MovingBoard board(cells);
        board.Draw(contents);
        // Pieces vanish while others move.
        for (int i = 0; i < 10; ++i) {
            for (int frame = random.Int(8); frame > 0; --frame) board.Frame(k_frame * random.Float(0, 3));
            const auto& attached = board.grid.AttachedEntities();
            if (attached.Count() > 0) (*(attached.begin() + random.Int(attached.Count())))->TryDestroy();
        }
        ASSERT_TRUE(board.Settle()) << "never comes to rest";
        ExpectSound(board);
        if (testing::Test::HasFailure()) {
            for (const std::string& row : board.Picture()) std::printf("%s\n", row.c_str());
            break;
        }
    }
}

}  // namespace
}  // namespace match3
