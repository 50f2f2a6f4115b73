#include "game/deep_links/deep_link_states.h"

#include "engine/app/engine.h"
#include "game/events/board_collection/board_collection_event.h"
#include "game/events/board_collection/board_collection_popups.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/multiplier/multiplier_leaderboard_event.h"
#include "game/events/multiplier/multiplier_popups.h"
#include "game/events/picture_reveal/picture_reveal_event.h"
#include "game/events/picture_reveal/picture_reveal_popups.h"
#include "game/events/race/competitive_burst_event.h"
#include "game/events/race/race_popups.h"
#include "game/events/reward_track/reward_track_event.h"
#include "game/events/reward_track/reward_track_popups.h"
#include "game/framework/game_transition_service.h"
#include "game/framework/world_flow_bases.h"
#include "game/shop/shop.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/popups/reminder_popups.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/world/city/city_manager_service.h"
#include "game/world/introductions/city_intro.h"
#include "game/world/startup/world_startup_feature_junction.h"
#include "rules/account/game_account_service.h"
#include "services/settings/connectivity_service.h"

namespace deep_links {

namespace {

constexpr const char* k_deepLinkingContext = "DeepLinking";

// Base of the states that open a link's target. They have no view, and keep the scene's cover until the target is known. When the
// target is left, or can't be opened, the board starts as usual. A new city is introduced first: the player can roll from a target,
// and there would be an empty board behind it.
class FSDeepLink : public world::FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    // Opens the target if it can. Returns false to be called again in the next frame.
    virtual bool TryRedirect() = 0;

    void StateUpdate_Active() override {
        if (!m_services.accountService->Account().Board().HasSeenCurrentBoard()) {
            Stack()->Push(NewState<world::FSCityIntro>(m_services.cityManagerService->ActiveCityMarker()));
        } else if (m_isDone) {
            Stack()->Swap(world::WorldStartupFeatureJunction::Create(m_services));
        } else {
            m_isDone = TryRedirect();
        }
    }
    void StateExit_Active() override {
        FSWorldBase::StateExit_Active();
        m_services.transitionService->TryTearOffTransitionLock();
    }

    // Whether the live events are known. The game's start doesn't wait for their catalogue.
    bool AreEventsKnown() const { return m_services.gameBrisaEventService->BrisaEventService().IsInitialised(); }
    // Whether this state has waited long enough for something that may never come: events without a network, the sweepstakes where
    // there are none.
    bool HasWaitedTooLong() {
        const bool isOnline = m_services.connectivityService->ConnectivityService().ConnectionStatus();
        m_secondsWaited += m_services.stage->GetEngine().Time().UnscaledDelta();
        return m_secondsWaited >= (isOnline ? 5 : 1);
    }

private:
    float m_secondsWaited = 0;
    bool m_isDone = false;
};

class FSDeepLinkToShop : public FSDeepLink {
public:
    FSDeepLinkToShop(world::WorldSceneServices& services, bool initialiseWithCuratedView)
        : FSDeepLink(services), m_initialiseWithCuratedView(initialiseWithCuratedView) {}

protected:
    bool TryRedirect() override {
        m_services.transitionService->TryTearOffTransitionLock();
        if (m_services.transitionService->IsLoading()) return false;
        Stack()->Push(NewState<shop::FSWorldShop>(k_deepLinkingContext, /*useTabbedView*/ false, m_initialiseWithCuratedView));
        return true;
    }

private:
    const bool m_initialiseWithCuratedView;
};

class FSDeepLinkToPromoPlay : public FSDeepLink {
public:
    using FSDeepLink::FSDeepLink;

protected:
    bool TryRedirect() override {
        if (!AreEventsKnown()) return HasWaitedTooLong();
        if (!m_services.gameBrisaEventService->GetEarliestEventByType<sweepstakes::SweepStakeGMCEvent>()) return true;
        const sweepstakes::SweepStakeService& service = *m_services.sweepStakeService;
        if (!service.SweepStakeAvailabilityController().Enabled()) return true;
        // Until there is a valid event, the state waits: the partner's answer about it also tells whether sweepstakes are held
        // here.
        if (!service.SweepStakesEventProvider().CachedCompositeEvent().IsEventValid()) return HasWaitedTooLong();
        // The player's place and level are checked as for any other way into the sweepstakes: anybody can write a link.
        if (const auto screen = sweepstakes::DueSweepStakesPopups::Entrance(m_services, k_deepLinkingContext)) Stack()->Push(*screen);
        return true;
    }
};

template <class TEvent>
class FSDeepLinkToEvent : public FSDeepLink {
public:
    using FSDeepLink::FSDeepLink;

protected:
    virtual FlowState& NewStartScreen(TEvent& event) = 0;
    // Whether the event's start screen has anything to offer the player now.
    virtual bool CanStart(const TEvent&) const { return true; }
    // Whether it isn't known yet what the event's start screen leads to.
    virtual bool IsUndecided(const TEvent&) const { return false; }

