#include "engine/app/screen.h"
#include "engine/draw/canvas.h"
#include "event_journey.h"
#include "game/hud/medallions/medallion_reward_ceremony.h"
#include "game/hud/medallions/timed_medallion.h"
#include "game/hud/rolls_button.h"
#include "game/hud/world_hud.h"
#include "game/hud/world_hud_view.h"
#include "rules/events/event_items.h"
#include "services/dlc/dlc_service.h"

namespace hud::crowded_hud_test {

struct Phone {
    int width, height;
    float notch;
};

// The studio runs as many events at once as it ever does.
class BusyDayJourney : public EventJourney {
protected:
    void StartOnABusyDay() {
        setup.hasAdverts = true;
        GoToNextMonday();
        clock.Advance(engine::TimeSpan::Days(5));
        server.StartCalendar();
        StartOnBoard([](account::GameAccount& account) {
            account.MatchGameProgress().SetLevelIndex(40);
            account.Bools().Set("ads_HSTACP", true);
        });
        ASSERT_TRUE(WaitForEvents());
        Service<dlc::DLCService>().AllowNewInstalls = true;
        for (const char* event : {"PropellerPursuit", "BalloonParade", "RailwayDig", "GrandGallery", "MayorsCup", "LightningDash"}) {
            ASSERT_TRUE(WaitUntilIn(event, events::EventStateCategory::Active)) << event;
        }
        ASSERT_TRUE(TapThrough({"Claim", "Close"}, [&] { return Screen() == k_idle && CanTap("Roll"); }));
        Wait(1);
    }
};

class HudJourneyOnABusyDay : public BusyDayJourney, public testing::WithParamInterface<Phone> {
protected:
    static bool Overlap(const engine::Rect& a, const engine::Rect& b) {
        const glm::vec2 shared = glm::min(a.max, b.max) - glm::max(a.min, b.min);
        return shared.x > 1 && shared.y > 1;
    }
};

TEST_P(HudJourneyOnABusyDay, NoMedallionCoversAnotherTheRollButtonOrTheBoardsMiddle) {
    setup.width = 540;
    setup.height = 960;
    ASSERT_NO_FATAL_FAILURE(StartOnABusyDay());
    Game().Engine().GetScreen().SetSize({GetParam().width, GetParam().height});  // as when the phone is unfolded
    Game().Engine().GetScreen().SetNotch(0, 0, 0, GetParam().notch);
    Wait(1);
    SavePicture("Crowded" + std::to_string(GetParam().width));

    const glm::vec2 screen = Game().Engine().GetScreen().Size();
    std::map<std::string, engine::Rect> taken{{"Roll", AreaOf(World().stage->Find<RollsButtonMono>()->Object())},
                                              {"the board's middle", {screen * 0.3f, screen * 0.7f}}};
    const auto medallions = World().stage->FindAll<TimedMedallionMono>();
    EXPECT_GE(medallions.Count(), 8);
    for (const auto& medallion : medallions) {
        if (!medallion->Object().IsActiveInHierarchy()) continue;  // an inactive medallion belongs to an event's closed screen
        const std::string name = medallion->Object().Name();
        const engine::Rect area = AreaOf(medallion->Object());
        for (const auto& [other, itsArea] : taken) EXPECT_FALSE(Overlap(area, itsArea)) << name << " lies on " << other;
        EXPECT_LE(area.max.y, screen.y - GetParam().notch) << name;
        taken[name + std::to_string(taken.size())] = area;
    }
}

INSTANTIATE_TEST_SUITE_P(Phones, HudJourneyOnABusyDay, testing::Values(Phone{360, 800, 0}, Phone{720, 960, 0}, Phone{390, 844, 47}));

// Stands in for an event's handler of the ceremony, and notes that it was told of the progress.
class ListeningEvent : public engine::Living, public events::IEventMedallionCeremonyHandler {
public:
    explicit ListeningEvent(const events::IEventMedallionCeremonyHandler& event) : m_event(event) {}

    bool hasHeard = false;

    void TryConsumeProgressChangeMessage() override { hasHeard = true; }
    bool HasPendingProgress() const override { return !hasHeard; }
    int GetTotalRawUnmodifiedPendingProgress() const override { return 30; }
    events::MedallionCeremonyType MedallionCeremonyType() const override { return m_event.MedallionCeremonyType(); }
    std::string GetObjectiveType() const override { return m_event.GetObjectiveType(); }
    std::string RewardContext() const override { return m_event.RewardContext(); }

private:
    const events::IEventMedallionCeremonyHandler& m_event;
};

TEST_F(BusyDayJourney, EachEventHearsOfItsProgressOnASlowPhone) {
    ASSERT_NO_FATAL_FAILURE(StartOnABusyDay());
    WorldHUDView& hud = World().worldHUDService->View();
    std::vector<std::unique_ptr<ListeningEvent>> listening;
    MedallionCeremonyItems items;
    for (events::IEvent* event : World().gameBrisaEventService->GetAllEvents()) {
        const auto* const delegating = dynamic_cast<const events::IEventWithMedallionCeremony*>(event);
        const engine::Maybe<events::IEventMedallionCeremonyHandler> handler =
            delegating ? delegating->TryGetMedallionCeremonyHandler() : dynamic_cast<events::IEventMedallionCeremonyHandler*>(event);
        if (!handler || !hud.MedallionViews().Contains(event->Id())) continue;
        ListeningEvent& listener = *listening.emplace_back(std::make_unique<ListeningEvent>(*handler));
        items.Add(std::make_shared<MedallionCeremonyEventItem>(
            listener, std::make_shared<events::EventCurrencyItem>(*event, listener.GetObjectiveType(), 30)));
    }
    ASSERT_GE(items.Count(), 5);

    Game().Engine().Time().SetScale(6);  // speeds the ceremony up: each frame takes a tenth of a second
    hud.GenericMedallionRewardCeremony().PlayCeremony(items);
    ASSERT_TRUE(Until([&] { return !hud.GenericMedallionRewardCeremony().IsPlaying(); }));
    for (const auto& event : listening) EXPECT_TRUE(event->hasHeard) << event->RewardContext();
}

}  // namespace hud::crowded_hud_test
