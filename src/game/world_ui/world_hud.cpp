#include "game/world_ui/world_hud.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/account/game_account.h"

namespace world_ui {

static const engine::Registered<WorldHUDMono> s_worldHUDMono;

void WorldHUDMono::Describe(engine::Fields& f) {
    SharedUIMono::Describe(f);
    f("CurrencyViewMonos", m_currencyViewMonos);
}

WorldHUDService::WorldHUDService(WorldHUDMono& mono, presentation::CurrencyViewBarController::GameAccountProvider& gameAccountService,
                                 account::IPlayerLives& playerLivesService)
    : SharedUIService(mono, false), m_currencyViewBarController(gameAccountService, mono.CurrencyViewMonos(), playerLivesService) {}

}  // namespace world_ui
