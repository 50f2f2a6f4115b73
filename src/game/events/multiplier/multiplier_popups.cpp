#include "game/events/multiplier/multiplier_popups.h"

#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "game/events/multiplier/multiplier_tier_widgets.h"
#include "game/events/ui/event_progress_bar.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/notification_permission_popup.h"
#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/events/reward_items.h"
#include "services/events/progress/progress_rewards_module.h"

namespace events {

using account::RewardHandlingContext;
using analytics::EventInteractionContext;

namespace {

struct MultiplierMainParts : FMPopupWithLeaderboard {
    engine::Ref<EventProgressBarWithRewards> EventProgressBar;
    engine::Ref<events::MultiplierTierView> MultiplierTierView;
    engine::Ref<engine::Label> DescriptionLabel, TooltipLabel;

    void Describe(engine::Fields& f) override {
        FMPopupWithLeaderboard::Describe(f);
        f("EventProgressBar", EventProgressBar)("MultiplierTierView", MultiplierTierView);
        f("DescriptionLabel", DescriptionLabel)("TooltipLabel", TooltipLabel);
    }
};

struct MultiplierEndParts : FMLeaderboardEndPopup {
    engine::Ref<EventProgressBarWithRewards> EventProgressBar;
    engine::Ref<engine::SceneObject> ProgressBarRoot;

    void Describe(engine::Fields& f) override {
        FMLeaderboardEndPopup::Describe(f);
        f("EventProgressBar", EventProgressBar)("ProgressBarRoot", ProgressBarRoot);
    }
};

struct MultiplierProgressTierParts : FMTitledEventPopup {
    engine::Ref<MultiplierLeaderboardRewardTiersDisplay> RewardTiersDisplay;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<hud::MessageDisplayer> MessageDisplayer;

    void Describe(engine::Fields& f) override {
        FMTitledEventPopup::Describe(f);
        f("RewardTiersDisplay", RewardTiersDisplay)("InventoryAtlas", InventoryAtlas)("MessageDisplayer", MessageDisplayer);
    }
};

struct ProgressBarCeremony {
    engine::Routine ProgressBarSequence;
    bool ProgressBarCeremonyPlaying = false;
};

// Fills the bar with the points that the player hasn't seen there, once the popup stands.
template <class View>
class WithProgressBar : public View, public ProgressBarCeremony {
public:
    using View::View;

protected:
    void StartProgressBar() {
        EventProgressBarWithRewards& bar = *this->m_popup.EventProgressBar;
        bar.Initialise(*this->m_event, *this->m_services->localisationService, this->m_event->ProgressRewardsModule());
        ProgressBarSequence = bar.StartAnimationIfRequired();
        ProgressBarCeremonyPlaying = true;
    }
    void StateUpdate_Interactive() override {
        ProgressBarCeremonyPlaying = ProgressBarSequence.Step();
        View::StateUpdate_Interactive();
    }
    void StateExit_Dismissing() override {
        ProgressBarSequence = {};
        View::StateExit_Dismissing();
    }
};

class FVMultiplierLeaderboardMainPopup : public WithProgressBar<FVLeaderboardMainPopup<MultiplierLeaderboardEvent, MultiplierMainParts>> {
public:
    using WithProgressBar::WithProgressBar;

protected:
    void Fill() override {
        WithProgressBar::Fill();
        OnTimeUpChanged();
        m_popup.MultiplierTierView->SetMultipliers(m_event->AllMultiplierTiers());
        m_popup.MultiplierTierView->AnimateSlider(m_event->TierLastSeen(), m_event->MultiplierTier());
        m_event->SetTierLastSeen(m_event->MultiplierTier());
        const bool hasRewardsOnTheWay = !m_event->ProgressRewardsModule().ProgressRewards().empty();
        m_popup.EventProgressBar->Object().SetActive(hasRewardsOnTheWay);
        if (hasRewardsOnTheWay) StartProgressBar();
    }
    // Shows what the next win would bring, or that there is nothing more to win.
    void OnTimeUpChanged() override {
        const auto& texts = m_event->ComponentProxyEvent();
        m_popup.DescriptionLabel->SetText(CallToWin(texts.EventDescriptionLabel()));
        m_popup.TooltipLabel->SetText(IsAnythingToWin() ? texts.MultiplierTipLabel() : "");
        m_popup.MultiplierTierView->Object().SetActive(IsAnythingToWin());
    }
};

class FVMultiplierLeaderboardEndPopup : public WithProgressBar<FVLeaderboardEndPopup<MultiplierLeaderboardEvent, MultiplierEndParts>> {
public:
    using WithProgressBar::WithProgressBar;

protected:
    void Fill() override {
        WithProgressBar::Fill();
        const bool hasProgressRewardsToClaim = m_event->ProgressRewardsModule().HasAnyClaimableRewards();
        m_popup.ProgressBarRoot->SetActive(hasProgressRewardsToClaim);
        if (hasProgressRewardsToClaim) StartProgressBar();
    }
};

class FVMultiplierLeaderboardProgressTierPopup : public FVLeaderboardEventPopup<MultiplierLeaderboardEvent, MultiplierProgressTierParts> {
public:
    using FVLeaderboardEventPopup::FVLeaderboardEventPopup;

protected:
    void Fill() override {
        const ProgressRewardsModule& track = m_event->ProgressRewardsModule();
        MultiplierLeaderboardRewardTiersDisplay& tiers = *m_popup.RewardTiersDisplay;
        tiers.SetMessageDisplayer(*m_popup.MessageDisplayer);
        tiers.DisplayRewards(track.GetAllRewards(), *m_popup.InventoryAtlas, track.GetIndexForNextUnclaimedReward());
        tiers.SetScrollToIndex(track.GetIndexForNextUnclaimedReward());
    }
};

}  // namespace

class FMMultiplierLeaderboardStartPopup : public ShownBy<FMLeaderboardStartPopup, FVLeaderboardStartPopup<MultiplierLeaderboardEvent>> {
public:
    static constexpr const char* k_casPath = "EVENTS/MULTIPLIERLEADERBOARDEVENT/MultiplierLeaderboardStartPopup.prefab";
};
class FMMultiplierLeaderboardHowToPlayPopup
    : public ShownBy<FMLeaderboardHowToPlayPopup, FVLeaderboardHowToPlayPopup<MultiplierLeaderboardEvent>> {
public:
    static constexpr const char* k_casPath = "EVENTS/MULTIPLIERLEADERBOARDEVENT/MultiplierLeaderboardInfoPopUp.prefab";
};
class FMMultiplierLeaderboardProgressTierPopup : public ShownBy<MultiplierProgressTierParts, FVMultiplierLeaderboardProgressTierPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/MULTIPLIERLEADERBOARDEVENT/MultiplierLeaderboardProgressTierPopup.prefab";
};
class FMMultiplierLeaderboardMainPopup : public ShownBy<MultiplierMainParts, FVMultiplierLeaderboardMainPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/MULTIPLIERLEADERBOARDEVENT/MultiplierLeaderboardMainPopup.prefab";
};
class FMMultiplierLeaderboardEndPopup : public ShownBy<MultiplierEndParts, FVMultiplierLeaderboardEndPopup> {
public:
    static constexpr const char* k_casPath = "EVENTS/MULTIPLIERLEADERBOARDEVENT/MultiplierLeaderboardEndPopup.prefab";
};

