#include "game/framework/shop_scene_services.h"

#include "game/sweepstakes/sweep_stake_service.h"
#include "game/theming/theming_service.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/inventory/play_on_service.h"
#include "rules/inventory/sales_service.h"
#include "rules/shop/shop_service.h"

namespace shop {

void OpenShopInScene(IShopSceneServices& services) {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    services.shopService = app.GetService<ShopService>();
    services.salesService = app.GetService<inventory::SalesService>();
    services.playOnService = app.GetService<inventory::PlayOnService>();
    services.themingService = app.GetService<theming::ThemingService>();
    services.sweepStakeService = app.GetService<sweepstakes::SweepStakeService>();
    services.shopService->Open();
}

}  // namespace shop
