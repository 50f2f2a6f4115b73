#include "game/match_scene/popups/lives_popups.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/shop/shop.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

static const engine::Registered<FMNoMoreLivesPopup> s_noMoreLivesPopup;

namespace {

void SetText(const engine::Ref<foundation::LocalisedTextLabel>& label, const std::string& text) {
    if (label && label->Text() != text) label->SetText(text);
}

class FVNoMoreLivesPopup : public FVNoMoreLivesPopupBase<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    using FVNoMoreLivesPopupBase::FVNoMoreLivesPopupBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        return framework::EnumArbitrationManager<framework::MatchHUDTypes, int, bool>::All(
            0, false, {{BackgroundFade, 3, true}, {Currency, 3, true}});
    }
};

}  // namespace

bool TryPayForRefill(account::GameAccount& account, const account::PlayerLivesService& lives) {
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, "refill_lives", 1};
    return account.Inventory().TrySpendQuantity(account::InventoryTypeEnum::Money, lives.RefillCost(), info);
}

bool TryPurchaseRefill(account::GameAccountService& accounts, account::PlayerLivesService& lives) {
    if (!lives.CanUseMoreLives()) return true;  // the lives have come back by themselves
    if (!TryPayForRefill(accounts.Account(), lives)) return false;
    lives.RefillLives();
    accounts.Account().SaveOnDevice();
    return true;
}

void LivesLabels::Describe(engine::Fields& f) {
    f("TitleText", TitleText)("NumLivesLabelText", NumLivesLabelText)("TimeUntilLifeRegeneratedLabelText",
                                                                      TimeUntilLifeRegeneratedLabelText);
    f("ClockanimationFSMMono", ClockanimationFSMMono)("RefillLivesCostText", RefillLivesCostText);
}

void LivesLabels::Update(const account::PlayerLivesService& lives) const {
    // The title is chosen anew each time, as a life may come back while the popup is open.
    const char* const title = lives.LivesRemaining() ? "Header[MoreLives]" : "Header[NoLives]";
    if (TitleText && TitleText->LocalisedKey() != title) TitleText->LocaliseWithKey(title);
    SetText(NumLivesLabelText, std::to_string(lives.GetNumLives()));
    SetText(TimeUntilLifeRegeneratedLabelText, lives.GetTimeString());
    SetText(RefillLivesCostText, std::to_string(lives.RefillCost()));
    if (ClockanimationFSMMono && !ClockanimationFSMMono->IsPlaying() && !lives.LivesFull()) ClockanimationFSMMono->GoToState("Clock");
}

void FMNoMoreLivesPopupBase::Describe(engine::Fields& f) {
    FMWithSharedButtons::Describe(f);
    m_labels.Describe(f);
}

std::unique_ptr<framework::FlowView> FMNoMoreLivesPopup::CreateFlowView() { return std::make_unique<FVNoMoreLivesPopup>(*this); }

void FSNoMoreLivesPopupMatchGame::PushShop() { Stack()->Push(NewState<shop::FSMatchGameShop>("M3NoMoreLives_NotEnoughCurrency")); }

IFlowMessage::ProcessResult FSNoMoreLivesPopupMatchGame::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != k_addMoneyButtonMessage) return Base::ProcessMessage(message);
    PushShop();
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

}  // namespace match_scene
