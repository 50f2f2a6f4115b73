/*
 * Shows the chain and plays what follows a claim. The view keeps its own m_shownProgress, which
 * lags behind the event's progress until the animations catch up. After OnClaimSucceeded,
 * StateUpdate_Interactive steps the reward ceremony, then slides the track on by one tier at a
 * time, and sends k_grandPrizeMessage when all offers are claimed and shown. The same update
 * rebuilds outdated rows, but only while nothing is playing. Dismissing drops the routines and
 * destroys the icons they left behind.
 */
#include "game/events/offers/chain_offer_views.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/template.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/framework/flow/flow_input.h"
#include "rules/account/game_account_service.h"
#include "rules/shop/shop_service.h"

namespace events {

namespace {

constexpr float k_delayBetweenDisplayItemPresentation = 0.05f;
constexpr float k_defaultInitialXPositionOverride = 2096;

const engine::Registered<FMChainOfferMainPopup> s_chainOfferMainPopup;
const engine::Registered<FMChainOfferCompletedPopup> s_chainOfferCompletedPopup;

class FVChainOfferCompletedPopup : public FVTitledEventPopup<ChainOfferEvent> {
public:
    explicit FVChainOfferCompletedPopup(FMChainOfferPopup& mono) : FVTitledEventPopup(mono), m_popup(mono) {}

protected:
    std::string Title() const override { return m_event->ComponentProxyEvent().CompletedLabelRel(); }

