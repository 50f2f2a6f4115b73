#include "app/bootstrap/startup_scene.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/account/game_account_service.h"
#include "game/analytics/session_tracker_service.h"
#include "game/config/game_configuration_service.h"
#include "game/match_scene/levels/level_library.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"
#include "services/presentation/game_graphics_quality_service.h"

namespace bootstrap {

static const engine::Registered<StartupSceneMono> s_startupSceneMono;

void StartupSceneMono::Describe(engine::Fields& f) { f("VersionText", m_versionText); }

void StartupSceneMono::Kickstart() {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    m_services.life = GetLife();
    m_services.stage = Object().GetStage();
    m_services.accountService = app.GetService<account::GameAccountService>();
    m_services.transitionService = app.GetService<framework::GameTransitionService>();
    m_services.nextSceneProvider = app.GetService<framework::NextSceneProvider>();
    m_services.gameConfigurationService = app.GetService<config::GameConfigurationService>();
    m_services.levelLibraryService = app.GetService<match_scene::LevelLibraryService>();
    m_services.graphicsQualityService = app.GetService<presentation::GameGraphicsQualityService>();
    m_services.sessionTracker = app.GetService<analytics::SessionTrackerService>();
    GetFlowStack().Push(GetLife().New<FSLoadSave>(m_services));
}

void FSLoadSave::StateUpdate_Active() {
    if (!m_services.accountService->TryLoadAccountLocal()) m_services.accountService->CreateNewAccount();
    Stack()->Swap(NewState<FSLandingScreen>());
    TryBusy();
}

void FSLandingScreen::StateEntry_Initializing() {
    FSCommonServicedBase::StateEntry_Initializing();
    m_services.graphicsQualityService->Init();
    m_services.levelLibraryService->MainLevelLibrary().Initialise();
    m_services.accountService->Account().OnConfigurationRefreshed(*m_services.gameConfigurationService);
}

void FSLandingScreen::StateUpdate_Active() {
    auto& account = m_services.accountService->Account();
    if (!m_services.sessionTracker->SessionStarted()) {
        m_services.sessionTracker->SendSessionSignal();
        m_services.sessionTracker->TrySendRetentionSignal();
        m_services.sessionTracker->StartNewSession();
    }
    account.RequestSave(true, false);
    if (!account.Ints().TryGetValue(framework::NextSceneProvider::k_diversionsKey)) {
        const auto diversions =
            m_services.gameConfigurationService->TryGetValue(config::GameConfigurationIntEnum::StartingMatchGameDiversions);
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, diversions.value_or(0));
    }
    LoadNewSceneWithTransitionFromActiveFlowStateWithoutPreLoadStep(m_services.nextSceneProvider->GetFirstSceneName());
}

}  // namespace bootstrap
