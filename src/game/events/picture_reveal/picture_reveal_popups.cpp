/*
 * Runs the event's introduction, info and main popups and carries out what the player does in
 * them. In the main popup a tap pays for a cover; the last cover completes the picture, grants its
 * reward and starts a lock time in which the finished picture is shown. When that has run out, the
 * popup goes on to the next picture or, after the last, to the grand prize. A set
 * m_rewardCeremonyLockTime marks this interval, and several methods depend on it.
 */
#include "game/events/picture_reveal/picture_reveal_popups.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/events/picture_reveal/picture_reveal_covers.h"
#include "game/events/picture_reveal/picture_reveal_main_popup_view.h"
#include "game/events/ui/multi_reward_display.h"
#include "game/events/ui/reward_granting.h"
#include "game/framework/world_feature_junction.h"
#include "game/rewards/ceremonies/fi_pending_reward_ceremony.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/flow/feature_schedule.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/event_signals.h"

namespace events {

class FMPictureRevealStartPopup : public FMTitledEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/PICTUREREVEALEVENT/PictureRevealEventStartPopup.prefab";

    engine::Ref<events::MultiRewardDisplay> MultiRewardDisplay;
    engine::Ref<engine::Label> IntroLabel;

    void Describe(engine::Fields& f) override {
        FMTitledEventPopup::Describe(f);
        f("MultiRewardDisplay", MultiRewardDisplay)("IntroLabel", IntroLabel);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Shows the introduction with the grand prize, if there is one. The flow state handles the button
// that leads on to the main popup.
class FVPictureRevealStartPopup : public FVTitledEventPopup<PictureRevealEvent> {
public:
    explicit FVPictureRevealStartPopup(FMPictureRevealStartPopup& mono) : FVTitledEventPopup(mono), m_popupMono(mono) {}

protected:
    void StateEntry_Presenting() override {
        FVTitledEventPopup::StateEntry_Presenting();
        // Called directly to fill the intro text for the first time; the same override renews it
        // when the time is up.
        OnTimeUpChanged();
        // Happens as soon as the popup is presented, so the player counts as introduced however he
        // leaves it.
        m_event->MarkEventAsIntroduced();
        if (const RewardPtr prize = m_event->PictureRevealRewardsModule().GetGrandPrize()) {
            m_popupMono.MultiRewardDisplay->SetRewardToDisplay(*prize, /*rank*/ 1, {MultiRewardDisplay::DisplayType::Pouch});
        }
    }

    void OnTimeUpChanged() override { m_popupMono.IntroLabel->SetText(CallToWin(m_event->ComponentProxyEvent().EventIntroLabel())); }

private:
    FMPictureRevealStartPopup& m_popupMono;
};

// Defined down here because creating the view needs its complete class, which in turn uses the
// scene part above.
std::unique_ptr<framework::FlowView> FMPictureRevealStartPopup::CreateFlowView() {
    return std::make_unique<FVPictureRevealStartPopup>(*this);
}

using FVPictureRevealInfoPopup = FVHowToPlayPopup<PictureRevealEvent>;

class FMPictureRevealInfoPopup : public FMHowToPlayPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/PICTUREREVEALEVENT/PictureRevealEventInfoPopup.prefab";

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVPictureRevealInfoPopup>(*this); }
};

static const engine::Registered<FMPictureRevealStartPopup> s_pictureRevealStartPopup;
static const engine::Registered<FMPictureRevealInfoPopup> s_pictureRevealInfoPopup;

static const account::RewardContextProvider& PictureRewardContext() {
    return account::RewardHandlingContext::PictureRevealEventRewardContext;
}

// Reports all covers of the event and those already removed, for example 30 and 12. It is sent on
// backgrounding as well as on detaching, so one visit may send several signals.
void FSPictureRevealPopup::FireInteraction() {
    const PictureRevealModule& rules = m_event->PictureRevealModule();
    m_services.signalProvider->Fire(analytics::EventInteractionSignal{m_closingContext, analytics::GameEventType::PictureRevealEvent,
                                                                      rules.TotalCoversForAllPictures(),
                                                                      rules.TotalRevealedCoversForAllPictures()});
}

void FSPictureRevealPopup::StateEntry_Backgrounding() {
    FireInteraction();
    FSTitledEventPopup::StateEntry_Backgrounding();
}

void FSPictureRevealPopup::StateEntry_Detaching() {
    FireInteraction();
    FSTitledEventPopup::StateEntry_Detaching();
}

FSPictureRevealStartPopup::FSPictureRevealStartPopup(world::WorldSceneServices& services, PictureRevealEvent& event)
    : Screen(services, event, analytics::EventInteractionContext::EventIntroPopup) {}

FSPictureRevealPopup::ProcessResult FSPictureRevealStartPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "OK") return FSPictureRevealPopup::ProcessMessage(message);
    // Swaps instead of pushing, so the introduction isn't waiting underneath when the main popup
    // is closed.
    Stack()->Swap(NewState<FSPictureRevealMainPopup>(*m_event));
    return ProcessResult::OK_ActionedExclusive;
}

