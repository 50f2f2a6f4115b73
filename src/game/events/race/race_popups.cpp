#include "game/events/race/race_popups.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/framework/world_feature_junction.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/flow/feature_schedule.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/events/reward_items.h"

namespace events {

using account::RewardHandlingContext;
using analytics::EventInteractionContext;
using analytics::EventPopupOutcomes;

namespace {

class LastRaceEndTimeProvider : public IEndTimeProvider {
public:
    explicit LastRaceEndTimeProvider(std::shared_ptr<const CompetitiveBurstEvent> event) : m_event(std::move(event)) {}
    engine::DateTime EndTime() const override { return m_event->GetLastTimeRaceCanStart(); }

private:
    const std::shared_ptr<const CompetitiveBurstEvent> m_event;
};

// Shows a mark while races bring unlimited lives.
template <class Mono>
struct WithInfiniteLivesMark : Mono {
    engine::Ref<engine::SceneObject> InfiniteLivesRoot;

    void Describe(engine::Fields& f) override {
        Mono::Describe(f);
        f("InfiniteLivesRoot", InfiniteLivesRoot);
    }
};

struct RaceStartParts : WithInfiniteLivesMark<FMLeaderboardStartPopup> {
    engine::Ref<engine::Label> StartButtonTextLabel;

    void Describe(engine::Fields& f) override {
        WithInfiniteLivesMark::Describe(f);
        f("StartButtonTextLabel", StartButtonTextLabel);
    }
};
using RaceHowToPlayParts = WithInfiniteLivesMark<FMLeaderboardHowToPlayPopup>;

class FVCompetitiveBurstEventStartPopup : public FVLeaderboardStartPopup<CompetitiveBurstEvent, RaceStartParts> {
public:
    using FVLeaderboardStartPopup::FVLeaderboardStartPopup;

    void SetEvent(std::shared_ptr<CompetitiveBurstEvent> event) override {
        FVLeaderboardStartPopup::SetEvent(event);
        SetEndTimeProvider(std::make_shared<LastRaceEndTimeProvider>(event));
    }

protected:
    void Fill() override {
        FVLeaderboardStartPopup::Fill();
        m_popup.InfiniteLivesRoot->SetActive(m_event->RacesStartWithInfiniteLives());
        m_popup.StartButtonTextLabel->SetText(m_event->ComponentProxyEvent().StartLabel());
    }
};

class FVCompetitiveBurstEventHowToPlayPopup : public FVLeaderboardHowToPlayPopup<CompetitiveBurstEvent, RaceHowToPlayParts> {
public:
    using FVLeaderboardHowToPlayPopup::FVLeaderboardHowToPlayPopup;

protected:
    void Fill() override {
        FVLeaderboardHowToPlayPopup::Fill();
        m_popup.InfiniteLivesRoot->SetActive(m_event->RacesStartWithInfiniteLives());
    }
};

template <class View>
class CountingDownTheRace : public View {
public:
    using View::View;

    void SetEvent(std::shared_ptr<CompetitiveBurstEvent> event) override {
        View::SetEvent(event);
        this->SetEndTimeProvider({event, &event->RaceModule()});
    }
};
using FVCompetitiveBurstEventRaceEndedPopup = CountingDownTheRace<FVLeaderboardEndPopup<CompetitiveBurstEvent>>;

// Keeps the leaderboard up to date while it is open: a race is short, and the player is to see the others win, and the finish.
class FVCompetitiveBurstEventMainPopup : public CountingDownTheRace<FVLeaderboardMainPopup<CompetitiveBurstEvent>> {
public:
    using CountingDownTheRace::CountingDownTheRace;

protected:
    void StateUpdate_Interactive() override {
        if (m_popup.UpdateLeaderboard(*m_event)) InitializeInputs();
        CountingDownTheRace::StateUpdate_Interactive();
    }
};

}  // namespace

class FMCompetitiveBurstEventStartPopup : public ShownBy<RaceStartParts, FVCompetitiveBurstEventStartPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/COMPETITIVEBURSTEVENT/CompetitiveBurstEventStartPopup.prefab";
};
class FMCompetitiveBurstEventHowToPlayPopup : public ShownBy<RaceHowToPlayParts, FVCompetitiveBurstEventHowToPlayPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/COMPETITIVEBURSTEVENT/CompetitiveBurstEventInfoPopUp.prefab";
};
class FMCompetitiveBurstEventMainPopup : public ShownBy<FMPopupWithLeaderboard, FVCompetitiveBurstEventMainPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/COMPETITIVEBURSTEVENT/CompetitiveBurstEventMainPopup.prefab";
};
class FMCompetitiveBurstEventRaceEndedPopup : public ShownBy<FMLeaderboardEndPopup, FVCompetitiveBurstEventRaceEndedPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/COMPETITIVEBURSTEVENT/CompetitiveBurstEventRaceEndPopup.prefab";
};

