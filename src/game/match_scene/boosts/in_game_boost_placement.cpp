#include "game/match_scene/boosts/in_game_boost_placement.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/match_game_session_flow.h"
#include "match3/core/entities/pending_placeable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/commands.h"
#include "rules/account/game_account_service.h"
#include "rules/inventory/purchase_settings.h"

namespace match_scene {

using account::InGameBoostType;
using framework::IFlowMessage;
using enum framework::MatchHUDTypes;
using Statistic = account::CurrentMatchGameLevelStatsEnum;

static const engine::Registered<FMInGameBoostPlacement> s_inGameBoostPlacement;

void InGameBoostUse::Spend(const MatchGameSceneServices& services, InGameBoostType type, const std::string& purchasedItem) {
    account::GameAccount& account = services.accountService->Account();
    const auto inventoryType = static_cast<account::InventoryTypeEnum>(type);
    account.Inventory().TrySpendQuantity(inventoryType, 1, {account::CurrencyChangeReason::Purchase, purchasedItem, 1});
    const int price = services.boostPurchaseSettingsProviderService->GetSettings().GetCostOfSingleBoostOfType(inventoryType);
    if (price > 0) account.CurrentMatchLevelStatsCounter().IncrementStat(Statistic::CurrencyUsed, price);
}

void InGameBoostUse::Count(const MatchGameSceneServices& services, InGameBoostType type) {
    auto& statistics = services.accountService->Account().CurrentMatchLevelStatsCounter();
    statistics.IncrementStat(Statistic::BoostsUsed);
    statistics.IncrementStat(GetStatTypeForBoostInventoryType(type));
}

Statistic InGameBoostUse::GetStatTypeForBoostInventoryType(InGameBoostType type) {
    switch (type) {
        case InGameBoostType::DamageSingle: return Statistic::DamageSingleBoostsUsed;
        case InGameBoostType::DamageRow: return Statistic::DamageRowBoostsUsed;
        case InGameBoostType::DamageColumn: return Statistic::DamageColumnBoostsUsed;
        case InGameBoostType::Shuffle: return Statistic::ShuffleBoostsUsed;
    }
    return Statistic::None;
}

void FMInGameBoostPlacement::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("InGameBoostButtons", m_inGameBoostButtons);
    f("ShuffleTooltipInAnimation", m_shuffle.In)("ShuffleTooltipOutAnimation", m_shuffle.Out);
    f("SingleHitTooltipInAnimation", m_singleHit.In)("SingleHitTooltipOutAnimation", m_singleHit.Out);
    f("ColumnTooltipInAnimation", m_column.In)("ColumnTooltipOutAnimation", m_column.Out);
    f("RowTooltipInAnimation", m_row.In)("RowTooltipOutAnimation", m_row.Out);
}

auto FMInGameBoostPlacement::AnimationsFor(std::string_view entityType) const -> const TooltipAnimations& {
    if (entityType == FVInGameBoostPlacement::k_inGameBoostSingleHitID) return m_singleHit;
    if (entityType == FVInGameBoostPlacement::k_inGameBoostRowID) return m_row;
    return entityType == FVInGameBoostPlacement::k_inGameBoostColumnID ? m_column : m_shuffle;
}

std::unique_ptr<framework::FlowView> FMInGameBoostPlacement::CreateFlowView() { return std::make_unique<FVInGameBoostPlacement>(*this); }

FVInGameBoostPlacement::PreferencesList FVInGameBoostPlacement::SharedUIPrefs() const {
    return framework::EnumArbitrationManager<framework::MatchHUDTypes, int, bool>::All(0, false, {{Objectives, 1, true}});
}

void FVInGameBoostPlacement::StateEntry_Presenting() {
    const match3::IGrid& grid = m_services->sessionService->Session().Grid();
    // Chooses the clips for the boost that is to be placed. When it has been placed already, the clips stay as they were.
    if (grid.ShuffleBoostSelected() || grid.Placeable()) {
        const auto& animations =
            m_mono.AnimationsFor(grid.ShuffleBoostSelected() ? FSMatchGameBoostPlacement::k_inGameBoostShuffle : grid.Placeable()->Type());
        m_presentAnimName = animations.In;
        m_dismissAnimName = animations.Out;
    }
    FVMatchBase::StateEntry_Presenting();
}

void FVInGameBoostPlacement::StateEntry_Dismissing() {
    for (const auto& button : m_mono.InGameBoostButtons()) {
        if (button && button->GetInGameBoost()) button->GetInGameBoost()->TryDeselect();
    }
    FVMatchBase::StateEntry_Dismissing();
}

match3::IGrid& FSMatchGameBoostPlacement::Grid() const { return m_services.sessionService->Session().Grid(); }

void FSMatchGameBoostPlacement::StateEntry_Attaching() {
    FSMatchBase::StateEntry_Attaching();
    m_services.sessionService->Session().CommandProcessedEvent.Add(this, &FSMatchGameBoostPlacement::OnCommandProcessed);
}

void FSMatchGameBoostPlacement::StateExit_Detaching() {
    FSMatchBase::StateExit_Detaching();
    m_services.sessionService->Session().CommandProcessedEvent.Remove(this, &FSMatchGameBoostPlacement::OnCommandProcessed);
}

void FSMatchGameBoostPlacement::StateUpdate_Active() {
    if (m_services.sessionService->IsActiveMode(ZELKMatchGameSessionModeEnum::InGameBoostPlacement)) {
        FSMatchBase::StateUpdate_Active();
    } else {
        // A tutorial about the boost may have ended since the boost was used and saved.
        m_services.accountService->Account().SaveOnDevice();
        Stack()->Swap(NewState<FSMatchGameSession>());
    }
}

IFlowMessage::ProcessResult FSMatchGameBoostPlacement::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_inGameBoostShuffle && Grid().ShuffleBoostSelected()) {
        m_services.sessionService->Session().TryAddExternalCommand(std::make_unique<match3::ShuffleCommand>(k_inGameBoostShuffle));
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == k_cancel) {
        Grid().SetShuffleBoostSelected(false);
        Grid().TrySetPendingPlaceable(nullptr);
    }
    return FSMatchBase::ProcessMessage(message);
}

// Takes a shuffle from the player's stock only when the board has accepted it, not when he asks for it.
void FSMatchGameBoostPlacement::OnCommandProcessed(const match3::IGridCommand& command) {
    const bool isOnItsWay = Grid().ShuffleStatus() == match3::ShuffleStatusEnum::RequestPending;
    if (!isOnItsWay || !dynamic_cast<const match3::ShuffleCommand*>(&command)) return;
    InGameBoostUse::Count(m_services, InGameBoostType::Shuffle);
    if (!m_isFree) InGameBoostUse::Spend(m_services, InGameBoostType::Shuffle, "player_choice");
    m_services.accountService->Account().SaveOnDevice();
}

}  // namespace match_scene