FSPictureRevealInfoPopup::FSPictureRevealInfoPopup(world::WorldSceneServices& services, PictureRevealEvent& event)
    : Screen(services, event, analytics::EventInteractionContext::EventInfoPopup) {}

FSPictureRevealMainPopup::FSPictureRevealMainPopup(world::WorldSceneServices& services, PictureRevealEvent& event)
    : Screen(services, event, analytics::EventInteractionContext::EventMainPopup) {}

void FSPictureRevealMainPopup::StateEntry_Attaching() {
    FSPictureRevealPopup::StateEntry_Attaching();
    m_event->IsMainPopupOpen = true;
    TakeLastChance();
}

// Called on attaching and again in each active update, so that an event ending while the popup is
// open is noticed too. TryBeginLastChance stands first because the last chance is to begin even if
// no cover is affordable; only the message depends on that.
void FSPictureRevealMainPopup::TakeLastChance() {
    if (m_event->TryBeginLastChance() && m_event->PictureRevealModule().CanAnyCoverBeRevealedForCurrentPicture()) {
        View()->ScheduleLastChanceMessage();
    }
}

void FSPictureRevealMainPopup::StateEntry_Active() {
    FSPictureRevealPopup::StateEntry_Active();
    // The picture may be complete already: the studio may have given it fewer covers than the player has taken away.
    if (m_event->PictureRevealModule().CanCompleteCurrentPicture()) CompletePicture();
}

void FSPictureRevealMainPopup::StateUpdate_Active() {
    TakeLastChance();
    // Counts down only while a lock time is set. The comparison is strict: a lock of 2 seconds
    // with updates of 0.5 seconds reaches 0 at the fourth update and ends at the fifth.
    if (m_rewardCeremonyLockTime && (*m_rewardCeremonyLockTime -= m_services.stage->GetEngine().Time().Delta()) < 0) {
        // Must be cleared before going on, as ProcessMessage ignores messages while it is set, and
        // GoOnAfterPicture sends the pending ceremony as a message to this very state.
        m_rewardCeremonyLockTime.reset();
        GoOnAfterPicture();
        // After the last picture this state has just been swapped out of the stack, so the rest of
        // its update is skipped.
        if (m_event->HasCompleted()) return;
    }
    FSPictureRevealPopup::StateUpdate_Active();
}

void FSPictureRevealMainPopup::StateEntry_Detaching() {
    FSPictureRevealPopup::StateEntry_Detaching();
    m_event->IsMainPopupOpen = false;
    // Covers removed since the last save are written now. Completing a picture saves at once and
    // leaves the flag cleared.
    if (m_needsToUpdateSaveData) Save();
    if (m_rewardCeremonyLockTime) {
        RewardGranting::ShowAllAtOnce(m_services, PictureRewardContext());  // the event was withdrawn before the reward's ceremony
    } else {
        // Also reached when the last picture has led on to the grand prize, because the lock time
        // has been cleared by then.
        m_event->EndLastChance();
    }
}

// Writes the account to the device and clears the flag, so several removed covers can share one
// save.
void FSPictureRevealMainPopup::Save() {
    m_needsToUpdateSaveData = false;
    m_services.accountService->Account().SaveOnDevice();
}

