#include "game/world/world_scene_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/account/game_account_service.h"
#include "game/account/lives/player_lives_service.h"
#include "game/account/progress/end_of_content_service.h"
#include "game/account/progress/hero_mode_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/account/progress/win_streak_service.h"
#include "game/account/rewards/reward_handler.h"
#include "game/account/rewards/reward_mutator_service.h"
#include "game/config/game_feature_registry_service.h"
#include "game/framework/common_scene_services.h"
#include "game/framework/level_variants.h"
#include "game/inventory/purchase_settings.h"
#include "game/match_scene/boosts/boost_unlocks.h"
#include "game/presentation/counters/match_level_button_view.h"
#include "game/presentation/rewards/inventory_item_sprite_atlas.h"
#include "game/world/world_idle.h"
#include "game/world_ui/world_hud.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/presentation/particles/particle_service.h"
#include "match3/core/objectives/objective_type_register.h"
#include "services/content/game_content_service.h"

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
    framework::FillCommonSceneServices(s, *this);
    s.matchGameManagerService = app.GetService<account::MatchGameManagerService>();
    s.objectiveTypeRegister = *m_objectiveTypeRegister;
    s.playerLivesService = app.GetService<account::PlayerLivesService>();
    s.winStreakService = app.GetService<account::WinStreakService>();
    s.rewardMutator = app.GetService<account::RewardMutatorService>();
    s.rewardHandler = app.GetService<account::RewardHandler>();
    s.matchGameBoostUnlockService = app.GetService<match_scene::MatchGameBoostUnlockService>();
    s.boostPurchaseSettingsProviderService = app.GetService<inventory::BoostPurchaseSettingsProviderService>();
    s.heroModeService = app.GetService<account::HeroModeService>();
    s.gameFeatureRegistryService = app.GetService<config::GameFeatureRegistryService>();
    s.endOfContentService = app.GetService<account::EndOfContentService>();

    m_avatarTokenSpriteAtlas->Init(app.GetService<content::GameContentService>()->CAS());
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
