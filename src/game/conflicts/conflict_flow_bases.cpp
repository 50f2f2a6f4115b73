#include "game/conflicts/conflict_flow_bases.h"

#include "engine/base/text.h"
#include "game/conflicts/conflict_views.h"
#include "game/framework/account_preparation.h"
#include "game/framework/flow_view_providers.h"
#include "game/framework/game_transition_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/account/saving/conflict_options.h"
#include "services/content/game_content_service.h"

namespace conflicts {

using foundation::LogUtils;
using framework::CommonSceneServices;
using framework::IFlowMessage;
using enum account::GameAccountConflictStateEnum;

static constexpr std::string_view k_optionPrefix = "Option";

void FSConflictStep::SwapTo(framework::FlowState& next) { m_hasMovedOn = Stack()->Swap(next).Accepted(); }

void FSConflictStep::Leave() {
    if (m_flow.contestant) m_flow.contestant->RetractBids();
    m_hasMovedOn = Stack()->Pop().Accepted();
}

void FSConflictStep::StateEntry_Attaching() {
    if (m_flow.contestant) m_flow.contestant->PresentBids();
    FSCommonServicedBase::StateEntry_Attaching();
}

void FSConflictStep::StateUpdate_Active() {
    if (!m_hasMovedOn) FSCommonServicedBase::StateUpdate_Active();
    if (!m_hasMovedOn) Step();
}

void FSAwaitConflictResolutionSyncBase::StateEntry_Active() {
    FSConflictStep::StateEntry_Active();
    m_services.conflictService->TryInitiateConflictResolutionPreparation();
}

void FSAwaitConflictResolutionSyncBase::Step() {
    account::GameAccountConflictMonitoringService& monitor = *m_services.conflictService;
    switch (monitor.ConflictState()) {
        case AwaitingConflictResolutionOptions:
        case AutomaticallyResolvingConflict: return;
        case ConflictResolutionOptionsAvailable: m_flow.options = monitor.ConflictOptions(); return OnOptionsReadyForUserSelection();
        case ConflictResolved: monitor.AcknowledgeConflictResolved(); return OnNoConflictOrAutoResolvedConflict();
        default: return OnFailure();
    }
}

FSConflictResolutionBase::FSConflictResolutionBase(CommonSceneServices& services, ConflictFlow flow) : Screen(services, std::move(flow)) {}

void FSConflictResolutionBase::StateEntry_Attaching() {
    if (const auto popup = m_services.stage->Find<FMConflictResolution>()) {
        popup->Show(*m_flow.options, m_services);
    } else {
        LogUtils::WarningLog("failed to obtain conflict resolution view");
    }
    FSConflictStep::StateEntry_Attaching();
}

IFlowMessage::ProcessResult FSConflictResolutionBase::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    const std::optional<int> index = text.starts_with(k_optionPrefix) ? engine::ParseInt(text.substr(k_optionPrefix.size())) : std::nullopt;
    if (index && m_flow.options->GetOptionForIndex(*index)) {
        m_flow.options->SelectOption(*index);
        if (const auto popup = m_services.stage->Find<FMConflictResolution>()) popup->ShowSelection(*index);
    } else if (text != "OK") {
        return FSConflictStep::ProcessMessage(message);
    }
    OnOptionConfirmed();
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

FSConflictResolutionConfirmationBase::FSConflictResolutionConfirmationBase(CommonSceneServices& services, ConflictFlow flow)
    : Screen(services, std::move(flow)) {}

void FSConflictResolutionConfirmationBase::StateEntry_Attaching() {
    if (const auto popup = m_services.stage->Find<FMConflictResolutionConfirmation>()) {
        popup->Show(*m_flow.options->Selected(), m_services);
    } else {
        LogUtils::WarningLog("failed to obtain conflict resolution confirmation view");
    }
    FSConflictStep::StateEntry_Attaching();
}

IFlowMessage::ProcessResult FSConflictResolutionConfirmationBase::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != "OK" && text != "Cancel") return FSConflictStep::ProcessMessage(message);
    if (const auto view = View()) view->SetMakesWay(text == "Cancel");
    text == "OK" ? OnOptionConfirmed() : OnCancel();
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

std::optional<bool> FSAwaitConflictResolutionBase::HasSucceeded() {
    account::GameAccountConflictMonitoringService& monitor = *m_services.conflictService;
    if (monitor.ConflictState() == ResolvingConflictFailed) return false;
    if (monitor.ConflictState() != ConflictResolved) return std::nullopt;
    monitor.AcknowledgeConflictResolved();
    return true;
}

void FSAwaitConflictResolutionBase::Step() {
    const std::optional<bool> hasSucceeded = HasSucceeded();
    if (!hasSucceeded) return;
    if (!*hasSucceeded) LogUtils::WarningLog("Failed to resolve conflict!");
    OnEnded(*hasSucceeded);
}

void FSReloadAccount::Step() {
    if (!m_reload) m_reload = Reload();
    if (!m_reload->IsCompleted()) return;
    engine::Guarded(typeid(*this), [this] { m_reload->Result(); });
    OnReloaded();
}

// Reloads the inventory first: an account that comes from the backend takes its quantities from there.
engine::Task<> FSReloadAccount::Reload() {
    account::GameAccountService& accounts = *m_services.accountService;
    bool hasInventory = true;
    try {
        if (m_options.reloadInventory) hasInventory = co_await accounts.TryReloadInventoryFromLocal();
    } catch (const engine::Error&) {
        hasInventory = false;
    }
    if (!hasInventory) LogUtils::WarningLog("Inventory rebuild task failed!");

    if (m_options.reloadState) accounts.TryLoadAccountLocal();
    if (m_options.ignoreInventoryConflict) accounts.SetIgnoreInventoryConflictLatch();

    m_services.accountPreparation->Prepare();
    m_services.accountPreparation->SettleBeginning();
    accounts.Account().SaveOnDevice();
}

void FSReEnterGame::OnReloaded() {
    m_services.conflictService->SetOtherPlayersGameExpected(false);
    LoadNewSceneWithTransitionFromActiveFlowState(m_services.nextSceneProvider->GetFirstSceneName());
}

}  // namespace conflicts
