#include "game/world/introductions/board_introductions.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world/introductions/initial_property_ceremony.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/framework/game_message_service.h"

namespace world {

namespace {

const engine::Registered<FMBoardIntroduction> s_boardIntroduction;
const engine::Registered<FMPropertyIntroduction> s_propertyIntroduction;

WorldHUDBids ShowingTheLogo(WorldHUDBids bids) {
    bids.Add({framework::WorldHUDTypes::GameLogo, 2, true});
    return bids;
}

class FVBoardIntroduction : public FVWorldBase {
public:
    explicit FVBoardIntroduction(FMBoardIntroduction& mono) : FVWorldBase(mono), m_mascot(mono.MrParcelloAnimationFSMMono) {}

protected:
    PreferencesList SharedUIPrefs() const override { return ShowingTheLogo(HideWorldHUD(1)); }

    engine::Routine PresentSequence() override {
        m_mascot->Object().SetActive(false);
        co_yield FVWorldBase::PresentSequence();
        m_mascot->Object().SetActive(true);
        m_mascot->GoToState("Appear");
        while (m_mascot->IsPlayingToEnd()) co_yield engine::k_nextFrame;
        m_mascot->GoToState("Idle");
    }

    engine::Routine DismissSequence() override {
        m_mascot->GoToState("Disappear");
        while (IsAnimating() || SharedUIAnimator().IsPlaying() || m_mascot->IsPlayingToEnd()) co_yield engine::k_nextFrame;
    }

private:
    const engine::Ref<presentation::AnimationFSMMono> m_mascot;
};

class FVPropertyIntroduction : public FVWorldBase {
public:
    explicit FVPropertyIntroduction(FMPropertyIntroduction& mono) : FVWorldBase(mono) {
        // the logo leaves together with the popup, not after it
        SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
    }

protected:
    PreferencesList SharedUIPrefs() const override { return ShowingTheLogo(HideWorldHUDBehindFade(1, 2)); }
};

}  // namespace

FSBoardIntroduction::FSBoardIntroduction(WorldSceneServices& services) : Screen(services) {
    account::GameAccount& account = services.accountService->Account();
    account.PrepareForSave();
    account.Board().InitialiseBoard();
    account.SaveEverywhere();
}

void FSBoardIntroduction::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    m_services.gameMessageService->ReceiveCeremonyEndedMessage("BoardIntroduction");
}

FSWorldBase::ProcessResult FSBoardIntroduction::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    m_services.accountService->Account().SetTag(k_gameAccountSeenTag, true);
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

void FMBoardIntroduction::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("MrParcelloAnimationFSMMono", MrParcelloAnimationFSMMono);
}

std::unique_ptr<framework::FlowView> FMBoardIntroduction::CreateFlowView() { return std::make_unique<FVBoardIntroduction>(*this); }

void FSPropertyIntroduction::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    m_services.gameMessageService->ReceiveCeremonyEndedMessage("PropertyIntroduction");
}

FSWorldBase::ProcessResult FSPropertyIntroduction::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    if (m_services.ftueSettingsProviderService->GetSettings().InitialProperties.empty()) {
        m_services.accountService->Account().SetTag(FSInitialPropertyCeremony::k_gameAccountSeenTag, true);
        Stack()->Pop();
    } else {
        Stack()->Swap(NewState<FSInitialPropertyCeremony>());
    }
    return ProcessResult::OK_ActionedExclusive;
}

std::unique_ptr<framework::FlowView> FMPropertyIntroduction::CreateFlowView() { return std::make_unique<FVPropertyIntroduction>(*this); }

}  // namespace world
