#include "game/sweepstakes/popups/notice_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/notices/notice_utils.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/shop/cards/shop_item_monos.h"
#include "game/sweepstakes/popups/offer_popup_view.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/hyperlink_text_button.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/analytics/notices/notice.h"

namespace sweepstakes {

static constexpr const char* k_noticeRewardContext = account::RewardHandlingContext::k_noticeContext;

class FMOfferDerivedNotice : public FMIAPOfferPopup {
public:
    engine::Ref<foundation::LocalisedTextLabel> BodyText;

    void Describe(engine::Fields& f) override {
        FMIAPOfferPopup::Describe(f);
        f("BodyText", BodyText);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVOfferDerivedNotice : public FVIAPOfferPopup {
public:
    explicit FVOfferDerivedNotice(FMOfferDerivedNotice& mono) : FVIAPOfferPopup(mono), m_mono(mono) {}

    // Shows a notice. Everything is set anew, as one notice follows another on this view.
    void Show(const analytics::Notice& notice, bool hasGift) {
        Wear(m_mono.TitleText, notice.Title.empty() ? TextOf("Header[Notice]") : notice.Title);
        m_mono.BodyText->SetText(notice.Body);
        m_mono.FlavourImage->Object().SetActive(!hasGift);
    }

protected:
    bool IsSweepstakeOffer() const override { return false; }

    void StateEntry_Presenting() override {
        FVIAPOfferPopup::StateEntry_Presenting();
        const bool liesBesideCoins = m_mono.PlusSymbol->IsActive();
        m_mono.BundleMono->PayoutsContainer->SetLocalScale(glm::vec3(liesBesideCoins ? 1.1f : 1.4f));
    }

private:
    FMOfferDerivedNotice& m_mono;
};

std::unique_ptr<framework::FlowView> FMOfferDerivedNotice::CreateFlowView() { return std::make_unique<FVOfferDerivedNotice>(*this); }

static const engine::Registered<FMOfferDerivedNotice> s_noticePopup;

FSOfferDerivedNotice::FSOfferDerivedNotice(ISweepStakeServicesPackage& services, std::shared_ptr<analytics::Notice> notice)
    : Screen(services), m_notice(std::move(notice)), m_awards(notices::NoticeUtils::CreateItemsFromNoticeParameters(*m_notice)) {}

shop::ShopItemPtr FSOfferDerivedNotice::GetShopItem() { return notices::NoticeUtils::ConvertItemListToShopItem(m_awards); }

void FSOfferDerivedNotice::OnViewProvided() {
    FSIAPOfferPopup::OnViewProvided();
    View()->Show(*m_notice, !m_awards.empty());
}

FSSweepStakesBase::ProcessResult FSOfferDerivedNotice::ProcessMessage(const IFlowMessage& message) {
    if (const auto* const link = dynamic_cast<const framework::FIHyperlinkTextButtonMessage*>(&message)) {
        OpenLink(link->LinkID());
    } else if (message.AsString() == "Close" || message.AsString() == "Continue") {
        ExitAndAward();
    } else {
        return ProcessResult::OK_Ignored;
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSOfferDerivedNotice::OpenLink(const std::string& linkId) const {
    if (const std::string* const url = m_notice->Parameters.Find(std::string(notices::NoticeUtils::k_linkParameterPrefix) + linkId)) {
        OpenPage(*url);
    } else {
        foundation::LogUtils::WarningLog("Couldn't find url for link ID " + linkId + " in parameters of notice " + m_notice->ID);
    }
}

rewards::RewardItems FSOfferDerivedNotice::Grant() const {
    const account::RewardContextProvider context{
        "Notice_" + m_notice->ID, k_noticeRewardContext, {}, account::CurrencyChangeReason::Notice};
    const auto unhandled = m_services.rewardHandler->HandleRewards(m_awards, context);
    rewards::RewardItems granted = m_awards;
    std::erase_if(granted, [&](const inventory::ItemPtr& item) { return unhandled.Contains(item); });
    if (unhandled.empty()) return granted;

    std::string info;
    for (const inventory::ItemPtr& item : unhandled) info += "Failed to award " + item->ItemName() + ". ";
    foundation::LogUtils::WarningLog(
        fmt::format("Notice {} encountered issues awarding items to the player. Info: {}MarkNoticeRead = True. ShowCeremony = {}.",
                    m_notice->ID, info, granted.empty() ? "False" : "True"));
    return granted;
}

void FSOfferDerivedNotice::ExitAndAward() {
    const rewards::RewardItems granted = Grant();
    m_notice->MarkAsRead();
    account::GameAccount& account = m_services.accountService->Account();
    account.SetPendingSaveFlag();
    if (granted.empty() || notices::NoticeFlowHelpers::SkipNoticeRewardCeremony(*m_notice)) {
        account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(k_noticeRewardContext);
        Stack()->Pop();
        return;
    }
    const account::RewardContextProvider context{k_noticeRewardContext, k_noticeRewardContext, m_notice->ID,
                                                 account::CurrencyChangeReason::Notice};
    Stack()->Swap(rewards::RewardFlowStateBuilder::Create(m_services, context, granted).HandlesInventoryRewarding(false).Build());
}

}  // namespace sweepstakes
