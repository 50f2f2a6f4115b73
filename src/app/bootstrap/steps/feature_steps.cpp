#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/framework/game_message_service.h"

namespace bootstrap {

void CreateFeatureServices(Composition& c) {
    CreateMischiefServices(c);
    c.Add<config::GameFeatureRegistryService>();
    c.Add<framework::GameMessageService>();
}

}  // namespace bootstrap
