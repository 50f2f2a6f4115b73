#include "game/events/board_collection/board_collection_popups.h"

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "game/events/board_collection/board_collection_popup_view.h"
#include "game/events/board_collection/board_collection_reward_popup.h"
#include "game/events/ui/event_progress_bar.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/event_signals.h"
#include "rules/board/runtime/board_service.h"
#include "rules/events/reward_items.h"

namespace events {

class FMBoardCollectionEventStartPopup : public FMBoardCollectionEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/BOARDCOLLECTIONEVENT/BoardCollectionEventStartPopup.prefab";

    engine::Ref<engine::SceneObject> RollButton, OkayButton;
    engine::Ref<engine::Label> RollButtonCounterLabel, DescriptionTextLabel;
    engine::Ref<rewards::RewardUIElementMono> GrandPrizeRewardElementMono;
    engine::Ref<engine::Image> GrandPrizeFrameImage, RollButtonDiceImage;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<EventProgressBarWithRewards> ProgressBarMono;

    void Describe(engine::Fields& f) override {
        FMBoardCollectionEventPopup::Describe(f);
        f("RollButton", RollButton)("OkayButton", OkayButton)("RollButtonCounterLabel", RollButtonCounterLabel);
        f("DescriptionTextLabel", DescriptionTextLabel)("GrandPrizeRewardElementMono", GrandPrizeRewardElementMono);
        f("GrandPrizeFrameImage", GrandPrizeFrameImage)("RollButtonDiceImage", RollButtonDiceImage);
        f("InventoryAtlas", InventoryAtlas)("ProgressBarMono", ProgressBarMono);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVBoardCollectionEventStartPopup : public FVBoardCollectionEventPopup {
public:
    explicit FVBoardCollectionEventStartPopup(FMBoardCollectionEventStartPopup& mono) : FVBoardCollectionEventPopup(mono), m_popup(mono) {}

protected:
    void StateEntry_Presenting() override {
        FVBoardCollectionEventPopup::StateEntry_Presenting();
        const RewardPtr prize = m_event->ProgressRewardsModule().GetGrandPrize();
        ShowItemOn(*m_popup.GrandPrizeRewardElementMono, prize ? RewardToItemBaseConverter::FirstItemOf(*prize) : nullptr,
                   *m_popup.InventoryAtlas);
        Wear(m_popup.GrandPrizeFrameImage, m_event->ComponentProxyEvent().TryGetStartPopupGrandPrizeFrameImage());
        StartProgressBar(*m_popup.ProgressBarMono);
        ShowCall();
    }
    void OnTimeUpChanged() override { ShowCall(); }

private:
    void ShowCall() {
        m_popup.DescriptionTextLabel->SetText(
            IsTimeUp() ? OverText()
                       : presentation::GameLocalisationService::GetLocalisedTextWithSingleParamFromText(
                             m_event->ComponentProxyEvent().EventInfoLabel(), std::to_string(m_event->NextGoalRequirement())));
        const board::BoardService& board = *m_services->boardService;
        const bool isCalled = !IsTimeUp() && !board.IsBoardContentCompleted() && !board.IsTurnInProgress;
        m_popup.OkayButton->SetActive(!isCalled);
        m_popup.RollButton->SetActive(isCalled);
        const account::InventoryTypeEnum currency = board.ActiveDiceContext().Currency;
        m_popup.RollButtonDiceImage->SetSprite(m_popup.InventoryAtlas->TryGetSprite(engine::EnumName(currency)));
        const int dice = m_services->accountService->Account().DeferredInventory().GetQuantity(currency);
        m_popup.RollButtonCounterLabel->SetText(std::to_string(dice));
    }

    FMBoardCollectionEventStartPopup& m_popup;
};

std::unique_ptr<framework::FlowView> FMBoardCollectionEventStartPopup::CreateFlowView() {
    return std::make_unique<FVBoardCollectionEventStartPopup>(*this);
}

class FMBoardCollectionEventEndPopup : public FMBoardCollectionEventPopup {
public:
    static constexpr const char* k_casPath = "EVENTS/BOARDCOLLECTIONEVENT/BoardCollectionEventEndPopup.prefab";

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVBoardCollectionEventPopup>(*this); }
};

static const engine::Registered<FMBoardCollectionEventStartPopup> s_boardCollectionStartPopup;
static const engine::Registered<FMBoardCollectionEventEndPopup> s_boardCollectionEndPopup;

void FSBoardCollectionEventPopup::StateEntry_Detaching() {
    const ProgressRewardsModule& tiers = m_event->ProgressRewardsModule();
    m_services.signalProvider->Fire(
        analytics::EventInteractionSignal{m_context, analytics::GameEventType::BoardCollectionEvent, tiers.GrandPrizeGoalIndex() + 1,
                                          tiers.GetCurrentIndexInProgress(m_event->GetTotalProgress()) + 1, m_analyticsOutcome});
    FSTitledEventPopup::StateEntry_Detaching();
}

FSBoardCollectionEventPopup::ProcessResult FSBoardCollectionEventPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSTitledEventPopup::ProcessMessage(message);
    m_analyticsOutcome = analytics::EventPopupOutcomes::PopupClosed;
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

FSBoardCollectionEventStartPopup::FSBoardCollectionEventStartPopup(world::WorldSceneServices& services, BoardCollectionEvent& event,
                                                                   bool canReturnToRewardPopup)
    : Screen(services, event, analytics::EventInteractionContext::EventInfoPopup), m_canReturnToRewardPopup(canReturnToRewardPopup) {}

void FSBoardCollectionEventStartPopup::StateEntry_Attaching() {
    FSBoardCollectionEventPopup::StateEntry_Attaching();
    m_event->MarkEventAsIntroduced();
}

FSBoardCollectionEventPopup::ProcessResult FSBoardCollectionEventStartPopup::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == "Roll") {
        Roll();
    } else if (message.AsString() == "Close" && m_canReturnToRewardPopup) {
        m_analyticsOutcome = analytics::EventPopupOutcomes::PopupClosed;
        Stack()->Swap(NewState<FSBoardCollectionEventRewardPopup>(*m_event));
    } else {
        return FSBoardCollectionEventPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSBoardCollectionEventStartPopup::Roll() {
    m_analyticsOutcome = analytics::EventPopupOutcomes::RollPressed;
    if (!m_services.boardService->IsCurrentBoardShown()) {
        // no roll on this board: the league has begun since the scene was loaded, and the idle board takes the player to the
        // league's board
        Stack()->Pop();
    } else {
        Stack()->Swap(m_services.routes->TakeDiceAndRoll());
    }
}

FSBoardCollectionEventEndPopup::FSBoardCollectionEventEndPopup(world::WorldSceneServices& services, BoardCollectionEvent& event)
    : Screen(services, event, analytics::EventInteractionContext::EventEndedPopup) {
    m_analyticsOutcome = analytics::EventPopupOutcomes::PopupClosed;
}

void FSBoardCollectionEventEndPopup::StateEntry_Attaching() {
    FSBoardCollectionEventPopup::StateEntry_Attaching();
    m_event->MarkEventAsConcluded();
}

}  // namespace events
