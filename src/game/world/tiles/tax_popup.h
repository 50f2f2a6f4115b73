#pragma once

#include "game/world/autobot/board_auto_bot.h"
#include "game/world/prizes/tile_rewards.h"
#include "game/world/tiles/free_parking.h"

namespace foundation {
class LocalisedTextLabel;
}

namespace world {

class FreeParkingStreamDestination;

// The popup's component. Its animation states "Idle", "HideChoices" and "ShowCollection" bring the choices and the pot in and out.
class FMTaxPopup : public FMWorldBase {
public:
    engine::Ref<rewards::RewardUIElementMono> TaxCostRewardMono;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Shared<rewards::CurrencyStreamSettingsProvider> CurrencyStreamSettingsProvider;
    engine::Ref<world::FreeParkingStreamDestination> FreeParkingStreamDestination;
    engine::Ref<world::FreeParkingCollectionMono> FreeParkingCollectionMono;

    void SetTitleTextKey(const std::string& key);
    void SetInsufficientFundsLabelVisibility(bool isVisible);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::List<engine::Ref<foundation::LocalisedTextLabel>> m_titleTexts;
    engine::Ref<engine::SceneObject> m_insufficientFundsParent;
};

class FVTaxPopup : public FVPotPopupBase {
public:
    explicit FVTaxPopup(FMTaxPopup& mono) : FVPotPopupBase(mono), m_popup(mono) {}

    void Init(const board::ITileInfo& tileInfo, int cost);
    // Lets the money fly to the pot. It is taken when it sets off.
    void PayTax(engine::Listener<> onPayTaxCompleted) { m_ceremony = PaymentSequence(onPayTaxCompleted); }

protected:
    void StateEntry_Interactive() override;

private:
    engine::Routine PaymentSequence(engine::Listener<> onPayTaxCompleted);
    void SendCoinsToPot();
    void TakeMoney();
    void OnCoinLanded(account::InventoryTypeEnum type, int amount);

    FMTaxPopup& m_popup;
    int m_cost = 0;
    RewardIcon m_costIcon;
};

// Lets the player pay into the pot, or go to jail.
class FSTaxPopup : public framework::Screen<FSWorldBase, FMTaxPopup, FVTaxPopup>, public IAnswersAutoBot {
public:
    static constexpr const char* k_acceptMessage = "Accept";
    static constexpr const char* k_declineMessage = "Decline";
    static constexpr int k_cost = 100;  // in money

    FSTaxPopup(WorldSceneServices& services, const board::ITileInfo& tileInfo) : Screen(services), m_tileInfo(tileInfo) {}

    std::shared_ptr<const IFlowMessage> AutoBotAnswer() const override;

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Accept();
    void OnPayTaxCompleted() { m_requestClose = true; }

    const board::ITileInfo& m_tileInfo;
    bool m_ceremonyInProgress = false;
    bool m_requestClose = false;
};

}  // namespace world
