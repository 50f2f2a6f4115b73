#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/analytics/analytics_listeners.h"
#include "game/world/pos_or_neg/pos_or_neg_game_feature.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/social/bots/bot_participant_provider.h"
#include "rules/social/pos_or_neg/pos_or_neg_social_feature_service.h"
#include "services/backend/game_manager_service.h"
#include "services/settings/remote_settings_service.h"

namespace qa {
namespace {

// Adds the cards that rob and boost to the app, which is composed without them, and then starts the game as usual.
class SocialFeatureDemo : public engine::Component {
public:
    void Describe(engine::Fields& f) override { f("Settings", m_settings)("NextScene", m_nextScene); }

protected:
    void OnStarted() override {
        framework::AppMono& app = *framework::AppMono::Instance();
        if (!app.GetServiceManager().GetService<social::PosOrNegSocialFeatureService>()) Compose(app.GetLife());
        Object().GetStage().LoadScene(m_nextScene);
    }

private:
    template <class T>
    static T& Get() {
        return *framework::AppMono::Service<T>();
    }

    void Compose(engine::Life& life) const {
        auto& accounts = Get<account::GameAccountService>();
        auto& cooldowns = Get<account::CooldownService>();
        auto& packages = Get<conditions::PrerequisitePackageProviderService>();
        engine::Random& random = GetEngine().Random();
        auto& settings = life.New<social::PosOrNegSocialFeatureSettingsProvider>(
            m_settings, *foundation::ServiceManager::Get<settings::RemoteSettingsService>());
        auto& feature = life.New<social::PosOrNegSocialFeatureService>(
            settings, life.New<social::ParticipantProvider>(Get<social::BotService>().BotProvider(), cooldowns, random),
            life.New<social::PosOrNegSocialFeatureTileStatusProvider>(accounts, settings), cooldowns, accounts, packages, random);
        framework::AppMono::Instance()->GetServiceManager().AddService(feature);
        life.New<analytics::PosOrNegSocialFeatureListener>(Get<framework::SignalService>(), feature.ActionPerformed,
                                                           *foundation::ServiceManager::Get<backend::GameManagerService>());
        Get<board::BoardActionService>().SetSocialTileRewards(feature);
        Get<config::GameFeatureRegistryService>().RegisterGameFeature(
            life.New<world::PosOrNegSocialFeatureGameFeatureImpl>(feature, packages, accounts));
        // Shards are switched off: with them, the board's utility tiles would deal pouches.
        Get<config::GameConfigurationService>().AddOverride(
            {.Name = "SocialFeatureDemo", .Priority = 100, .Bools = {{config::GameConfigurationBoolEnum::ShardSystemEnabled, false}}});
    }

    engine::Shared<social::PosOrNegSocialFeatureSettings> m_settings;
    std::string m_nextScene;
};

const engine::Registered<SocialFeatureDemo> s_socialFeatureDemo;

}  // namespace
}  // namespace qa