FSPictureRevealPopup::ProcessResult FSPictureRevealMainPopup::ProcessMessage(const IFlowMessage& message) {
    // The module has already moved on while the view still shows the completed picture. A tap let
    // through now would buy a cover of the next picture, and paging would upset the step that
    // follows the lock time.
    if (m_rewardCeremonyLockTime) return ProcessResult::OK_Ignored;
    if (const auto* const tap = dynamic_cast<const FIPictureRevealCover::PictureRevealMessage*>(&message)) {
        HandleCoverRemovalAtIndex(tap->Index);
        return ProcessResult::OK_Actioned;
    }
    if (const auto* const pending = dynamic_cast<const rewards::FIPendingRewardCeremony*>(&message)) {
        // Pushed on top, so the main popup is still there when the ceremony is over.
        Stack()->Push(pending->RewardFlowStateBuilder()->Build());
        return ProcessResult::OK_Actioned;
    }
    if (message.AsString() == "Info") {
        Stack()->Push(NewState<FSPictureRevealInfoPopup>(*m_event));
    } else if (message.AsString() == "PictureLeft") {
        View()->UpdateSelectedPictureIndex(-1);
    } else if (message.AsString() == "PictureRight") {
        View()->UpdateSelectedPictureIndex(1);
    } else {
        return FSPictureRevealPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSPictureRevealMainPopup::HandleCoverRemovalAtIndex(int index) {
    PictureRevealModule& rules = m_event->PictureRevealModule();
    // A second tap on the same cover ends here, before it could be charged again.
    if (rules.IsCoverRevealedForCurrentPicture(index)) return;
    if (!rules.TrySpendCurrencyToRevealCover(rules.CurrentPictureIndex(), index)) return View()->ShowNotEnoughCurrencyMessage();
    View()->HideCoverAtIndex(index);
    // Saving is put off until the picture is complete or the popup is detached.
    m_needsToUpdateSaveData = true;
    if (rules.CanCompleteCurrentPicture()) CompletePicture();
}

// Claims the reward and saves right away, but leaves what follows to GoOnAfterPicture once the
// lock time is over. Called after a purchase, and on becoming active if the picture already has
// enough covers removed.
void FSPictureRevealMainPopup::CompletePicture() {
    PictureRevealModule& rules = m_event->PictureRevealModule();
    m_rewardCeremonyLockTime = View()->RewardCeremonyLockTime();
    rules.CompleteCurrentPicture();
    // Read after the completion, so the index now equals the number of completed pictures.
    // Finishing the picture at index 2 makes it 3 and fetches the reward for step 3.
    const RewardPtr reward = m_event->PictureRevealRewardsModule().TryGetRewardForPictureIndex(rules.CurrentPictureIndex());
    m_grantedItems = RewardGranting::ClaimAndGrant(*m_event, reward, m_services, PictureRewardContext());
    const auto pouch = RewardGranting::TryCreatePouchCeremony(m_grantedItems, m_services, PictureRewardContext());
    // In these two cases the items get a ceremony only after the lock time: a pouch its own, the
    // last picture that of the grand prize.
    if (pouch || rules.AreAllPicturesRevealed()) RewardGranting::NoteUnseen(m_grantedItems, m_services, PictureRewardContext());
    // Stores the completed picture together with its granted items before any animation runs, so
    // closing the game during the lock time doesn't separate the two.
    Save();
    View()->PlayRewardClaimAnimations(rules.AreAllPicturesRevealed());
    if (rules.AreAllPicturesRevealed()) return;  // the grand prize will fly to the counters
    RewardGranting::ShowAllAtOnce(m_services, PictureRewardContext());
    if (pouch) {
        auto builder = std::make_shared<rewards::RewardFlowStateBuilder>(*pouch);
        builder->WillSkipInventoryStreamCeremony(true);
        // Kept until the lock time is over, so the ceremony doesn't cover the finished picture.
        m_pendingRewardCeremony = std::make_shared<rewards::FIPendingRewardCeremony>(std::move(builder));
    }
}

void FSPictureRevealMainPopup::GoOnAfterPicture() {
    if (!m_event->HasCompleted()) {
        // The exchange empties the member, so the ceremony is started once and not again after the
        // next picture.
        if (m_pendingRewardCeremony) ReceiveMessage(std::exchange(m_pendingRewardCeremony, nullptr));
        return View()->UpdateSelectedPictureIndex(1);
    }

    using Entry = presentation::GeneralFlowStateFeatureSchedular;
    presentation::GenericFeatureJunction::Schedule schedule;
    // The callbacks capture this state, whose members must stay alive until the junction has
    // called them. Without granted items only the gallery is scheduled.
    if (!m_grantedItems.empty()) schedule.Add(std::make_shared<Entry>([this] { return &BuildRewardFlowState(m_grantedItems); }, 1));
    const auto tryCreateGallery = [this]() -> engine::Maybe<framework::FlowState> {
        // The event may have been released during the ceremony. In that case no popup follows.
        if (m_event->IsReleased()) return {};
        return NewState<FSPictureRevealMainPopup>(*m_event);
    };
    schedule.Add(std::make_shared<Entry>(tryCreateGallery, 0));
    auto& junction = m_services.life->New<presentation::GenericFeatureJunction>(std::move(schedule));
    Stack()->Swap(m_services.life->New<world::FSWorldFeatureJunction>(m_services, junction, world::HideWorldHUDBehindFade(1, 2)));
}

// Builds the ceremony for the last picture's items. A pouch uses its own builder; anything else
// gets a general one that the player taps to open.
framework::FlowState& FSPictureRevealMainPopup::BuildRewardFlowState(const rewards::RewardItems& rewards) {
    const auto pouch = RewardGranting::TryCreatePouchCeremony(rewards, m_services, PictureRewardContext());
    auto ceremony =
        pouch ? *pouch : rewards::RewardFlowStateBuilder::Create(m_services, PictureRewardContext(), rewards).RequireTapToOpen(true);
    ceremony.WithViewProvider(rewards::RewardPopupOfType(*m_services.stage, rewards::RewardPopupType::WithBackgroundAndTitle));
    // Several items come in a chest and are claimed by a tap. The grand prize style and title
    // below apply to these and to a pouch, so a single item without a pouch keeps the plain form.
    if (rewards.size() > 1) ceremony.RequireTapToClaim(true).UseSpecialEvenOddRewardAnimation().UsesChestOfType("PictureRevealEvent");
    if (pouch || rewards.size() > 1) {
        ceremony.UsingRewardCeremonyStyle(rewards::RewardCeremonyStyles::GrandPrize).OverrideTitleText(k_grandPrizeLocKey);
    }
    return ceremony.Build();
}

}  // namespace events
