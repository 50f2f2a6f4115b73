#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "event_journey.h"
#include "game/world_ui/hud/rolls_button.h"
#include "game/world_ui/medallions/timed_medallion.h"
#include "services/dlc/dlc_service.h"

namespace world_ui::crowded_hud_test {

struct Phone {
    int width, height;
    float notch;
};

class HudJourneyOnABusyDay : public EventJourney, public testing::WithParamInterface<Phone> {
protected:
    // In pixels.
    static engine::Rect AreaOf(const engine::SceneObject& widget) {
        const auto corner = [&](glm::vec2 point) {
            return widget.FindInParents<engine::Canvas>()->WorldToScreen(widget.ToWorld({point, 0}));
        };
        return {corner(widget.LocalRect().min), corner(widget.LocalRect().max)};
    }
    static bool Overlap(const engine::Rect& a, const engine::Rect& b) {
        const glm::vec2 shared = glm::min(a.max, b.max) - glm::max(a.min, b.min);
        return shared.x > 1 && shared.y > 1;
    }
};

TEST_P(HudJourneyOnABusyDay, NoMedallionCoversAnotherTheRollButtonOrTheBoardsMiddle) {
    setup.width = GetParam().width;
    setup.height = GetParam().height;
    setup.hasAdverts = true;
    GoToNextMonday();
    clock.Advance(engine::TimeSpan::Days(5));
    server.StartCalendar();
    StartOnBoard([](account::GameAccount& account) {
        account.MatchGameProgress().SetLevelIndex(40);
        account.Bools().Set("ads_HSTACP", true);
    });
    Game().Engine().GetScreen().SetNotch(0, 0, 0, GetParam().notch);
    ASSERT_TRUE(WaitForEvents());
    Service<dlc::DLCService>().AllowNewInstalls = true;
    for (const char* event : {"PropellerPursuit", "BalloonParade", "RailwayDig", "GrandGallery", "MayorsCup", "LightningDash"}) {
        ASSERT_TRUE(WaitUntilIn(event, events::EventStateCategory::Active)) << event;
    }
    ASSERT_TRUE(TapThrough({"Claim", "Close"}, [&] { return Screen() == k_idle && CanTap("Roll"); }));
    Wait(1);
    SavePicture("Crowded" + std::to_string(GetParam().width));

    const glm::vec2 screen = Game().Engine().GetScreen().Size();
    std::map<std::string, engine::Rect> taken{{"Roll", AreaOf(World().stage->Find<RollsButtonMono>()->Object())},
                                              {"the board's middle", {screen * 0.3f, screen * 0.7f}}};
    const auto medallions = World().stage->FindAll<TimedMedallionMono>();
    EXPECT_GE(medallions.Count(), 8);
    for (const auto& medallion : medallions) {
        if (!medallion->Object().IsActiveInHierarchy()) continue;  // an event's closed screen has one, too
        const std::string name = medallion->Object().Name();
        const engine::Rect area = AreaOf(medallion->Object());
        for (const auto& [other, itsArea] : taken) EXPECT_FALSE(Overlap(area, itsArea)) << name << " lies on " << other;
        EXPECT_LE(area.max.y, screen.y - GetParam().notch) << name;
        taken[name + std::to_string(taken.size())] = area;
    }
}

INSTANTIATE_TEST_SUITE_P(Phones, HudJourneyOnABusyDay, testing::Values(Phone{360, 800, 0}, Phone{768, 1024, 0}, Phone{390, 844, 47}));

}  // namespace world_ui::crowded_hud_test