static const engine::Registered<FMCompetitiveBurstEventStartPopup> s_raceStartPopup;
static const engine::Registered<FMCompetitiveBurstEventHowToPlayPopup> s_raceHowToPlayPopup;
static const engine::Registered<FMCompetitiveBurstEventMainPopup> s_raceMainPopup;
static const engine::Registered<FMCompetitiveBurstEventRaceEndedPopup> s_raceEndedPopup;

FSCompetitiveBurstEventStartPopup::FSCompetitiveBurstEventStartPopup(world::WorldSceneServices& services, Variant variant, bool automatic,
                                                                     CompetitiveBurstEvent& event)
    : Screen(services, event), m_variant(variant), m_isAutomatic(automatic), m_endReachedNotified(variant == Variant::End) {}

void FSCompetitiveBurstEventStartPopup::StateEntry_Attaching() {
    SetViewVariant(m_variant);
    FSLeaderboardEventPopup::StateEntry_Attaching();
    if (m_variant == Variant::End) {
        m_event->MarkEventEndPopupShown();
    } else {
        m_event->MarkEventAsIntroduced();
    }
}

void FSCompetitiveBurstEventStartPopup::StateUpdate_Active() {
    if (!m_event->HasEnoughTimeToStartNewRace() && !std::exchange(m_endReachedNotified, true)) return OnEndTimeReached();
    FSLeaderboardEventPopup::StateUpdate_Active();
}

void FSCompetitiveBurstEventStartPopup::StateEntry_Detaching() {
    Report(m_variant == Variant::Start ? EventInteractionContext::EventIntroPopup : EventInteractionContext::EventEndedPopup,
           std::max(m_event->GetRankInLeaderboard(), 0), EventPopupOutcomes::PopupClosed);
    // The event may have ended, and asked for its end popup, only while this popup was open. This one has told the player, so the
    // end popup counts as shown.
    if (m_variant == Variant::End) m_event->MarkEventEndPopupShown();
    FSLeaderboardEventPopup::StateEntry_Detaching();
}