    void StateEntry_Presenting() override {
        FVTitledEventPopup::StateEntry_Presenting();
        m_popup.DescriptionTextLabel->SetText(m_event->ComponentProxyEvent().ChainEndDescriptionLabelRel());
        // Noted as soon as the popup is presented, not when it closes, and saved right after, so
        // ending the app here does not lose it.
        m_event->OnCompletePopupSeen();
        m_services->accountService->Account().SaveOnDevice();
    }

private:
    FMChainOfferPopup& m_popup;
};

}  // namespace

void FMChainOfferPopup::Describe(engine::Fields& f) {
    FMTitledEventPopup::Describe(f);
    f("SupportedUiType", m_supportedUiType)("DescriptionTextLabel", DescriptionTextLabel);
}

std::unique_ptr<framework::FlowView> FMChainOfferCompletedPopup::CreateFlowView() {
    return std::make_unique<FVChainOfferCompletedPopup>(*this);
}

void FMChainOfferMainPopup::Describe(engine::Fields& f) {
    FMChainOfferPopup::Describe(f);
    f("TitleLabelsOne", TitleLabelsOne)("TitleLabelsTwo", TitleLabelsTwo)("CoinOfferCost", CoinOfferCost);
    Track.Describe(f("RewardTiersDisplay", RewardTiersDisplay));
    f("Arrows", Arrows);
    f("PopupReferenceHeight", PopupReferenceHeight)("TierObjectsMinScale", TierObjectsMinScale)("TierObjectsMaxScale", TierObjectsMaxScale);
    f("ConsiderInitialXPositionOverride", ConsiderInitialXPositionOverride)("PresentDisplayItems", PresentDisplayItems);
    f("ScrollTime", ScrollTime)("UnlockTime", UnlockTime)("UnlockAnimationTime", UnlockAnimationTime)("ScrollCurve", ScrollCurve);
    f("InventoryAtlas", InventoryAtlas)("RewardIconTemplate", RewardIconTemplate)("RewardCeremonyConfig", RewardCeremonyConfig);
}

std::unique_ptr<framework::FlowView> FMChainOfferMainPopup::CreateFlowView() { return std::make_unique<FVChainOfferMainPopup>(*this); }

FVChainOfferMainPopup::FVChainOfferMainPopup(FMChainOfferMainPopup& mono)
    : FVTitledEventPopup(mono), m_popup(mono), m_tiers(*mono.RewardTiersDisplay) {}

void FVChainOfferMainPopup::StateEntry_Presenting() {
    SetObjectActive(true);
    // Comes first, as building, dressing and placing the rows below all start from this number.
    m_shownProgress = m_event->GetCurrentProgress();
    // A lock left over from an earlier showing would keep the update from stepping any animation.
    IsLockedByPurchaseSucceededPopup = false;
    SetupRewardTrackTiers();
    FitTierObjects();
    // With the override the rows start at that x instead of the track's own. Later calls of
    // PlaceRows pass none, and so put them on the track.
    const auto beside = m_popup.ConsiderInitialXPositionOverride ? std::optional(k_defaultInitialXPositionOverride) : std::nullopt;
    PlaceRows(m_shownProgress, static_cast<float>(m_shownProgress), beside);
    RefreshPopup();
    // Changes the texts if the event ends while the popup is open. StateEntry_Dismissing must
    // remove it again.
    m_event->OnEndedEvent.Add(this, &FVChainOfferMainPopup::RefreshPopup);
    FVTitledEventPopup::StateEntry_Presenting();
}

engine::Routine FVChainOfferMainPopup::PresentSequence() {
    engine::Routine base = FVTitledEventPopup::PresentSequence();
    // Covers just the rows that are seen, and stops at the chain's end: from tier 8 of 10 with 3
    // seen, only rows 8 and 9 are presented.
    const int end = std::min(m_shownProgress + m_popup.Track.TierDisplayPositionsCount, m_tiers.RowCount());
    for (int row = m_shownProgress; row < end; ++row) {
        // Steps the base sequence along with each pause, so the popup's own entry goes on while
        // the rows come in. Only the pause decides when the loop ends; what is left of the base is
        // played at the end.
        for (auto pause = foundation::RoutineUtils::Wait(m_popup, k_delayBetweenDisplayItemPresentation); base.Step(), pause.Step();)
            co_yield engine::k_nextFrame;
        if (m_popup.PresentDisplayItems) m_tiers.Row(row).Present();
    }
    co_yield std::move(base);
}

void FVChainOfferMainPopup::StateEntry_Dismissing() {
    m_event->OnEndedEvent.Remove(this, &FVChainOfferMainPopup::RefreshPopup);
    // The routines go before the icon holders, as they may still be playing icons inside them.
    m_animation = {};
    m_isAnimating = false;
    m_rewardRoutines.clear();
    for (const auto& holder : std::exchange(m_iconHolders, {})) holder->Destroy();
    FVTitledEventPopup::StateEntry_Dismissing();
}

void FVChainOfferMainPopup::RefreshPopup() {
    const ChainOfferEventComponentProxy& texts = m_event->ComponentProxyEvent();
    // Set ahead of the save at the end of this method.
    m_event->SetAutomaticPopupTimeStamp();
    m_popup.DescriptionTextLabel->SetText(m_event->CanConcludeEvent() ? texts.EndingDescriptionLabelRel()
                                                                      : texts.ChainDescriptionLabelRel());
    for (const auto& label : m_popup.TitleLabelsOne) label->SetText(texts.TitleLabelOne());
    for (const auto& label : m_popup.TitleLabelsTwo) label->SetText(texts.TitleLabelTwo());
    m_services->accountService->Account().SaveOnDevice();
}

void FVChainOfferMainPopup::SetupRewardTrackTiers() {
    // Read afresh for each call, because building the rows can change which button a row uses. The
    // old buttons must be deregistered before that, and the new ones registered after it.
    const auto inputs = [this] {
        const engine::List<framework::FIButton*> buttons = m_tiers.DisplayItemButtons();
        return engine::List<framework::IFlowInput*>(buttons.begin(), buttons.end());
    };
    DeregisterInputs(inputs());
    m_shownRewards = m_event->Rewards();
    m_tiersWithoutPrice.clear();
    m_tiers.DisplayRewards(m_shownRewards, *m_popup.InventoryAtlas, m_shownProgress, [this](RewardTierDisplayItem& row, int tier) {
        // A tier whose caption is missing is kept in this list, and the update tries it again
        // until there is one.
        if (!TryLabelButton(dynamic_cast<ChainOfferRewardTierDisplayItem&>(row), tier)) m_tiersWithoutPrice.Add(tier);
    });
    m_tiers.UpdateTierTextures(m_shownProgress);
    RegisterInputs(inputs());
}

std::optional<std::string> FVChainOfferMainPopup::CaptionOf(int tier) const {
    switch (m_event->GetChainOfferTypeForRewardIndex(tier)) {
        case ChainOfferEventOfferType::eFree: return m_event->ComponentProxyEvent().FreeLabel();
        case ChainOfferEventOfferType::eAdWatch: return m_event->ComponentProxyEvent().AdWatchLabel();
        // The same number that ClaimWithCoin spends, so the button cannot show another price.
        case ChainOfferEventOfferType::eCoin: return std::to_string(CoinOfferCost());
        case ChainOfferEventOfferType::eIAP:
            // May yield nothing, in which case the button keeps the template's text for now.
            return m_services->shopService->TryGetProductPriceString(m_event->GetProductIdForRewardIndex(tier));
    }
    return std::nullopt;
}

bool FVChainOfferMainPopup::TryLabelButton(ChainOfferRewardTierDisplayItem& row, int tier) const {
    const std::optional<std::string> caption = CaptionOf(tier);
    // Called even without a caption, so the right kind of button shows while its price is still
    // awaited.
    row.SetChainOfferType(m_event->GetChainOfferTypeForRewardIndex(tier), caption);
    return caption.has_value();
}

void FVChainOfferMainPopup::FitTierObjects() {
    const float height = m_popup.Object().LocalRect().Size().y;
    // Without a height or a reference there is no ratio to work with, so the present scale stays.
    if (height <= 0 || m_popup.PopupReferenceHeight <= 0) return;
    // A popup 800 high with a reference of 1000 gives 0.8, which a minimum of 0.85 raises to 0.85.
    const glm::vec3 scale(std::clamp(height / m_popup.PopupReferenceHeight, m_popup.TierObjectsMinScale, m_popup.TierObjectsMaxScale));
    // The update calls this method over and over, so the scale is written only when it differs.
    if (m_tiers.Object().LocalScale() != scale) m_tiers.Object().SetLocalScale(scale);
}

void FVChainOfferMainPopup::PlaceRows(int leavingRow, float progress, std::optional<float> xOverride) {
    const ChainOfferTrackLayout& track = m_popup.Track;
    for (int row = 0; row < m_tiers.RowCount(); ++row) {
        // PositionOf already adds InitialPosition, so its x is taken off again: with 100 there and
        // an override of 2096, the shift is 1996 and the row starts from 2096.
        const glm::vec2 shift(xOverride ? *xOverride - track.InitialPosition.x : 0, 0);
        m_tiers.Row(row).Object().SetLocalPosition({track.PositionOf(row, progress) + shift, 0});
        m_tiers.Row(row).Object().SetLocalScale(glm::vec3(track.ScaleOf(row, leavingRow, progress)));
    }
    // Rounded up, so during a slide the arrows already belong to the tier that is coming. With 5
    // rows and current tier 3, the first arrow shows because 4 < 5, and the second hides.
    const int current = static_cast<int>(std::ceil(progress));
    for (int arrow = 0; arrow < m_popup.Arrows.Count(); ++arrow) m_popup.Arrows[arrow]->SetActive(current + arrow + 1 < m_tiers.RowCount());
}

void FVChainOfferMainPopup::OnClaimSucceeded(int tier) {
    // The rows may have been built from a shorter list of rewards than the event has now.
    if (tier >= m_tiers.RowCount()) return;
    m_tiers.MarkRewardAtIndexClaimed(tier);
    m_animation = ShowRewardsRoutine(tier);
    // Set at once rather than left to the next update, which returns early while the purchase
    // popup holds its lock.
    m_isAnimating = true;
}

void FVChainOfferMainPopup::StateEntry_Interactive() {
    FVTitledEventPopup::StateEntry_Interactive();
    m_remainActiveInBackground = true;
}

void FVChainOfferMainPopup::StateUpdate_Interactive() {
    FVTitledEventPopup::StateUpdate_Interactive();
    FitTierObjects();
    if (IsLockedByPurchaseSucceededPopup) return;
    // Skipped when the rows no longer match the event, as a tier's number could then mean another
    // offer.
    if (!IsOutdated()) std::erase_if(m_tiersWithoutPrice, [this](int tier) { return TryLabelButton(m_tiers.Row(tier), tier); });
    m_isAnimating = m_animation.Step();
    // The icons run on their own and may outlast m_animation, so the track can slide while they
    // still play.
    std::erase_if(m_rewardRoutines, [](engine::Routine& icons) { return !icons.Step(); });
    if (m_isAnimating) return;
    // The icon routines refer to displays inside the rows, so the rows are not rebuilt until those
    // routines are done.
    if (IsOutdated() && m_rewardRoutines.empty()) {
        SetupRewardTrackTiers();
        PlaceRows(m_shownProgress, static_cast<float>(m_shownProgress));
    }

    // One slide covers one tier: if 4 is shown and the event is at 6, two slides follow each
    // other. The closing message waits until the shown progress has caught up.
    if (m_shownProgress < m_event->GetCurrentProgress()) {
        m_animation = SlideAndUnlock();
        m_isAnimating = true;
    } else if (m_event->HasClaimedAllOffers()) {
        SendMessageToParentFlowState(std::make_shared<framework::StringFlowMessage>(k_grandPrizeMessage));
    }
}

engine::Routine FVChainOfferMainPopup::ShowRewardsRoutine(int tier) {
    const rewards::ChainOfferRewardCeremonyConfig& config = *m_popup.RewardCeremonyConfig;
    for (int slot = 0; slot < m_tiers.Row(tier).NumRewards(); ++slot) {
        // The new routine gets its first step in this same update, since the list is stepped after
        // m_animation.
        m_rewardRoutines.push_back(ShowRewardsOf(*m_tiers.Row(tier).RewardDisplays()[slot]));
        co_yield foundation::RoutineUtils::Wait(m_popup, config.TimeBetweenTierRewards);
    }
    // Holds the slide back for a while, but does not wait for the icons to finish. Three rewards
    // 0.2 seconds apart and a minimum of 1 second make 1.6 seconds.
    co_yield foundation::RoutineUtils::Wait(m_popup, config.MinimumCeremonyTime);
}

// The icons stand over the whole popup, and stay while their row shrinks away.
engine::Routine FVChainOfferMainPopup::ShowRewardsOf(MultiRewardDisplay& display) {
    engine::SceneObject& holder = m_services->stage->Create("Rewards", &m_popup.Object());
    holder.SetPosition(display.SinglePayoutRewardElementTransform().Position());
    // Finished icons stay in the scene; their holders are destroyed only when the popup is
    // dismissed.
    m_iconHolders.Add(holder);
    const rewards::TieredRewardPresentationCeremony ceremony{m_popup.RewardIconTemplate, holder, m_popup.RewardCeremonyConfig,
                                                             m_popup.InventoryAtlas};
    co_yield ceremony.Play(display.ItemBases);
}

engine::Routine FVChainOfferMainPopup::SlideAndUnlock() {
    // From here on m_shownProgress is the new tier, while leaving keeps the old one for the
    // shrinking row.
    const int leaving = m_shownProgress++;
    bool isSliding = true, isLocked = true;
    // All times count from the start of the slide, and the longest one decides. With a scroll of
    // 0.5, an unlock at 0.4 and an unlock animation time of 1, the routine runs for about 1
    // second.
    for (float seconds = 0; isSliding || isLocked || seconds < m_popup.UnlockAnimationTime;) {
        seconds += m_services->stage->GetEngine().Time().Delta();
        if (isSliding && seconds < m_popup.ScrollTime) {
            // Kept below 1 because the fraction of a full step is 0: at exactly 3.0 the fade would
            // fall back to the old look for a frame. The clamp also holds a curve that overshoots.
            const float progress =
                static_cast<float>(leaving) + std::clamp(m_popup.ScrollCurve.Evaluate(seconds / m_popup.ScrollTime), 0.f, 0.999f);
            PlaceRows(leaving, progress);
            for (int row = leaving; row < m_tiers.RowCount(); ++row)
                m_tiers.Row(row).SetTextureCrossFadeValue(m_popup.Track.SlideOf(row, progress));
        } else if (std::exchange(isSliding, false)) {
            // Runs once, to put the rows exactly on the new tier. A ScrollTime of 0 comes straight
            // here, without a division by it.
            PlaceRows(m_shownProgress, static_cast<float>(m_shownProgress));
            m_tiers.UpdateTierTextures(m_shownProgress);
        }
        // Tested apart from the slide, so the new tier can unlock while the rows are still moving.
        if (seconds >= m_popup.UnlockTime && std::exchange(isLocked, false)) m_tiers.MarkRewardAtIndexUnlocked(m_shownProgress);
        co_yield engine::k_nextFrame;
    }
}

}  // namespace events
