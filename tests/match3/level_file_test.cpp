// Level files, and what is wrong with broken ones.
#include "match3/core/levels/level_file.h"

#include <gmock/gmock.h>

#include "match3/core/objectives/objectives.h"

namespace match3 {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string Level(const std::string& locations, const std::string& entities = "", const std::string& rest = R"(, "Mode": {})") {
    return R"({"Objectives": [{"Context": "Red", "Quantity": 6}], "Grids": [{"Width": 2, "Height": 2, "DistributionSets": [], "Locations": )" +
           locations + R"(, "Entities": [)" + entities + "]}]" + rest + "}";
}

TEST(LevelFileTest, RowsBeginAtTheBottomAndTheLastPropertyOfANameCounts) {
    const LevelData level = ReadLevel(Level(R"(["101", "01", "11"])", R"({"EntityType": "Box", "Coordinates": [{"X": 1, "Y": 1}],
        "Properties": [{"Name": "Health", "Value": 1}, {"Name": "Health", "Value": 2}]})"));
    EXPECT_THAT(level.grids[0].locations, ElementsAre(GridCoordinates{0, 0}, GridCoordinates{1, 1}));
    const EntityData& box = level.grids[0].entities[0];
    EXPECT_EQ(box.TryGetPropertyValue("Health")->AsInteger(), 2);
    EXPECT_EQ(box.Flags(), static_cast<int>(EntityFlags::PreSpawned));
    EXPECT_EQ(level.objectives[0]->Quantity(), 6);
    EXPECT_EQ(level.numMoves, 0);
    EXPECT_FALSE(level.HasTag("CreateAutoTunnels"));
}

TEST(LevelFileTest, NamesThePlaceOfWhatIsWrong) {
    const std::pair<std::string, std::string> cases[] = {
        {Level(R"(["11", "1"])"), "Grids[0].Locations[1]"},
        {Level(R"(["11"])"), "Grids[0].Locations[1]"},
        {Level(R"(["11", "11"])", R"({"EntityType": "Box", "Coordinates": []})"), "Grids[0].Entities[0]"},
        {Level(R"(["11", "11"])", R"({"EntityType": "Box", "Coordinates": [{"X": "one"}]})"), "Grids[0].Entities[0].Coordinates[0].X"},
        {Level(R"(["11", "11"])", R"({"EntityType": "Box", "Coordinates": [{"X": 1}]})"), "Grids[0].Entities[0].Coordinates[0]"},
        {Level(R"(["11", "11"])",
               R"({"EntityType": "Box", "Coordinates": [{"X": 1, "Y": 1}], "Properties": [{"Name": "Width", "Value": "0"}]})"),
         "Grids[0].Entities[0].Width"},
        {R"({"Grids": [], "Objectives": [], "Mode": {}})", "Grids"},
        {R"({"Grids": [{"Width": -3, "Height": 1}], "Objectives": [], "Mode": {}})", "Grids[0].Width"},
        {R"({"Grids": [{"Width": 1, "Height": 1, "Locations": ["1"], "Entities": [], "DistributionSets": [{"NumberOfColours": 6}]}]})",
         "Grids[0].DistributionSets[0].NumberOfColours"},
        {Level(R"(["11", "11"])", "", ""), "Mode"},
        {R"({"Objectives": [], "Mode": {}})", "Grids"},
        {"{\n\"Grids\": [,]", "line 2"},
    };
    for (const auto& [text, place] : cases) {
        EXPECT_THAT([&] { ReadLevel(text); }, testing::ThrowsMessage<engine::DataError>(HasSubstr(place)));
    }
}

TEST(LevelFileTest, ObjectivesAreEqualOnlyToTheirKind) {
    const ObjectiveData level("Red", 6);
    const PrioritisedObjectiveData carried("Red", 6, 0, false);
    EXPECT_TRUE(level.EqualTo(ObjectiveData("Red", 6)));
    EXPECT_FALSE(level.EqualTo(carried));
    EXPECT_FALSE(carried.EqualTo(level));
    EXPECT_TRUE(carried.EqualTo(PrioritisedObjectiveData("Red", 6, 0, true)));
}

}  // namespace
}  // namespace match3