FSCompetitiveBurstEventPopup::ProcessResult FSCompetitiveBurstEventStartPopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text == "Close") {
        Close();
    } else if (text == "EndTimeReached") {
        OnEndTimeReached();
    } else if (text == "Play") {
        StartRace();
    } else {
        return FSLeaderboardEventPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSCompetitiveBurstEventStartPopup::Close() {
    AnalyticsBuilder().SetOutcome(EventPopupOutcomes::PopupClosed);
    Stack()->Pop();
}

void FSCompetitiveBurstEventStartPopup::OnEndTimeReached() {
    AnalyticsBuilder().SetOutcome("EndTimeReached");
    Stack()->Swap(NewState<FSCompetitiveBurstEventStartPopup>(Variant::End, /*automatic*/ true, *m_event));
}

void FSCompetitiveBurstEventStartPopup::GoToLevel() {
    AnalyticsBuilder().SetOutcome(EventPopupOutcomes::PopupClosed);
    Stack()->Swap(m_services.routes->ToLevel());
}

void FSCompetitiveBurstEventStartPopup::StartRace() {
    // A link may open this popup at any time, so also when no race can begin.
    if (m_event->IsWaitingForRivals()) return GoToLevel();
    if (!m_event->EnterRace()) return Close();
    AnalyticsBuilder().SetOutcome("RaceStarted");
    if (!m_event->RacesStartWithInfiniteLives()) {
        Stack()->Swap(NewState<FSCompetitiveBurstEventMainPopup>(*m_event));
        return RequestLocalSave(m_services);
    }

    const auto& context = RewardHandlingContext::CompetitiveBurstEventEntryRewardContext;
    const rewards::RewardItems lives{
        std::make_shared<account::TimedInventoryItem>(account::InventoryTypeEnum::Lives, m_event->RaceDuration())};
    rewards::GrantRewards(m_services, lives, context);
    RequestLocalSave(m_services);
    auto& ceremony = rewards::RewardFlowStateBuilder::Create(m_services, context, lives).Build();
    // If the race is over before the player has left the ceremony of his lives, the board shows him its result.
    const auto tryCreateRace = [this]() -> engine::Maybe<framework::FlowState> {
        if (m_event->IsReleased() || !m_event->ShouldShowActiveRacePopup()) return {};
        return NewState<FSCompetitiveBurstEventMainPopup>(*m_event);
    };
    using Entry = presentation::GeneralFlowStateFeatureSchedular;
    Stack()->Swap(*world::ShowInARow(
        m_services, {std::make_shared<Entry>([&ceremony] { return &ceremony; }, 1), std::make_shared<Entry>(tryCreateRace, 0)}));
}

void FSRacePopup::StateEntry_Detaching() {
    Report(m_context, m_event->GetRankInLeaderboard(), m_outcome);
    FSLeaderboardEventPopup::StateEntry_Detaching();
}

FSCompetitiveBurstEventMainPopup::FSCompetitiveBurstEventMainPopup(world::WorldSceneServices& services, CompetitiveBurstEvent& event)
    : Screen(services, event, EventInteractionContext::EventMainPopup) {}

FSCompetitiveBurstEventPopup::ProcessResult FSCompetitiveBurstEventMainPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Close") {
        Close();
    } else if (message.AsString() == "Info") {
        m_outcome = "HowToPlayPopupOpened";
        Stack()->Push(NewState<FSCompetitiveBurstEventHowToPlayPopup>(*m_event));
    } else {
        return FSLeaderboardEventPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSCompetitiveBurstEventMainPopup::Close() {
    const bool isFinished = m_event->RaceModule().InFinishedRace();
    if (isFinished && !m_event->IsWaitingForLeaderboardToFreeze()) {
        m_outcome = "RaceEndedAndLeaderboardFrozen";
        Stack()->Swap(NewState<FSCompetitiveBurstEventRaceEndedPopup>(*m_event));
    } else {
        m_outcome = isFinished ? "RaceEndedButWaitingForLeaderboardFrozen" : EventPopupOutcomes::PopupClosed;
        Stack()->Pop();
    }
}

FSCompetitiveBurstEventHowToPlayPopup::FSCompetitiveBurstEventHowToPlayPopup(world::WorldSceneServices& services,
                                                                             CompetitiveBurstEvent& event)
    : Screen(services, event, EventInteractionContext::EventInfoPopup) {
    m_outcome = EventPopupOutcomes::PopupClosed;
}

FSCompetitiveBurstEventRaceEndedPopup::FSCompetitiveBurstEventRaceEndedPopup(world::WorldSceneServices& services,
                                                                             CompetitiveBurstEvent& event)
    : Screen(services, event, EventInteractionContext::EventRaceEndedPopup) {}

FSCompetitiveBurstEventPopup::ProcessResult FSCompetitiveBurstEventRaceEndedPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_claimMessage) return ClaimReward();
    if (message.AsString() != "Close") return FSLeaderboardEventPopup::ProcessMessage(message);
    m_outcome = EventPopupOutcomes::PopupClosed;
    Stack()->Pop();
    EndRace();
    return ProcessResult::OK_ActionedExclusive;
}

FSCompetitiveBurstEventPopup::ProcessResult FSCompetitiveBurstEventRaceEndedPopup::ClaimReward() {
    const RewardPtr reward = TakeReward();
    if (!reward) {
        foundation::LogUtils::WarningLog(fmt::format("Unable to return reward for rank {}", Rank()));
        return ProcessResult::Error;
    }
    const RankRewardCeremony ceremony{m_services, RewardHandlingContext::CompetitiveBurstEventFinalRewardContext,
                                      RewardToItemBaseConverter::ToItemBaseArray(*reward)};
    const rewards::RewardItems unhandled = m_services.rewardHandler->HandleRewards(ceremony.items, ceremony.context);
    if (!unhandled.empty()) {
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(unhandled, "Unhandled final Competitive Burst Event rewards"));
    }
    RewardGranting::NoteUnseen(ceremony.items, m_services, ceremony.context);
    m_outcome = "RewardsClaimed";
    const auto asItems =
        ceremony.AsItems(rewards::RewardChestNames::CompetitiveBurstEvent, m_event->ComponentProxyEvent().FinalRewardLabel());
    Stack()->Swap(ceremony.AsPouch().value_or(asItems).Build());
    EndRace();
    return ProcessResult::OK_ActionedExclusive;
}

void FSCompetitiveBurstEventRaceEndedPopup::EndRace() {
    m_event->MarkEventAsConcluded();
    RequestLocalSave(m_services);
}

}  // namespace events
