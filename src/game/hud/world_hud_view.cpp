#include "game/hud/world_hud_view.h"

#include "engine/scene/stage.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/bottom_bar_controller.h"
#include "game/hud/bottom_bar_settings.h"
#include "game/hud/match_level_button_view.h"
#include "game/hud/medallions/medallion_holders.h"
#include "game/hud/medallions/medallion_reward_ceremony.h"
#include "game/hud/profile_level_number_mono.h"
#include "game/hud/rolls_button.h"
#include "game/hud/world_hud.h"
#include "game/hud/world_hud_mono.h"
#include "game/presentation/counters/currency_views.h"
#include "game/presentation/profile/profile_image_views.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/currency_stream/inventory_stream_destination_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/social/image_downloader_service.h"
#include "services/content/game_content_service.h"

namespace hud {

WorldHUDView::WorldHUDView(WorldHUDMono& mono, WorldHUDService& service) : SharedUIView(mono), m_derivedMono(mono), m_service(service) {}

WorldHUDView::~WorldHUDView() = default;

void WorldHUDView::Init(world::WorldSceneServices& services) {
    m_worldSceneServices = services;
    WorldHUDMono& mono = *m_derivedMono;
    account::GameAccountService& accounts = *services.accountService;
    account::EndOfContentService& endOfContent = *services.endOfContentService;
    RefreshConditionalUI();

    m_bottomBarController = std::make_unique<BottomBarController>(*services.notificationEvaluators, *services.flowSpyRepeater,
                                                                  *mono.BottomBarSettings, endOfContent);
    m_bottomBarController->ArrangeTabsBasedOnConfiguration(*services.gameConfigurationService);
    m_bottomBarController->Init();

    m_avatarViewController = std::make_unique<presentation::ProfileAvatarViewController>(
        services.gameContentService->CAS(), *services.imageDownloaderService, *mono.TopBarSettings.AvatarViewMono);
    m_avatarViewController->FollowActiveAccount(accounts);
    m_currencyViewBarController = std::make_unique<presentation::CurrencyViewBarController>(accounts, mono.TopBarSettings.CurrencyViewMonos,
                                                                                            *services.playerLivesService);

    accounts.Account().MatchGameProgress().LevelIndexChangedEvent.Add(this,
                                                                      &WorldHUDView::OnGameAccountLevelIndexValueOrBarrierValueChanged);
    endOfContent.EndOfContentBarrierLevelChangedEvent.Add(this, &WorldHUDView::OnGameAccountLevelIndexValueOrBarrierValueChanged);
    endOfContent.OnEndOfContentEventAvailabilityChanged.Add(this, &WorldHUDView::OnEndOfContentStateChanged);

    m_genericMedallionRewardCeremony = std::make_unique<hud::GenericMedallionRewardCeremony>(
        *services.stage->Find<GenericMedallionRewardCeremonyMono>(), *services.inventoryStreamService, m_service, accounts);
    m_medallions.SetupMedallions(*mono.MedallionHolderMono, services);

    m_rollsButtonView =
        std::make_unique<RollsButtonView>(*mono.RollsButtonMono, *services.boardService, services.boardService->CurrentBoardInfoProvider());
    RefreshMatchLevelButton();
    mono.MetaHowToButton->SetActive(accounts.Account().HasMetaExperimentBeenMigrated());
}

void WorldHUDView::Update() {
    if (!m_worldSceneServices) return;
    BottomBar().Update();
    if (m_matchLevelButtonView) m_matchLevelButtonView->Update();
    m_medallions.Views().Update();
    GenericMedallionRewardCeremony().Update();
    m_medallions.TryCreateEventMedallions();
}

void WorldHUDView::Release() {
    if (!std::exchange(m_worldSceneServices, nullptr)) return;
    m_medallions.Release();
    if (m_bottomBarController) m_bottomBarController->Release();
    m_avatarViewController.reset();
    m_currencyViewBarController.reset();
    m_matchLevelButtonView.reset();
    m_rollsButtonView.reset();
    MarkDead();  // stops listening to the account and the end of content
}

void WorldHUDView::RefreshConditionalUI() {
    const framework::PrerequisitePackage& package = m_worldSceneServices->prerequisitePackageProviderService->DefaultPackage();
    for (framework::ConditionalUI& element : m_derivedMono->ConditionalUI) element.Refresh(package);
}

void WorldHUDView::RestPlayButtons() { SetPlayButtons(framework::FlowInputState::Grey); }
void WorldHUDView::WakePlayButtons() { SetPlayButtons(framework::FlowInputState::Unresponsive); }

void WorldHUDView::SetPlayButtons(framework::FlowInputState state) {
    const engine::SceneObject& buttons = (*m_derivedMono->AnimatorsMap().Find(framework::WorldHUDTypes::DiceAndRollButtons))->Object();
    for (framework::FlowInput* input : buttons.FindAllInChildren<framework::FlowInput>()) {
        if (!input->ParentView()) input->SetParentState(state);
    }
}

void WorldHUDView::RefreshMatchLevelButton() {
    const world::WorldSceneServices& services = *m_worldSceneServices;
    const int next = services.accountService->Account().MatchGameProgress().GetLevelIndex();
    const int last = services.endOfContentService->TryGetEndOfContentBarrierLevel().value_or(next);
    m_derivedMono->TopBarSettings.ProfileLevelNumberMono->LevelNumberText->SetText(std::to_string(std::min(next, last)));

    const auto level = services.matchGameManagerService->CurrentLevelParameterProvider()->GetLevelParameters();
    const auto button = m_derivedMono->MatchLevelButton.SelectActiveVariant(level, *services.endOfContentService);
    m_matchLevelButtonView = std::make_unique<MatchLevelButtonView>(*button, *services.accountService, *services.localisationService,
                                                                    *services.endOfContentService);
}

void WorldHUDView::OnEndOfContentStateChanged() {
    BottomBar().Refresh();
    RefreshMatchLevelButton();
    RefreshConditionalUI();
}

engine::Maybe<presentation::ICeremonyStreamDestination> WorldHUDView::TryGetInventoryStreamDestination(
    const account::IInventoryItem& item) {
    const account::InventoryTypeEnum type = item.InventoryType();
    if (const auto* fixed = m_derivedMono->InventoryTypeDestinationDictionary.Find(type)) return fixed->Get();
    if (m_currencyViewBarController) {
        if (const auto counter = m_currencyViewBarController->TryGetInventoryStreamDestination(type)) return counter;
    }
    for (rewards::IInventoryStreamDestination* medallion : MedallionViews().GetMedallionsOfType<rewards::IInventoryStreamDestination>()) {
        if (medallion->InventoryType() == type) return medallion;
    }
    return {};
}

GenericMedallionRewardCeremony& WorldHUDView::GenericMedallionRewardCeremony() const {
    return *engine::Maybe(m_genericMedallionRewardCeremony.get());
}

BottomBarController& WorldHUDView::BottomBar() const { return *engine::Maybe(m_bottomBarController.get()); }

bool WorldHUDView::FailedToPlayMedallionRewardCeremony() const { return GenericMedallionRewardCeremony().FailedToPlayCeremony(); }

void WorldHUDView::SetFailedToPlayMedallionRewardCeremony(bool hasFailed) {
    GenericMedallionRewardCeremony().SetFailedToPlayCeremony(hasFailed);
}

}  // namespace hud
