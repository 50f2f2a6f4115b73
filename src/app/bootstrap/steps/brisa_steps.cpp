#include "app/bootstrap/composition.h"
#include "app/bootstrap/remote_settings_data_models.h"
#include "app/bootstrap/steps/steps.h"
#include "engine/app/folders.h"
#include "game/inventory/game_iap_service.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/pass_phrase.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"
#include "services/analytics/achievements_service.h"
#include "services/backend/player_state_service.h"
#include "services/inventory/gm_inventory_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static void CreateHapticFeedbackService(Composition& c) {
    const auto settings = c.Settings<haptics::HapticsServiceSettings>("Settings/Haptics");
    c.AddCore<haptics::HapticFeedbackService>(c.Keep<haptics::DisabledHapticsAdapter>(), settings->MaxNumberConcurrentEffects,
                                              settings->BufferLimit);
}

static void SetupGameManagerService(Composition& c) {
    engine::Engine& engine = c.Engine();
    auto& time = c.Add<settings::TimeService>(c.Get<foundation::DataStoreManager>(), engine.Clock());
    auto& accountFiles = c.Keep<foundation::StagedFileSystem>(engine.GetFolders().PersistentData());
    auto& accountStores = c.Keep<foundation::DataStoreManager>(
        accountFiles, c.Keep<foundation::EncryptedFileSystem>(accountFiles, foundation::BuildPassPhrase(), engine.Clock()));
    c.Keep<backend::GMPlayerStateService>(accountStores, time);
    c.Keep<inventory::GMInventoryService>();
}

static void CreateRemoteSettingsService(Composition& c) {
    c.AddCore<settings::RemoteSettingsService>(nullptr, RemoteSettingsDataModels::DataModels(), c.Get<foundation::EngineResourceLoader>(),
                                               "Settings/GameSettings");
}

static void CreateGameIapService(Composition& c) { c.Add<inventory::GameIapService>(); }

static void CreateAchievementsService(Composition& c) {
    c.Provide<analytics::IAchievementsService>(c.Keep<analytics::NoAchievementsService>());
}

void CreateBrisaServices(Composition& c) {
    CreateHapticFeedbackService(c);
    SetupGameManagerService(c);
    CreateRemoteSettingsService(c);
    CreateGameIapService(c);
    CreateAchievementsService(c);
}

}  // namespace bootstrap
