#include "game/world/tiles/jail_herald.h"

#include <limits>

#include "engine/app/engine.h"
#include "engine/app/frame_time.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/world/camera/player_focus_flight.h"
#include "game/world/tiles/jail_popup.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"

namespace world {
static const engine::Registered<FMGoToJailTileHerald> s_jailHerald;

namespace {

// Keeps the board in full light, so that the player sees where his token goes: the popup that follows already darkens it.
WorldHUDBids InFullLight() {
    return {{framework::WorldHUDTypes::BackgroundFade, std::numeric_limits<int>::max(), false, "FVGoToJailTileHerald"}};
}

}  // namespace

class FVGoToJailTileHerald : public FVWorldBase {
public:
    explicit FVGoToJailTileHerald(FMGoToJailTileHerald& mono) : FVWorldBase(mono), m_herald(mono) {}

    float ConsumeDelay() const { return m_herald.ConsumeDelay; }

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }

    engine::Routine PresentSequence() override {
        const engine::Task<> surprise = m_services->boardService->MainController().SurpriseAvatar();
        while (!surprise.IsCompleted()) co_yield engine::k_nextFrame;
        co_yield FVWorldBase::PresentSequence();
    }

    engine::Routine DismissSequence() override {
        m_services->sharedUIService->AddContestants(InFullLight());
        const engine::Task<> teleport = Teleport();
        while (!teleport.IsCompleted() || SharedUIAnimator().IsPlaying()) co_yield engine::k_nextFrame;
    }

    void StateExit_Dismissing() override {
        m_flight.GiveCameraBack(*m_services);
        m_services->sharedUIService->RemoveContestants(InFullLight());
        FVWorldBase::StateExit_Dismissing();
    }

private:
    engine::Task<> Teleport() {
        if (m_herald.TeleportDelay > 0) co_await engine::GameSeconds(m_herald.TeleportDelay);
        const board::BoardService& board = *m_services->boardService;
        co_await board.MainController().SendAvatarToJailAsync(*board.BoardPresenter().GetTile(board::BoardUtils::k_jailTileIndex),
                                                              [this] { return m_flight.Fly(*m_services, m_herald.PlayerFocusDuration); });
    }

    FMGoToJailTileHerald& m_herald;
    PlayerFocusFlight m_flight;
};

void FMGoToJailTileHerald::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("ConsumeDelay", ConsumeDelay)("TeleportDelay", TeleportDelay)("PlayerFocusDuration", PlayerFocusDuration);
}

std::unique_ptr<framework::FlowView> FMGoToJailTileHerald::CreateFlowView() { return std::make_unique<FVGoToJailTileHerald>(*this); }

void FSGoToJailTileHerald::StateEntry_Attaching() {
    if (const auto view = View()) m_countdownTimer = view->ConsumeDelay();
    FSWorldBase::StateEntry_Attaching();
}

void FSGoToJailTileHerald::StateUpdate_Active() {
    m_countdownTimer -= m_services.stage->GetEngine().Time().Delta();
    if (m_countdownTimer > 0) return;
    if (m_services.gameConfigurationService->HasNewVariation(config::GameConfigurationStringEnum::JailTileBehaviourVariation)) {
        Stack()->Pop();
    } else {
        Stack()->Swap(NewState<FSGoToJailTilePopup>());
    }
}

void FSGoToJailTileHerald::StateExit_Detaching() {
    account::GameAccount& account = m_services.accountService->Account();
    account.Board().SetIsInJail(true);
    account.SaveOnDevice();
}

}  // namespace world
