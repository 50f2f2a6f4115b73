#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "app/qa/autobot/autobot_regular_progression.h"
#include "app/qa/autobot/autobot_service.h"
#include "app/qa/autobot/autobot_settings.h"
#include "game/framework/game_transition_service.h"
#include "rules/account/game_account_service.h"
#include "rules/match_scene/levels/level_library.h"

namespace bootstrap {

void CreateLevelAutobot(Composition& c) {
    const auto& settings = *c.Keep<std::shared_ptr<qa::AutobotSettings>>(c.Settings<qa::AutobotSettings>(qa::AutobotSettings::k_path));
    auto& progression = c.Keep<qa::AutobotRegularProgression>(
        settings, qa::AutobotRegularProgression::Services{.stage = c.Engine().GetStage(),
                                                          .gameAccountService = c.Get<account::GameAccountService>(),
                                                          .gameTransitionService = c.Get<framework::GameTransitionService>()});
    const auto& levels = c.Get<match_scene::LevelLibraryService>();
    auto& service = c.AddCore<qa::AutobotService>([&levels] { return levels.ActiveLevelLibrary().GetLevelCount(); });
    service.AddClientActionMap(std::make_shared<qa::ClientActionMap>(progression.CreateActionMap()));
}

}  // namespace bootstrap
