#include "world/world_scene_mono.h"

#include "account/end_of_content_service.h"
#include "account/game_account_service.h"
#include "account/hero_mode_service.h"
#include "account/match_game_manager_service.h"
#include "account/player_lives_service.h"
#include "account/reward_handler.h"
#include "account/reward_mutator_service.h"
#include "account/win_streak_service.h"
#include "bootstrap/common_scene_services.h"
#include "bootstrap/game_content_service.h"
#include "bootstrap/game_feature_registry_service.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "framework/flow/flow_stack.h"
#include "framework/roots/app_mono.h"
#include "framework/widgets/level_variants.h"
#include "inventory/purchase_settings.h"
#include "match3/core/objective_type_register.h"
#include "match_scene/boosts/boost_unlocks.h"
#include "presentation/atlases/inventory_item_sprite_atlas.h"
#include "presentation/counters/match_level_button_view.h"
#include "presentation/particles/particle_service.h"
#include "world/world_idle.h"
#include "world_ui/world_hud.h"

namespace world {

static const engine::Registered<WorldSceneMono> s_worldSceneMono;

WorldSceneMono::WorldSceneMono() = default;
WorldSceneMono::~WorldSceneMono() = default;

engine::Maybe<WorldSceneMono> WorldSceneMono::Instance() { return dynamic_cast<WorldSceneMono*>(SceneMono::Instance().Get()); }

void WorldSceneMono::Describe(engine::Fields& f) {
    f("WorldHUDMono", m_worldHUDMono)("ParticleServiceMono", m_particleServiceMono)("AvatarTokenSpriteAtlas", m_avatarTokenSpriteAtlas)(
        "InventoryItemSpriteAtlases", m_inventoryItemSpriteAtlases)("LevelButton", m_levelButton)("ObjectiveTypeRegister",
                                                                                                  m_objectiveTypeRegister);
}

void WorldSceneMono::Kickstart() {
    CreateSceneServices();
    GetFlowStack().Push(GetLife().New<FSWaitForWorldSceneInput>(m_worldSceneServices));
}

void WorldSceneMono::CreateSceneServices() {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    WorldSceneServices& s = m_worldSceneServices;
    bootstrap::FillCommonSceneServices(s, *this);
    s.matchGameManagerService = app.GetService<account::MatchGameManagerService>();
    s.objectiveTypeRegister = *m_objectiveTypeRegister;
    s.playerLivesService = app.GetService<account::PlayerLivesService>();
    s.winStreakService = app.GetService<account::WinStreakService>();
    s.rewardMutator = app.GetService<account::RewardMutatorService>();
    s.rewardHandler = app.GetService<account::RewardHandler>();
    s.matchGameBoostUnlockService = app.GetService<match_scene::MatchGameBoostUnlockService>();
    s.boostPurchaseSettingsProviderService = app.GetService<inventory::BoostPurchaseSettingsProviderService>();
    s.heroModeService = app.GetService<account::HeroModeService>();
    s.gameFeatureRegistryService = app.GetService<bootstrap::GameFeatureRegistryService>();
    s.endOfContentService = app.GetService<account::EndOfContentService>();

    m_avatarTokenSpriteAtlas->Init(app.GetService<bootstrap::GameContentService>()->CAS());
    for (const auto& atlas : m_inventoryItemSpriteAtlases) atlas->RegisterSpriteOverride(*m_avatarTokenSpriteAtlas);
    GetServiceManager().AddService(GetLife().New<presentation::ParticleService>(*m_particleServiceMono));
    auto& hud = GetLife().New<world_ui::WorldHUDService>(*m_worldHUDMono, *s.accountService, *s.playerLivesService);
    GetServiceManager().AddService(hud);
    s.sharedUI = hud;
    s.sharedUIService = hud;
    m_levelButtonView = std::make_unique<presentation::MatchLevelButtonView>(*m_levelButton, *s.accountService, *s.localisationService,
                                                                             *s.endOfContentService);
}

}  // namespace world