    bool TryRedirect() override {
        if (!AreEventsKnown()) return HasWaitedTooLong();
        // Several updates may be needed: in the first, last week's event finds out that it is over; only then is this week's event
        // announced, and then begins.
        constexpr int k_updatesUntilActive = 3;
        for (int update = 0; update < k_updatesUntilActive; ++update) m_services.gameBrisaEventService->UpdateNow(/*force*/ true);
        const auto event = m_services.gameBrisaEventService->template GetEarliestEventByType<TEvent>();
        // An active event may have nothing left but its end: a cup waits for its last ranks, or a gallery is unveiled.
        const bool isOpen =
            event && event->StateCategory() == events::EventStateCategory::Active && !event->HasCompleted() && CanStart(*event);
        if (isOpen && IsUndecided(*event) && !HasWaitedTooLong()) return false;
        if (isOpen) Stack()->Push(NewStartScreen(*event));
        return true;
    }
};

class FSDeepLinkToRewardTrackEvent : public FSDeepLinkToEvent<events::RewardTrackEvent> {
    using FSDeepLinkToEvent::FSDeepLinkToEvent;
    FlowState& NewStartScreen(events::RewardTrackEvent& event) override {
        return NewState<events::FSRewardTrackIntroPopup>(event, /*shouldReturnToTierPopup*/ false);
    }
};

class FSDeepLinkToBoardCollectionEvent : public FSDeepLinkToEvent<events::BoardCollectionEvent> {
    using FSDeepLinkToEvent::FSDeepLinkToEvent;
    FlowState& NewStartScreen(events::BoardCollectionEvent& event) override {
        return NewState<events::FSBoardCollectionEventStartPopup>(event, /*canReturnToRewardPopup*/ false);
    }
};

class FSDeepLinkToPictureRevealEvent : public FSDeepLinkToEvent<events::PictureRevealEvent> {
    using FSDeepLinkToEvent::FSDeepLinkToEvent;
    FlowState& NewStartScreen(events::PictureRevealEvent& event) override { return NewState<events::FSPictureRevealStartPopup>(event); }
};

class FSDeepLinkToMultiplierLeaderboardEvent : public FSDeepLinkToEvent<events::MultiplierLeaderboardEvent> {
    using FSDeepLinkToEvent::FSDeepLinkToEvent;
    FlowState& NewStartScreen(events::MultiplierLeaderboardEvent& event) override {
        return NewState<events::FSMultiplierLeaderboardStartPopup>(events::StartPopupVariant::Start, event);
    }
};

class FSDeepLinkToCompetitiveBurstEvent : public FSDeepLinkToEvent<events::CompetitiveBurstEvent> {
    using FSDeepLinkToEvent::FSDeepLinkToEvent;
    FlowState& NewStartScreen(events::CompetitiveBurstEvent& event) override {
        return NewState<events::FSCompetitiveBurstEventStartPopup>(events::StartPopupVariant::Start, /*automatic*/ false, event);
    }
    bool CanStart(const events::CompetitiveBurstEvent& event) const override { return event.IsRaceOnOffer(); }
    bool IsUndecided(const events::CompetitiveBurstEvent& event) const override { return event.IsWaitingForRanks(); }
};

}  // namespace

engine::Maybe<framework::FlowState> NewDeepLinkState(std::string_view target, world::WorldSceneServices& services) {
    engine::Life& life = *services.life;
    if (target == "FullShop") return life.New<FSDeepLinkToShop>(services, /*initialiseWithCuratedView*/ false);
    if (target == "CuratedShop") return life.New<FSDeepLinkToShop>(services, /*initialiseWithCuratedView*/ true);
    if (target == "PromoPlay") return life.New<FSDeepLinkToPromoPlay>(services);
    if (target == "BoardCollectionEvent") return life.New<FSDeepLinkToBoardCollectionEvent>(services);
    if (target == "MultiplierLeaderboardEvent") return life.New<FSDeepLinkToMultiplierLeaderboardEvent>(services);
    if (target == "CompetitiveBurstEvent") return life.New<FSDeepLinkToCompetitiveBurstEvent>(services);
    if (target == "RewardTrackEvent") return life.New<FSDeepLinkToRewardTrackEvent>(services);
    if (target == "PictureRevealEvent") return life.New<FSDeepLinkToPictureRevealEvent>(services);
    return {};
}

}  // namespace deep_links
