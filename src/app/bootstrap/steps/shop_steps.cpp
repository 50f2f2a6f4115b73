#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/offers/chain_offer_event.h"
#include "game/shop/sales/sales_medallion.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/files/staged_file_system.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/experiments/game_experiments_service.h"
#include "rules/shop/game_iap_service.h"
#include "rules/shop/shop_service.h"
#include "services/backend/game_manager_service.h"
#include "services/events/event_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static void CreateShopService(Composition& c) {
    auto& converter = c.Keep<shop::ShopItemToItemBaseConverter>(c.Get<events::GameBrisaEventService>());
    auto& sweepStakeOffers = c.Get<sweepstakes::SweepStakeShopCoordinator>();
    auto& payouts = c.Keep<shop::ShopItemPayoutHandler>(engine::List<shop::IShopItemPayoutHandler*>{
        &c.Keep<sweepstakes::SweepStakeShopItemOfferHandler>(c.Get<account::RewardHandler>(), converter,
                                                             sweepStakeOffers.OfferHandledNotifier()),
        &c.Keep<shop::GeneralShopItemPayoutHandler>(c.Get<account::RewardHandler>(), converter),
    });
    auto& shop = c.Add<shop::ShopService>(shop::ShopService::Setup{
        .remoteSettingsService = c.Get<settings::RemoteSettingsService>(),
        .gameIapService = c.Get<shop::GameIapService>(),
        .prerequisitePackageProviderService = c.Get<conditions::PrerequisitePackageProviderService>(),
        .payoutHandler = payouts,
        .converter = converter,
        .gameAccountService = c.Get<account::GameAccountService>(),
        .conflicts = c.Get<account::GameAccountConflictMonitoringService>(),
        .online = c.Get<backend::GameManagerService>(),
        .savedGames = c.Get<foundation::StagedFileSystem>(),
        .preferences = c.Engine().GetPreferences(),
        .signals = c.Get<framework::SignalService>(),
        .clock = c.Engine().Clock(),
    });
    const events::EventService& eventService = c.Get<events::GameBrisaEventService>().BrisaEventService();
    shop.AddItemSource([&eventService] { return events::ChainOfferEvent::PaidTiers(eventService); });
    shop.IsSellerThere = [&eventService](const shop::ShopItem& item) {
        return eventService.HasCalendar() || !events::ChainOfferEvent::IsTier(item) ||
               events::ChainOfferEvent::IsAnyWaitingFor(item, eventService);
    };
    c.Get<settings::ConnectivityService>().OnNetworkReturned.Add(&shop, &shop::ShopService::AskAgain);
    c.Get<account::GameAccountConflictMonitoringService>().ConflictStateChangedEvent.Add(&shop, &shop::ShopService::OnConflictStateChanged);
    sweepStakeOffers.JoinShop(shop);
    c.Get<framework::NotificationEvaluatorProviderService>().AddEvaluator("Shop", shop.NotificationEvaluator);
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(shop);
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(c.Get<sweepstakes::SweepStakeService>());
}

static void CreateSalesService(Composition& c) {
    auto& sales = c.Add<shop::SalesService>(shop::SalesService::Setup{
        .timeProvider = c.Get<settings::TimeService>(),
        .gameAccountService = c.Get<account::GameAccountService>(),
        .remoteSettingsService = c.Get<settings::RemoteSettingsService>(),
        .eventService = c.Get<events::GameBrisaEventService>(),
        .shopService = c.Get<shop::ShopService>(),
        .gameExperimentsService = c.Get<experiments::GameExperimentsService>(),
        .medallionFactory = c.Keep<shop::SalesMedallionCreator>(),
    });
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(sales);
}

void CreateShopAndSales(Composition& c) {
    CreateShopService(c);
    CreateSalesService(c);
}

}  // namespace bootstrap
