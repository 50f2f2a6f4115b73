#pragma once

#include "engine/ui/event_list.h"
#include "game/sweepstakes/picker/collectible_row.h"
#include "game/sweepstakes/picker/scratch_card.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"

namespace rewards {
class CurrencyStreamSettingsProvider;
}

namespace account {
enum class InventoryTypeEnum;
class SweepStakeStickerItem;
}  // namespace account

// A card has two faces: foil to scratch, and chests to open.
namespace sweepstakes {

class SweepStakeBoardTileProvider;

class FMSweepStakesPickerMiniGame : public shop::FMShopScreen {
public:
    engine::Ref<SweepStakeCardPickerMono> Picker;
    float SuccessDismissDelaySeconds = 0;
    engine::EventList EnterDismissingState;

    void Describe(engine::Fields& f) override;
};

// Credits what a card wins at once, and tells its state how the card ended when all has come to rest.
class BaseFVSweepStakesCardPicker : public framework::FVAnimatedArbitratedUI<FMSweepStakesPickerMiniGame, ISweepStakeServicesPackage> {
public:
    explicit BaseFVSweepStakesCardPicker(FMSweepStakesPickerMiniGame& mono);

    // Says which card to show. Call it before the view is presented.
    void SetEventCardState(promo_play::EventCardState card) { m_eventCardState = std::move(card); }

    // Whether the next step is the player's: no slot waits for its symbol, and nothing that was won waits to be shown.
    bool IsPlayersTurn() const { return m_pickerMono.Picker->Interactable() && !m_isCardFinished && !m_pendingFlowStateMessage; }

protected:
    virtual void OnCardPickerEntryStateChanged(presentation::CardPickerEntryView& entry, const promo_play::EventCardState& card) = 0;
    // The reward is none when the card has won nothing.
    virtual void HandleRewardReceived(const std::optional<promo_play::PlayReward>& reward);
    virtual bool IsCelebrating() const { return false; }

    void StateFirstEntry_Presenting() override;
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Dismissing() override;
    engine::Routine DismissSequence() override;

    float Delta() const;

    promo_play::EventCardState m_eventCardState;
    std::optional<SweepStakeCardPickerView> m_cardPickerView;

private:
    void OnCardPickerStateChanged(presentation::ICardPickerView::StateEnum state);

    FMSweepStakesPickerMiniGame& m_pickerMono;
    std::shared_ptr<const framework::IFlowMessage> m_pendingFlowStateMessage;
    bool m_isCardFinished = false;
    float m_dismissDelaySeconds = 0;
};

class FMSweepStakesCardPicker : public FMSweepStakesPickerMiniGame {
public:
    engine::Ref<foundation::LocalisedTextLabel> Prompt;
    engine::Shared<engine::Template> CollectibleTemplate;
    engine::Ref<engine::SceneObject> CollectibleViewLayout;
    float IdleAnimationGapSeconds = 0;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVSweepStakesCardPicker : public BaseFVSweepStakesCardPicker {
public:
    explicit FVSweepStakesCardPicker(FMSweepStakesCardPicker& mono) : BaseFVSweepStakesCardPicker(mono), m_mono(mono) {}

protected:
    void OnCardPickerEntryStateChanged(presentation::CardPickerEntryView&, const promo_play::EventCardState& card) override;
    void HandleRewardReceived(const std::optional<promo_play::PlayReward>& reward) override;
    bool IsCelebrating() const override;

    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateExit_Dismissing() override;

private:
    FMSweepStakesCardPicker& m_mono;
    std::vector<std::unique_ptr<SweepStakeCollectibleView>> m_collectibleViews;
};

class FMSweepStakesChestPicker : public FMSweepStakesPickerMiniGame {
public:
    engine::Ref<sweepstakes::SweepStakeBoardTileProvider> SweepStakeBoardTileProvider;
    engine::Shared<rewards::CurrencyStreamSettingsProvider> RewardStreamSettings;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// The card as chests. They show what they might hold, and close one after another.
class FVSweepStakesChestPicker : public BaseFVSweepStakesCardPicker {
public:
    explicit FVSweepStakesChestPicker(FMSweepStakesChestPicker& mono) : BaseFVSweepStakesCardPicker(mono), m_mono(mono) {}

    // Lets the sticker fly from the last chest to its tile while the view is dismissed.
    void QueueStickerRewardCollectionSequence(std::shared_ptr<const account::SweepStakeStickerItem> sticker) {
        m_sticker = std::move(sticker);
    }

protected:
    void OnCardPickerEntryStateChanged(presentation::CardPickerEntryView& entry, const promo_play::EventCardState& card) override;

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    engine::Routine DismissSequence() override;

private:
    void OnStickerLanded(account::InventoryTypeEnum, int) {}

    FMSweepStakesChestPicker& m_mono;
    engine::Maybe<presentation::CardPickerEntryView> m_selectedEntryView;
    std::shared_ptr<const account::SweepStakeStickerItem> m_sticker;
};

}  // namespace sweepstakes
