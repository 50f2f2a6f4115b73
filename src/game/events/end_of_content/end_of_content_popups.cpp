#include "game/events/end_of_content/end_of_content_popups.h"

#include "engine/data/type_registry.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/hud/notification_permission_popup.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/events/reward_items.h"

namespace events {

using analytics::EventInteractionContext;

class FVEndOfContentEndPopup : public FVLeaderboardEndPopup<EndOfContentEvent> {
public:
    using FVLeaderboardEndPopup::FVLeaderboardEndPopup;
    using FVLeaderboardEndPopup::RemoveSharedUIContestants;

protected:
    engine::List<MultiRewardDisplay::DisplayType> ExcludedDisplayTypes() const override { return {}; }
    // Hides the popup when it comes back after the ceremony, or after the question whether the game may send notifications: there
    // is nothing left to collect, and the board is about to be loaded.
    void StateEntry_Foregrounding() override {
        FVLeaderboardEndPopup::StateEntry_Foregrounding();
        if (!m_event->HasPendingEndNotification()) SetObjectActive(false);
    }
};

class FMEndOfContentStartPopup : public ShownBy<FMLeaderboardStartPopup, FVLeaderboardStartPopup<EndOfContentEvent>> {
public:
    static constexpr const char* k_casPath = "EVENTS/ENDOFCONTENT/EndOfContentEventStartPopup.prefab";
};
class FMEndOfContentMainPopup : public ShownBy<FMPopupWithLeaderboard, FVLeaderboardMainPopup<EndOfContentEvent>> {
public:
    static constexpr const char* k_casPath = "EVENTS/ENDOFCONTENT/EndOfContentMainPopup.prefab";
};
class FMEndOfContentHowToPlayPopup : public ShownBy<FMLeaderboardHowToPlayPopup, FVLeaderboardHowToPlayPopup<EndOfContentEvent>> {
public:
    static constexpr const char* k_casPath = "EVENTS/ENDOFCONTENT/EndOfContentHowToPlayPopup.prefab";
};
class FMEndOfContentEndPopup : public ShownBy<FMLeaderboardEndPopup, FVEndOfContentEndPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/ENDOFCONTENT/EndOfContentEndPopup.prefab";
};

static const engine::Registered<FMEndOfContentStartPopup> s_endOfContentStartPopup;
static const engine::Registered<FMEndOfContentMainPopup> s_endOfContentMainPopup;
static const engine::Registered<FMEndOfContentHowToPlayPopup> s_endOfContentHowToPlayPopup;
static const engine::Registered<FMEndOfContentEndPopup> s_endOfContentEndPopup;

void FSEndOfContentEventPopup::StateEntry_Attaching() {
    FSLeaderboardEventPopup::StateEntry_Attaching();
    UpdateEventsNow();
}

void FSEndOfContentEventPopup::StateEntry_Detaching() {
    ReportOnce();
    FSLeaderboardEventPopup::StateEntry_Detaching();
}

void FSEndOfContentEventPopup::UpdateEventsNow() const { m_services.gameBrisaEventService->UpdateNow(/*force*/ true); }

// Loads the board anew. The popup is reported to analytics before, as a state that goes with its scene never detaches.
void FSEndOfContentEventPopup::ReloadWorld() {
    ReportOnce();
    LoadWorldScene();
    TryBusy();
}

void FSEndOfContentEventPopup::ReportOnce() {
    if (!std::exchange(m_isReported, true)) Report(m_context, m_event->GetRankInLeaderboard(), analytics::EventPopupOutcomes::PopupClosed);
}

FSEndOfContentStartPopup::FSEndOfContentStartPopup(world::WorldSceneServices& services, Variant variant, EndOfContentEvent& event)
    : Screen(services, event,
             variant == Variant::Start ? EventInteractionContext::EventIntroPopup : EventInteractionContext::EventEndedPopup),
      m_variant(variant) {}

void FSEndOfContentStartPopup::StateEntry_Attaching() {
    SetViewVariant(m_variant);
    FSEndOfContentEventPopup::StateEntry_Attaching();
    if (m_variant == Variant::End) {
        m_event->ConsumeEventEndedNotification();
        UpdateEventsNow();
    } else {
        m_event->MarkEventAsIntroduced();
    }
    RequestLocalSave(m_services);
}

