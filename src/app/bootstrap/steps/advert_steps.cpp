#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/gdpr_service.h"
#include "game/shop/adverts/ad_lottery_service.h"
#include "game/shop/adverts/game_ad_caching_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/inventory/ad_tracker_service.h"
#include "services/adverts/advertising_id.h"
#include "services/adverts/mediation/mediation_ad_provider.h"
#include "services/adverts/mediation/mediation_impression_data.h"
#include "services/backend/game_manager_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static adverts::AdService& CreateAdService(Composition& c, adverts::IMediationSdk& sdk) {
    const auto& build = c.Get<const foundation::BuildData>();
    const auto onMappingFailure = [](const std::string& id) {
        foundation::LogUtils::WarningLog("GameAdService: Ad service mapping error. ID " + id);
    };
    auto& provider = c.Keep<adverts::MediationAdProvider>(
        sdk, c.Settings<adverts::MediationSettings>(adverts::MediationSettings::k_path)->appKeys, build);
    auto& placements =
        c.Keep<adverts::AdPlacementsProvider>(c.Get<settings::RemoteSettingsService>(), onMappingFailure, build.StoreVendor());
    auto& service = c.AddCore<adverts::AdService>(provider, placements, c.Get<settings::ConnectivityService>(), c.Engine().GetSound());
    c.Get<backend::GameManagerService>().RegisterUserIdEventConsumer(service);
    return service;
}

void CreateAdServices(Composition& c) {
    auto& settings = c.Get<settings::RemoteSettingsService>();
    auto& accounts = c.Get<account::GameAccountService>();
    const auto& signals = c.Get<framework::SignalService>();
    auto& ads = c.Add<shop::GameAdService>(shop::GameAdService::Setup{settings, c.Get<settings::TimeService>(), accounts,
                                                                      c.Get<conditions::PrerequisitePackageProviderService>(), signals});
    auto& consents = c.Get<compliance::GdprService>();
    consents.TargetedAdsConsentChangedEvent.Add(&ads, &shop::GameAdService::SetTargetedAdsConsent);
    if (const auto sdk = c.Outside().mediationSdk)
        ads.Initialise(CreateAdService(c, *sdk), adverts::MediationImpressionData::k_providerName);
    // the adverts' library may still have another player's answer about targeted adverts
    ads.SetTargetedAdsConsent(consents.HasUserGivenConsentForTargetedAds());
    if (const auto id = c.Outside().advertisingId) {
        c.AddCore<adverts::AdvertisingIdProviderFactory>(*id, c.Get<const foundation::BuildData>().StoreVendor());
    }
    c.Add<shop::GameAdCachingService>(ads);
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(c.Add<shop::AdLotteryService>(ads, settings));
    c.Add<inventory::AdTrackerService>(ads, signals, accounts);
}

}  // namespace bootstrap
