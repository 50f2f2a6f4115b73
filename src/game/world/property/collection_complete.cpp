#include "game/world/property/collection_complete.h"

#include <algorithm>
#include <utility>

#include "engine/data/type_registry.h"
#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "game/world/city/building_marker_service.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/runtime/board_service.h"

namespace world {

using account::RewardHandlingContext;

namespace {

const engine::Registered<FMCollectionComplete> s_collectionCompletePopup;

constexpr const char* k_dismissCollectionClaimButtonAnimName = "DimissClaimButton";
// The account's tag from when the prize is granted until the board's level rises. A game that ends between the two shows this
// ceremony again, and must not grant the prize twice.
constexpr const char* k_tierPrizeGivenTag = "TierPrizeGiven";

}  // namespace

void FSCollectionComplete::StateEntry_Attaching() {
    if (account::GameAccount& account = m_services.accountService->Account(); !account.Tags().Contains(k_tierPrizeGivenTag)) {
        rewards::GrantRewards(m_services, m_rewards, RewardHandlingContext::PropertyCollectionCompleteContext);
        account.SetTag(k_tierPrizeGivenTag, true);
    }
    View()->SetRewards(
        m_rewards, m_services.accountService->Account().PropertyPortfolio().GetBoardLevel(*m_services.boardService->CurrentBoardInfo()));
    FSWorldTileBase::StateEntry_Attaching();
}

FSWorldBase::ProcessResult FSCollectionComplete::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_claimMessage) {
        if (!std::exchange(m_isClaimed, true)) Claim();
        return ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == "Close") m_services.accountService->Account().Board().Stats.ResetForTier();
    return FSWorldTileBase::ProcessMessage(message);
}

void FSCollectionComplete::Claim() {
    if (m_rewards.size() > 1) {
        Stack()->Push(NewState<FSRewardCollectionComplete>(m_rewards, View()->GetChestType()));
    } else {
        View()->ReceiveCeremonyNudge();
    }
}

void FSCollectionComplete::StateEntry_Detaching() {
    FSWorldTileBase::StateEntry_Detaching();
    account::GameAccount& account = m_services.accountService->Account();
    // If the player closes the popup before the prize has flown, the counters must show it all the same.
    account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(RewardHandlingContext::k_collectionCompleteContext);
    const board::IBoardInfo& board = *m_services.boardService->CurrentBoardInfo();
    account.PropertyPortfolio().ConsolidateCompletedBoard(board);
    account.SetTag(k_tierPrizeGivenTag, false);
    // The landmark gets an ornament for each level.
    m_services.buildingMarkerService->RequestBuildingViewChangeForPropertyLevel(static_cast<int>(board::PropertyGroupColorEnum::None),
                                                                                account.PropertyPortfolio().GetBoardLevel(board));
}

FSRewardCollectionComplete::FSRewardCollectionComplete(WorldSceneServices& services, rewards::RewardItems rewards, std::string chestType)
    : FSRewardBase(services,
                   {"CollectionComplete", RewardHandlingContext::k_collectionCompleteContext, {}, account::CurrencyChangeReason::Award},
                   rewards::RewardPopupOfType(*services.stage, rewards::RewardPopupType::CollectionComplete), std::move(rewards)) {
    Options.ChestType = std::move(chestType);
    Options.PresentAnimation = rewards::RewardFlowViewAnimationEnum::Odd_Even;
    Options.PresentInstantly = true;
}

void FMCollectionComplete::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Rewards", Rewards)("TitleLabelKeys", TitleLabelKeys)("TitleLabels", TitleLabels)("ChestTypesPerBoardLevel", ChestTypesPerBoardLevel);
    f("MessageLabel", MessageLabel)("MessageLabelKeys", MessageLabelKeys)("Pictures", Pictures);
}

std::unique_ptr<framework::FlowView> FMCollectionComplete::CreateFlowView() { return std::make_unique<FVCollectionComplete>(*this); }

void FVCollectionComplete::SetRewards(rewards::RewardItems rewards, int boardLevel) {
    m_rewards = std::move(rewards);
    m_boardLevel = boardLevel;
}

std::string FVCollectionComplete::GetChestType() const {
    const auto& types = m_popup.ChestTypesPerBoardLevel;
    return types.empty() ? "" : types[static_cast<std::size_t>(std::min(m_boardLevel, types.Count() - 1))];
}

void FVCollectionComplete::StateEntry_Presenting() {
    const auto level = static_cast<std::size_t>(m_boardLevel);
    if (level < m_popup.TitleLabelKeys.size()) {
        for (const auto& label : m_popup.TitleLabels) label->LocaliseWithKey(m_popup.TitleLabelKeys[level]);
    }
    if (level < m_popup.MessageLabelKeys.size()) m_popup.MessageLabel->LocaliseWithKey(m_popup.MessageLabelKeys[level]);
    for (std::size_t i = 0; i < m_popup.Pictures.size(); ++i) m_popup.Pictures[i]->SetActive(i == level);
    m_activeSequence = {};
    m_popup.Rewards->Show(m_rewards, GetChestType());
    FVWorldTileBase::StateEntry_Presenting();
}

engine::Routine FVCollectionComplete::RewardClaimSequence() {
    GoToAnimation(k_dismissCollectionClaimButtonAnimName);
    engine::Routine collecting = m_popup.Rewards->Collect(*m_services, m_rewards, RewardHandlingContext::k_collectionCompleteContext);
    while (collecting.Step() || IsAnimating()) co_yield engine::k_nextFrame;
    co_yield AnnounceNextLevel();
}

// Announces the next level when the counters have left, whose buttons would lie over the announcement.
engine::Routine FVCollectionComplete::AnnounceNextLevel() {
    do {
        co_yield engine::k_nextFrame;
    } while (SharedUIAnimator().IsPlaying());
    GoToAnimation(m_boardLevel > 0 ? "HotelIn" : "HouseIn");
}

// Fades the popup out while the chest's ceremony comes in over it.
void FVCollectionComplete::StateEntry_Backgrounding() {
    FVWorldTileBase::StateEntry_Backgrounding();
    GoToAnimation(DismissAnimName());
}

// Goes on with the next level when the player is back from the chest.
void FVCollectionComplete::StateEntry_Foregrounding() {
    FVWorldTileBase::StateEntry_Foregrounding();
    m_popup.Rewards->DestroyChest();
    m_popup.GetAnimationFSMMono()->SkipToStateEnd(k_dismissCollectionClaimButtonAnimName);
    m_activeSequence = AnnounceNextLevel();
}

void FVCollectionComplete::StateExit_Dismissing() {
    m_popup.Rewards->DestroyChest();
    FVWorldTileBase::StateExit_Dismissing();
}

}  // namespace world
