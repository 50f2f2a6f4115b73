#pragma once

#include <optional>

#include "engine/base/task.h"
#include "game/framework/world_flow_bases.h"
#include "game/world/autobot/board_auto_bot.h"
#include "kit/presentation/card_picker/card_picker_view.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RailwayPickerEntryMono;
}  // namespace rewards

namespace board {
class ICard;
}
namespace foundation {
class LocalisedTextLabel;
}
namespace framework {
class NamedEventAnimationTrigger;
}
namespace inventory {
class ItemBase;
}
namespace presentation {
class CardPickerMono;
}  // namespace presentation

namespace world {

class DeedCardConfigurationSO;

using RailwayCards = engine::List<engine::Maybe<const board::ICard>>;

// Closes the popup with the ticket that the player has turned.
class FIRailwayPickMessage : public framework::StringFlowMessage {
public:
    explicit FIRailwayPickMessage(int selectedIndex) : StringFlowMessage("Close"), m_selectedIndex(selectedIndex) {}

    int SelectedIndex() const { return m_selectedIndex; }

private:
    const int m_selectedIndex;
};

// The station's tickets. The first one that is turned wins.
class RailwayPickerView : public presentation::CardPickerView {
public:
    explicit RailwayPickerView(presentation::CardPickerMono& mono);

    // The turned ticket's index; -1 before the pick.
    int SelectedIndex() const { return m_selectedIndex; }
    void Reset() override;

protected:
    void OnCardEnteringRevealingState(presentation::CardPickerEntryView& card) override;
    void OnCardEnteredRevealedState(presentation::CardPickerEntryView& card) override;

private:
    int m_selectedIndex = -1;
};

class FMRailwayTile : public FMWorldBase {
public:
    presentation::ArbitrationPreferencesList ArbitrationPreferences;  // the bids for the HUD from the event "BringInSharedUI" on
    engine::List<engine::Ref<foundation::LocalisedTextLabel>> StationNameTitleLabels;
    engine::Ref<presentation::CardPickerMono> CardPickerMono;
    engine::List<engine::Ref<rewards::RailwayPickerEntryMono>> PickerEntries;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventorySpriteAtlas;
    engine::Shared<world::DeedCardConfigurationSO> DeedCardConfigurationSO;
    engine::Ref<framework::NamedEventAnimationTrigger> AnimationEventTrigger;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Writes on each ticket what it gives or where it goes.
class RailwayRewardsView {
public:
    RailwayRewardsView(const FMRailwayTile& mono, const board::BoardService& boardService) : m_mono(mono), m_boardService(boardService) {}

    void Init(const RailwayCards& cards) const;

private:
    void ShowReward(rewards::RailwayPickerEntryMono& face, const inventory::ItemBase& reward) const;
    void ShowDestination(rewards::RailwayPickerEntryMono& face, int tileIndex) const;

    const FMRailwayTile& m_mono;
    const board::BoardService& m_boardService;
};

class FVRailwayTile : public FVWorldTileBase {
public:
    explicit FVRailwayTile(FMRailwayTile& mono);

    using FVWorldTileBase::Init;
    void Init(const RailwayCards& cards) { RailwayRewardsView(m_popup, *m_services->boardService).Init(cards); }
    // Called when the player has seen the ticket.
    void ReceiveCeremonyNudge() { m_hasCeremonyNudge = true; }

protected:
    PreferencesList SharedUIPrefs() const override;
    std::string PresentAnimName() const override { return "UIIn"; }
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override { m_ticketRewardSequence.Step(); }
    void StateExit_Dismissing() override;

private:
    void BringInSharedUI();
    void OnPickerStateChanged(RailwayPickerView::StateEnum state);
    engine::Routine TicketRewardSequence(int selectedIndex);

    FMRailwayTile& m_popup;
    RailwayPickerView m_cardPickerView;
    framework::SharedUIBids<presentation::ISharedUIService, presentation::ArbitrationPreferencesList> m_ownBids;
    bool m_hasCeremonyNudge = false;
    engine::Routine m_ticketRewardSequence;
};

// Deals three tickets from the station's deck, face down. The one that the player turns is played.
class FSRailwayTile : public framework::Screen<FSWorldTileBase, FMRailwayTile, FVRailwayTile>, public IAnswersAutoBot {
public:
    static constexpr int k_numberCards = 3;
    static constexpr const char* k_continueTapDetected = "ContinueTapDetected";

    using Screen::Screen;

    std::shared_ptr<const IFlowMessage> AutoBotAnswer() const override { return std::make_shared<FIRailwayPickMessage>(0); }

protected:
    bool SendAnalytics() const override { return true; }
    std::string AnalyticsContext() const override { return "automatic"; }

    void StateEntry_Initializing() override;
    bool CanCompleteInitialization() const override { return !m_drawRequest || m_drawRequest->IsCompleted(); }
    void StateExit_Initializing() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    std::optional<engine::Task<RailwayCards>> m_drawRequest;
    RailwayCards m_cards;  // none at a station without a deck
};

}  // namespace world
