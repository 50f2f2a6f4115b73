#include "game/world/introductions/initial_property_ceremony.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "game/world/board/tile_behaviours.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/ftue_settings.h"
#include "rules/config/game_configuration_service.h"
#include "rules/framework/game_message_service.h"

namespace world {

class FVInitialPropertyCeremony : public framework::FVSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(1); }

    void StateEntry_Presenting() override {
        m_tweenSpecification.Set(glm::vec3(0), -70, -45, 1.5f, TweenRateMode::Duration);
        m_tweenSpecification.Distance = DistanceThatShowsTheBoard();
        m_cameraTweenModule.SetTween(m_tweenSpecification);
        m_services->cameraService->ControlArbitrator().AddContestant(m_cameraTweenContestant);
    }

    void StateUpdate_Presenting() override {
        if (m_cameraTweenModule.Completed()) QueueTransition(Transition::CompletePresentation);
    }

    void StateEntry_Dismissing() override {
        const CameraSettingsMono& settings = *m_services->cameraSettingsProvider;
        const WorldPlayerProvider& player = *m_services->worldPlayerProvider;
        if (m_services->gameConfigurationService->IsMatchLevelFirstIntroConfigured()) {
            m_tweenSpecification = settings.FlightToPlayer(m_services->cameraService->WorldCamera(), player.CameraFocusPosition());
        } else {
            m_tweenSpecification.Set(
                settings.FramingCameraSettings.GetSettingsForCamera(player.CameraFocusPosition(), player.PlayerForward()));
        }
        m_cameraTweenModule.SetTween(m_tweenSpecification);
    }

    void StateUpdate_Dismissing() override {
        if (m_cameraTweenModule.Completed()) QueueTransition(Transition::CompleteDismissal);
    }

    void StateExit_Dismissing() override {
        m_services->cameraService->ControlArbitrator().RemoveContestant(m_cameraTweenContestant);
        FVSharedUI::StateExit_Dismissing();
    }

private:
    // The longer a phone, the less of the board lies between its edges.
    float DistanceThatShowsTheBoard() const {
        constexpr float k_distance = 18;
        const float aspect = m_services->cameraService->CameraComponent().Aspect();
        return k_distance * std::max(1.f, 1 / (aspect * WorldCameraUtils::k_referenceAspect));
    }

    WorldCameraTweenControlModule m_cameraTweenModule;
    const WorldCameraContestant m_cameraTweenContestant = BidForCamera(m_cameraTweenModule, std::numeric_limits<int>::max());
    TweenSpecification m_tweenSpecification =
        WorldCameraUtils::GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum::BoardCornerFocus);
};

namespace {

// The view's component, for a scene that contains one. The state itself makes its own view.
class FMInitialPropertyCeremony : public framework::FlowViewMono {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override { return std::make_unique<FVInitialPropertyCeremony>(); }
};

const engine::Registered<FMInitialPropertyCeremony> s_initialPropertyCeremony;

}  // namespace

FSInitialPropertyCeremony::FSInitialPropertyCeremony(WorldSceneServices& services) : Screen(services) {}

void FSInitialPropertyCeremony::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    m_services.gameMessageService->ReceiveCeremonyEndedMessage("InitialPropertyCeremony");
    AwardInitialProperties();
    m_services.accountService->Account().SetTag(k_gameAccountSeenTag, true);
}

void FSInitialPropertyCeremony::StateUpdate_Active() {
    m_timer -= m_services.stage->GetEngine().Time().Delta();
    if (m_timer <= 0) Stack()->Pop();
}

void FSInitialPropertyCeremony::StateExit_Detaching() {
    for (const int tile : m_glowingTiles) m_services.boardService->BoardPresenter().GetTile(tile)->Trigger("UnHighlight");
    FSWorldBase::StateExit_Detaching();
}

void FSInitialPropertyCeremony::AwardInitialProperties() {
    const board::BoardService& board = *m_services.boardService;
    const board::IBoardInfo& boardInfo = *board.CurrentBoardInfo();
    const int level = m_services.accountService->Account().PropertyPortfolio().GetBoardLevel(boardInfo);
    account::RewardHandler::Items deeds;
    for (const std::string& key : m_services.ftueSettingsProviderService->GetSettings().InitialProperties) {
        const auto property = boardInfo.TryGetPropertyInfo(key);
        if (!property) {
            foundation::LogUtils::ErrorLog("Couldn't get PropertyInfo for key " + key, true);
            continue;
        }
        deeds.Add(std::make_shared<account::PropertyDeedCardItem>(*property));
        const auto tile = board.BoardPresenter().GetTile(property->IndexOnBoard());
        tile->Trigger(AnimatedToggleableViewTileBehaviour::TypeForBoardLevel(level));
        tile->Trigger("Highlight");
        m_glowingTiles.Add(property->IndexOnBoard());
    }
    m_services.rewardHandler->HandleRewards(
        deeds, {account::GameAccountPropertyPortfolio::Context::k_initialPortfolio, {}, {}, account::CurrencyChangeReason::FTUE_Award});
}

}  // namespace world