static const engine::Registered<FMMultiplierLeaderboardStartPopup> s_multiplierStartPopup;
static const engine::Registered<FMMultiplierLeaderboardHowToPlayPopup> s_multiplierHowToPlayPopup;
static const engine::Registered<FMMultiplierLeaderboardProgressTierPopup> s_multiplierProgressTierPopup;
static const engine::Registered<FMMultiplierLeaderboardMainPopup> s_multiplierMainPopup;
static const engine::Registered<FMMultiplierLeaderboardEndPopup> s_multiplierEndPopup;

void FSMultiplierLeaderboardPopupBase::StateEntry_Active() {
    Report(m_context, m_event->GetRankInLeaderboard());
    FSLeaderboardEventPopup::StateEntry_Active();
}

void FSMultiplierLeaderboardPopupBase::LeaveAfterEnd() {
    if (!m_services.gameLocalNotificationService->MayAskPlayerForPermission()) {
        Stack()->Pop();
    } else {
        Stack()->Swap(NewState<hud::FSNotificationPermissionPopup>(notifications::NotificationPermissionPopupContext::EventEnded));
    }
}

FSMultiplierLeaderboardStartPopup::FSMultiplierLeaderboardStartPopup(world::WorldSceneServices& services, Variant variant,
                                                                     MultiplierLeaderboardEvent& event)
    : Screen(services, event, EventInteractionContext::EventIntroPopup), m_variant(variant) {}

void FSMultiplierLeaderboardStartPopup::StateEntry_Attaching() {
    SetViewVariant(m_variant);
    FSMultiplierLeaderboardPopupBase::StateEntry_Attaching();
    if (m_variant == Variant::End) {
        m_event->ConsumeEventEndedNotification();
    } else {
        m_event->MarkEventAsIntroduced();
    }
}

