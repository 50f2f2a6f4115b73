// What the player is given, he is shown.
#include "event_journey.h"
#include "game/world/city/buildings/building_view.h"
#include "game/world/city/city_marker.h"
#include "rules/board/board_info_service.h"

namespace {

using SeesWhatHeWins = EventJourney;

class SeesWhatHeWinsIn : public SeesWhatHeWins, public testing::WithParamInterface<const char*> {
protected:
    int BoardOf(std::string_view city) {
        int board = 0;
        while (Service<board::BoardInfoService>().LoadBoardInfo(board)->City() != city) ++board;
        return board;
    }
    // What stands round the landmark, the landmark itself included.
    std::set<std::string> Landmark() {
        std::set<std::string> standing;
        for (const auto* view : Stage().Find<world::CityMarker>()->LandmarkMarker->Object().FindAllInChildren<world::BuildingViewMono>()) {
            const engine::SceneObject& body = *view->Object().FindChild("Body");
            if (body.IsActiveInHierarchy() && body.LocalScale() == glm::vec3(1)) standing.insert(view->Object().Name());
        }
        return standing;
    }
};

TEST_P(SeesWhatHeWinsIn, TheFinishedCitysPartyBeforeItsPrize) {
    constexpr int k_steps = 8, k_lastStreet = 39;
    StartOnBoard(
        [&](account::GameAccount& account) {
            account.Board().SetBoardIndex(BoardOf(GetParam()));
            account.Board().MarkCurrentBoardAsSeen();
            BuildUpBoard(account, *Service<board::BoardInfoService>().LoadBoardInfo(account.Board().GetBoardIndex()));
        },
        k_lastStreet - k_steps);
    ASSERT_TRUE(Roll(k_steps));
    ASSERT_TRUE(TapThrough({"Continue", "Close"}, [&] { return Screen() == "FSBoardComplete"; }));
    EXPECT_EQ(Landmark(), (std::set<std::string>{"View0", "LandmarkFlowers", "LandmarkBanners", "LandmarkBalloons"}));
}

INSTANTIATE_TEST_SUITE_P(, SeesWhatHeWinsIn,
                         testing::Values("Maplebrook", "Gullhaven", "Amberfield", "Lanternside", "Frostvale", "Bellavista"),
                         [](const auto& each) { return each.param; });

}  // namespace