FSEndOfContentEventPopup::ProcessResult FSEndOfContentStartPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Play") {
        m_event->SetPlayerAsParticipating();
        RequestLocalSave(m_services);
    } else if (message.AsString() != "Close" || !m_event->TerminatedOrEnding()) {
        return FSEndOfContentEventPopup::ProcessMessage(message);
    }
    ReloadWorld();
    return ProcessResult::OK_ActionedExclusive;
}

FSEndOfContentMainPopup::FSEndOfContentMainPopup(world::WorldSceneServices& services, EndOfContentEvent& event)
    : Screen(services, event, EventInteractionContext::EventMainPopup) {}

FSEndOfContentEventPopup::ProcessResult FSEndOfContentMainPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Info") return FSEndOfContentEventPopup::ProcessMessage(message);
    Stack()->Push(NewState<FSEndOfContentHowToPlayPopup>(*m_event));
    return ProcessResult::OK_ActionedExclusive;
}

FSEndOfContentHowToPlayPopup::FSEndOfContentHowToPlayPopup(world::WorldSceneServices& services, EndOfContentEvent& event)
    : Screen(services, event, EventInteractionContext::EventInfoPopup) {}

FSEndOfContentEndPopup::FSEndOfContentEndPopup(world::WorldSceneServices& services, EndOfContentEvent& event)
    : Screen(services, event, EventInteractionContext::EventPrizesPopup) {}

void FSEndOfContentEndPopup::StateUpdate_Active() {
    if (m_event->StateCategory() == EventStateCategory::Terminated) return ReloadWorld();
    FSEndOfContentEventPopup::StateUpdate_Active();
}

FSEndOfContentEventPopup::ProcessResult FSEndOfContentEndPopup::ProcessMessage(const IFlowMessage& message) {
    // The league's rewards are never marked as claimable: that the end is still unseen is what says that nothing was paid yet.
    const bool isUnpaid = m_event->HasPendingEndNotification() || m_event->HasUnclaimedReward();
    if (message.AsString() == "Continue") {
        Continue();
    } else if (message.AsString() == k_claimMessage && isUnpaid && HasReward()) {
        ClaimReward(*TakeReward());
    } else {
        return FSEndOfContentEventPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSEndOfContentEndPopup::Continue() {
    ConcludeEvent();
    if (!m_services.gameLocalNotificationService->MayAskPlayerForPermission()) return ReloadWorld();
    Stack()->Push(NewState<hud::FSNotificationPermissionPopup>(notifications::NotificationPermissionPopupContext::EventEnded));
}

void FSEndOfContentEndPopup::ClaimReward(Reward& reward) {
    const RankRewardCeremony ceremony{m_services, account::RewardHandlingContext::EndOfContentEventEntryRewardContext,
                                      RewardToItemBaseConverter::ToItemBaseArray(reward)};
    ceremony.Grant();
    m_event->ClaimRankReward(reward);
    ConcludeEvent();

    auto builder = ceremony.AsItems(RankRewardCeremony::ChestOfRank(Rank()), m_event->ComponentProxyEvent().FinalRewardLabel());
    Stack()->Push(builder.PromptNotificationPermissionWhenClosing(true).Build());
    View()->RemoveSharedUIContestants();
}

void FSEndOfContentEndPopup::ConcludeEvent() {
    m_event->ConsumeEventEndedNotification();
    RequestLocalSave(m_services);
    UpdateEventsNow();
}

engine::Maybe<framework::FlowState> TryCreateDueEndOfContentPopup(world::WorldSceneServices& services) {
    const auto event = services.gameBrisaEventService->GetEarliestEventByType<EndOfContentEvent>();
    if (!event || !services.endOfContentService->HasEndOfContentEvent()) return {};
    engine::Life& life = *services.life;
    if (event->CanShowEndPopup()) {
        if (event->IsRegisteredToLeaderboardAndHasScores()) return life.New<FSEndOfContentEndPopup>(services, *event);
        return life.New<FSEndOfContentStartPopup>(services, StartPopupVariant::End, *event);
    }
    if (event->CanShowStartPopup()) return life.New<FSEndOfContentStartPopup>(services, StartPopupVariant::Start, *event);
    return {};
}

}  // namespace events
