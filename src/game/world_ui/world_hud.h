#pragma once

#include <optional>

#include "game/presentation/counters/currency_views.h"
#include "kit/framework/scenes/hud_types.h"
#include "kit/presentation/shared_ui/shared_ui_service.h"

namespace world_ui {

// What stands around the board.
class WorldHUDMono : public presentation::SharedUIMono<framework::WorldHUDTypes> {
public:
    const engine::List<engine::Ref<presentation::InventoryObserverViewMono>>& CurrencyViewMonos() const { return m_currencyViewMonos; }
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<presentation::InventoryObserverViewMono>> m_currencyViewMonos;
};

// Shows and hides its elements for the scene's screens.
class WorldHUDService : public presentation::SharedUIService<framework::WorldHUDTypes> {
public:
    WorldHUDService(WorldHUDMono& mono, presentation::CurrencyViewBarController::GameAccountProvider& gameAccountService,
                    account::IPlayerLives& playerLivesService);

private:
    presentation::CurrencyViewBarController m_currencyViewBarController;
};

}  // namespace world_ui
