#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/gdpr_service.h"
#include "game/compliance/player_data_deletion_service.h"
#include "game/support/support_service.h"
#include "game/world_ui/menus/rating/rate_app_service.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/social/game_social_service.h"
#include "services/analytics/player_consent_service.h"
#include "services/backend/core/player_life.h"
#include "services/backend/game_manager_service.h"
#include "services/promo_play/zendry_player_deletion_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"
#include "services/support/customer_support_service.h"
#include "services/support/help_desk_provider.h"
#include "services/support/rate_us_service.h"

namespace bootstrap {

static void CreateDataDeletionService(Composition& c) {
    const compliance::PlayerDataDeletionService::Setup setup{
        .playerConsentService = c.Get<analytics::PlayerConsentService>(),
        .zendryPlayerDeletionService = c.Get<promo_play::ZendryPlayerDeletionService>(),
        .gameSocialService = c.Get<social::GameSocialService>(),
        .accounts = c.Get<account::GameAccountService>(),
        .preferences = c.Engine().GetPreferences(),
        .time = c.Get<settings::TimeService>(),
    };
    auto& service = c.Add<compliance::PlayerDataDeletionService>(setup, c.Get<framework::SignalService>());
    c.Get<backend::GameManagerService>().Player().Bind(&service, &compliance::PlayerDataDeletionService::ForgetPlayer);
}

static support::ICustomerSupportProvider& CreateSupportProvider(Composition& c) {
    if (!c.Outside().helpDesk) return c.Keep<support::DummyProvider>();
    const auto settings = c.Settings<support::HelpDeskSettings>(support::HelpDeskSettings::k_path);
    return c.Keep<support::HelpDeskProvider>(*c.Outside().helpDesk, *settings);
}

static void CreateCustomerSupport(Composition& c) {
    auto& gm = c.Get<backend::GameManagerService>();
    const auto& build = c.Get<const foundation::BuildData>();
    c.Add<support::SupportService>(support::SupportService::Setup{
        .customerSupportService =
            c.AddCore<support::CustomerSupportService>(gm, c.Get<settings::TimeService>(), CreateSupportProvider(c), build.StoreVendor()),
        .gameManagerService = gm,
        .accounts = c.Get<account::GameAccountService>(),
        .localisation = c.Get<presentation::GameLocalisationService>(),
        .gdpr = c.Get<compliance::GdprService>(),
        .social = c.Get<social::GameSocialService>(),
        .build = build,
        .time = c.Engine().Time(),
    });
}

static void CreateRating(Composition& c) {
    auto& store =
        c.AddCore<support::RateUsService>(c.Outside().storeRatings, c.Get<const foundation::BuildData>(),
                                          c.Get<foundation::DataStoreManager>(), c.Engine().Clock(), support::RateUsService::Limit());
    c.Add<world_ui::RateAppService>(store, c.Get<settings::RemoteSettingsService>(), c.Get<account::GameAccountService>(),
                                    c.Get<settings::TimeService>(), c.Get<account::MatchGameManagerService>());
}

void CreateSupportServices(Composition& c) {
    CreateDataDeletionService(c);
    CreateCustomerSupport(c);
    CreateRating(c);
}

}  // namespace bootstrap
