#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/files/pass_phrase.h"
#include "kit/foundation/files/requires_file_systems.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/social/game_social_service.h"
#include "services/promo_play/promotional_play_service.h"
#include "services/promo_play/sign_in/requires_zendry_token_manager.h"
#include "services/promo_play/simulator/local_promotional_play_adaptor.h"

namespace qa {

namespace {

// Hands the player's file systems, and the game's own tokens of the partner, to the screens below it.
class SuppliesFileSystems : public engine::Component {
protected:
    void OnStarted() override {
        auto& files = framework::AppMono::Instance()->GetLife().New<foundation::BrisaFSPersistentData>(
            GetEngine().GetFolders(), foundation::BuildPassPhrase(), GetEngine().Clock());
        const auto social = framework::AppMono::Service<social::GameSocialService>();
        for (foundation::RequiresFileSystems* screen : Object().FindAllInChildren<foundation::RequiresFileSystems>()) {
            foundation::RequiresFileSystems::SetRequiredFileSystems(screen->Object(), files.Unencrypted(), files.Encrypted());
            if (social) promo_play::RequiresZendryTokenManager::SetTokenManager(screen->Object(), social->ZendryTokenStore());
        }
    }
};

// Takes the partner's service out of the registry, where only testers' screens look for it, so that the simulator can take its
// place for the rest of the run.
class WithoutPartner : public engine::Component {
protected:
    void OnStarted() override {
        using foundation::ServiceManager;
        using promo_play::PromotionalPlayService;
        const auto service = ServiceManager::Get<PromotionalPlayService>();
        const bool isSimulated = service && dynamic_cast<promo_play::LocalPromotionalPlayAdaptor*>(&service->Adapter());
        if (!isSimulated) ServiceManager::Remove<PromotionalPlayService>();
    }
};

const engine::Registered<SuppliesFileSystems> s_suppliesFileSystems;
const engine::Registered<WithoutPartner> s_withoutPartner;

}  // namespace

}  // namespace qa