FSMultiplierLeaderboardPopupBase::ProcessResult FSMultiplierLeaderboardStartPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Play") {
        Stack()->Swap(m_services.routes->ToLevel());
    } else if (message.AsString() == "Close" && m_variant == Variant::End) {
        LeaveAfterEnd();
    } else {
        return FSMultiplierLeaderboardPopupBase::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

FSMultiplierLeaderboardHowToPlayPopup::FSMultiplierLeaderboardHowToPlayPopup(world::WorldSceneServices& services,
                                                                             MultiplierLeaderboardEvent& event)
    : Screen(services, event, EventInteractionContext::EventInfoPopup) {}

FSMultiplierLeaderboardProgressTierPopup::FSMultiplierLeaderboardProgressTierPopup(world::WorldSceneServices& services,
                                                                                   MultiplierLeaderboardEvent& event)
    : Screen(services, event, EventInteractionContext::EventProgressPopup) {}

void FSMultiplierLeaderboardPopup::StateEntry_Attaching() {
    m_event->TryConsumeProgressChangeMessage();
    FSMultiplierLeaderboardPopupBase::StateEntry_Attaching();
}

void FSMultiplierLeaderboardPopup::StateEntry_Active() {
    FSMultiplierLeaderboardPopupBase::StateEntry_Active();
    if (!m_event->IsReleased()) ClaimAndAwardAllClaimableRewards();
}

void FSMultiplierLeaderboardPopup::StateUpdate_Active() {
    const auto bar = ViewAs<ProgressBarCeremony>();
    if ((bar && bar->ProgressBarCeremonyPlaying) || !TryPlayRewardCeremonies()) FSMultiplierLeaderboardPopupBase::StateUpdate_Active();
}

bool FSMultiplierLeaderboardPopup::TryPlayRewardCeremonies() {
    if (m_pendingRewardCeremonies.empty()) return false;
    auto& junction = m_services.life->New<presentation::GenericFeatureJunction>(std::exchange(m_pendingRewardCeremonies, {}));
    Stack()->Push(m_services.life->New<framework::FSFeatureJunction>(junction));
    return true;
}

void FSMultiplierLeaderboardPopup::ClaimAndAwardAllClaimableRewards() {
    const engine::List<RewardPtr> claimable = m_event->ProgressRewardsModule().GetAllClaimableRewards();
    const int pending = m_event->GetPendingProgressBarUpdates();
    m_event->ClearPendingProgressBarUpdates();
    for (const RewardPtr& reward : claimable) reward->Claim();
    for (const inventory::ItemPtr& item : RewardToItemBaseConverter::ToItemBaseList(claimable)) Award(item);
    if (!claimable.empty()) m_event->NotifyRewardsClaimed();
    if (!claimable.empty() || pending > 0) RequestLocalSave(m_services);
}

void FSMultiplierLeaderboardPopup::Award(const inventory::ItemPtr& item) {
    const account::RewardContextProvider& context = RewardHandlingContext::MultiplierLeaderboardEventContext;
    if (!m_services.rewardHandler->TryHandleReward(item, context))
        return foundation::LogUtils::WarningLog("Unable to handle reward " + item->ToString());

    if (const auto pouch = RankRewardCeremony{m_services, context, {item}}.AsPouch()) {
        RewardGranting::NoteUnseen({item}, m_services, context);
        m_pendingRewardCeremonies.Add(
            std::make_shared<presentation::GeneralFlowStateFeatureSchedular>([pouch] { return &pouch->Build(); }, 1));
    } else {
        RewardGranting::ShowAtOnce({item}, m_services, context);
    }
}

FSMultiplierLeaderboardMainPopup::FSMultiplierLeaderboardMainPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event)
    : Screen(services, event, EventInteractionContext::EventMainPopup) {}

FSMultiplierLeaderboardPopupBase::ProcessResult FSMultiplierLeaderboardMainPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Info") {
        Stack()->Push(NewState<FSMultiplierLeaderboardHowToPlayPopup>(*m_event));
    } else if (message.AsString() == "ProgressTier") {
        Stack()->Push(NewState<FSMultiplierLeaderboardProgressTierPopup>(*m_event));
    } else if (message.AsString() != "Close" || !TryPlayRewardCeremonies()) {
        return FSMultiplierLeaderboardPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

FSMultiplierLeaderboardEndPopup::FSMultiplierLeaderboardEndPopup(world::WorldSceneServices& services, MultiplierLeaderboardEvent& event)
    : Screen(services, event, EventInteractionContext::EventEndedPopup) {}

FSMultiplierLeaderboardPopupBase::ProcessResult FSMultiplierLeaderboardEndPopup::ProcessMessage(const IFlowMessage& message) {
    if (TryPlayRewardCeremonies()) return ProcessResult::OK_ActionedExclusive;
    if (message.AsString() == "Continue") {
        m_event->ConsumeEventEndedNotification();
        LeaveAfterEnd();
    } else if (message.AsString() == k_claimMessage && HasReward()) {
        ClaimRankReward(*TakeReward());
    } else {
        return FSMultiplierLeaderboardPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

// Gives the reward for the player's rank. The items and the claim go into one save.
void FSMultiplierLeaderboardEndPopup::ClaimRankReward(Reward& reward) {
    const RankRewardCeremony ceremony{m_services, RewardHandlingContext::MultiplierLeaderboardEventContext,
                                      RewardToItemBaseConverter::ToItemBaseArray(reward)};
    ceremony.Grant();
    m_event->ClaimRankReward(reward);
    m_event->ConsumeEventEndedNotification();
    RequestLocalSave(m_services);

    auto builder = ceremony.AsPouch().value_or(
        ceremony.AsItems(RankRewardCeremony::ChestOfRank(Rank()), m_event->ComponentProxyEvent().FinalRewardLabel()));
    builder.WithViewProvider(rewards::RewardPopupOfType(*m_services.stage, rewards::RewardPopupType::WithBackgroundAndTitle));
    Stack()->Swap(builder.PromptNotificationPermissionWhenClosing(true).Build());
}

}  // namespace events
