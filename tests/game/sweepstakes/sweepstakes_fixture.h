#pragma once

#include <deque>
#include <fmt/core.h>

#include "engine/app/screen.h"
#include "engine/draw/text/label.h"
#include "engine/ui/text_field.h"
#include "event_journey.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/framework/flow/flow_stack.h"
#include "rules/social/game_social_service.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/dlc/dlc_service.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace sweepstakes {

// A journey that begins on the fifth day of the stand-in server's sweepstakes, without any other event. A ticket counts as a
// hundred "SE" at the partner.
class SweepstakesFixture : public EventJourney {
protected:
    static constexpr const char* k_event = "Sweepstakes-28.GB";
    static constexpr const char* k_medallion = "Sweepstakes";

    SweepstakesFixture() {
        server.Content().Put("events/Sweepstakes/event.json", WriteJson(server.Content().ReadJson("events/Sweepstakes/event.json")));
    }

    SweepStakeService& Sweepstakes() { return Service<SweepStakeService>(); }
    SweepStakesEventProvider& Provider() { return Sweepstakes().SweepStakesEventProvider(); }
    SweepStakeCompositeEvent& Event() { return Provider().CachedCompositeEvent(); }
    SweepStakesAccountData& Data() { return Account().Facet<sweepstakes::SweepStakesAccountData>(); }

    void Settle() {
        Service<dlc::DLCService>().AllowNewInstalls = true;  // otherwise the event's pictures would be installed only after a level
        Wait(0.1f);
        ASSERT_TRUE(Until([&] { return Event().TryGetGMCEvent() && !Provider().IsRefreshActive(); }));
    }

    // Lets a player in who is below the level for sweepstakes. He is too new for all other features, too, so these stay out of the
    // way.
    void WaiveLevel() { Sweepstakes().SweepStakesSettingsProvider().BundledSettings().Prerequisites = {}; }

    void StartAsPlayerWhoKnowsIt() {
        StartOnBoard();
        Settle();
        // The flags below belong to an event: they would be forgotten when the event's id comes.
        ASSERT_TRUE(Until([&] { return !Data().ZENDRYEventId().empty(); }));
        Data().SetInfoSeenFlag(true);
        WaiveLevel();
        Data().SetEventSeenFlag(true);
    }

    void SignIn() {
        const auto signIn =
            Service<social::GameSocialService>().SignIn(backend::SocialNetwork::Zendry, promo_play::ZendryIdentityProvider::Google, false);
        ASSERT_TRUE(Tap("Anna"));
        ASSERT_TRUE(Until([&] { return signIn.IsCompleted() && Sweepstakes().SweepStakeTermsController().StatusVerified(); }));
        Settle();
    }

    void GiveHoldings(std::string holdings) {
        server.Handle({"POST", fmt::format("/stand-in/sweepstakes/{}/anna", k_event), {}, std::move(holdings)});
    }

    void Join(std::string holdings) {
        GiveHoldings(std::move(holdings));
        StartAsPlayerWhoKnowsIt();
        SignIn();
        Sweepstakes().SweepStakeTermsController().TryApproveTerms();
        ASSERT_TRUE(Until([&] { return Event().TryGetPromoPlayEvent() != nullptr; }));
    }

    // Makes the partner's answers about the player's entry two seconds late, as by a server that learns of changes later than the
    // others.
    void TellLate() {
        server.AddFault({.path = fmt::format("/orchestrator/v1/events/{}/enter", k_event), .times = -1, .change = [this](auto& answer) {
                             m_answers.emplace_back(clock.now, answer.body);
                             while (m_answers.size() > 1 && clock.now - m_answers[1].first >= engine::TimeSpan::Seconds(2))
                                 m_answers.pop_front();
                             answer.body = m_answers.front().second;
                         }});
        Provider().RefreshEvent();
        Settle();
    }

    int Tickets() { return Event().GetCurrent(SweepStakeEventObservablesEnum::Token); }
    int Coins() { return Game().Count(account::InventoryTypeEnum::Money); }
    testing::AssertionResult OpenShop() {
        const auto tapped = Tap("AddMoneyButtonPressed");
        return tapped ? Until([&] { return Screen() == "FSWorldShop" && CanTap("Home"); }) : tapped;
    }
    // Scrolls the shop until the card can be reached, and taps it.
    testing::AssertionResult TapInShop(const char* card) {
        Wait(1);
        if (!CanTap(card) && CanTap("MoreOffersButtonPressed") && Tap("MoreOffersButtonPressed")) Wait(1);
        const glm::vec2 size = Game().Engine().GetScreen().Size();
        for (int swipe = 0; swipe < 12 && !CanTap(card); ++swipe) {
            Swipe(size * glm::vec2(0.02f, 0.4f), size * glm::vec2(0.02f, 0.55f));
            Wait(1);
        }
        SavePicture(std::string("Shop_") + card);
        return Tap(card);
    }

    // Closes the game and opens it again. Returns before the board has shown anything.
    void Restart() {
        Account().SaveOnDevice();
        Wait(0.2f);
        Start();
        ASSERT_TRUE(FinishTurn());
        Settle();
        WaiveLevel();
    }

    template <class State, class... Args>
    void Push(Args... args) {
        world::WorldSceneMono::Instance()->GetFlowStack().Push(World().life->New<State>(World(), args...));
    }

    // Writes the text into every field on the screen.
    void Type(const std::string& text) {
        for (engine::TextField* field : Game().Engine().GetStage().FindAll<engine::TextField>()) {
            if (field->Object().IsActiveInHierarchy()) field->SetText(text);
        }
    }

    std::string TextOf(std::string_view objectName) {
        for (engine::Label* label : Game().Engine().GetStage().FindAll<engine::Label>()) {
            if (label->Object().Name() == objectName && label->Object().IsActiveInHierarchy()) return label->Text();
        }
        return {};
    }

private:
    std::deque<std::pair<engine::DateTime, std::string>> m_answers;
};

}  // namespace sweepstakes
