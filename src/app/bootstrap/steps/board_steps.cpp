#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/account/game_account_service.h"
#include "game/account/progress/end_of_content_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/conditions/prerequisite_package_provider_service.h"
#include "game/events/game_brisa_event_service.h"
#include "game/match_scene/levels/level_library.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

static void CreateEndOfContentService(Composition& c) {
    auto& settings = c.Keep<account::EndOfContentSettingsProvider>(c.Settings<account::EndOfContentSettingsSO>("Settings/EndOfContent"),
                                                                   c.Get<settings::RemoteSettingsService>());
    auto& endOfContent = c.Add<account::EndOfContentService>(c.Get<match_scene::MainLevelLibrary>(), c.Get<account::GameAccountService>(),
                                                             settings, c.Get<events::GameBrisaEventService>());
    c.Get<account::MatchGameManagerService>().SetEndOfContentService(endOfContent);
    c.Get<conditions::PrerequisitePackageProviderService>().DefaultPackage().SetEndOfContentService(endOfContent);
}

void CreateBoardServices(Composition& c) { CreateEndOfContentService(c); }

}  // namespace bootstrap
