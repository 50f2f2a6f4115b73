#pragma once

#include <optional>

#include "engine/assets/asset.h"
#include "services/analytics/achievements/achievement_provider.h"

namespace analytics {

class IGamesServiceSdk;

class GamesServiceSettings : public engine::Asset {
public:
    static constexpr const char* k_settingsFilePath = "QuorvelPlugins/GamesServiceConfig";

    std::string projectId;
    std::string clientId;  // the id of the server for which RequestServerSideAccess gets its codes

    void Describe(engine::Fields& f) override;
};

enum class SignInState { Unknown, Success, Error, Canceled };

// The game's way to the store's service for games. Nothing is passed on before the player is signed in, and that lasts for the run.
class GamesServiceBindings : public engine::Living, public IAchievementProvider {
public:
    GamesServiceBindings(IGamesServiceSdk& sdk, std::shared_ptr<const GamesServiceSettings> settings);

    // Both sign the player in: Authenticate without asking him, ManuallyAuthenticate by asking. They succeed only once his data has
    // come.
    engine::Task<SignInState> Authenticate();
    engine::Task<SignInState> ManuallyAuthenticate();
    // A code for a server; none when that fails. The code is never logged.
    engine::Task<std::optional<std::string>> RequestServerSideAccess(bool forceRefreshToken);

    engine::Task<bool> Initialise() override;
    AchievementPlatform GetPlatform() const override { return AchievementPlatform::GooglePlay; }
    bool UnlockAchievement(const std::string& achievementId) override;
    bool IncrementAchievement(const std::string& achievementId, int steps) override;
    bool SetStepTotalForAchievement(const std::string& achievementId, int stepTotal) override;
    bool RevealAchievement(const std::string& achievementId) override;
    void DisplayAchievements() override;
    engine::Task<std::vector<Achievement>> GetAchievementData() override;

private:
    engine::Task<SignInState> SignInOnResult(engine::Task<bool> isAuthenticated);

    IGamesServiceSdk& m_sdk;
    const std::shared_ptr<const GamesServiceSettings> m_settings;
    bool m_isAuthenticated = false;
};

}  // namespace analytics
