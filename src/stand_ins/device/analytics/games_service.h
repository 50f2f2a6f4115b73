#pragma once

#include <filesystem>

#include "engine/base/ordered.h"
#include "services/analytics/achievements/games_service_sdk.h"

namespace stand_ins {

class TestSheets;

// The store's service for games. It knows any achievement that the game names; what is unlocked stays in a file beside the player's
// folder, as it would stay with the store. Every answer takes a frame.
class GamesService : public engine::Living, public analytics::IGamesServiceSdk {
public:
    enum class Player { SignedIn, SignedOut, Unreachable };

    GamesService(std::filesystem::path file, TestSheets& sheets);

    Player player = Player::SignedIn;
    bool givesAuthCodes = true;
    engine::OrderedMap<std::string, AchievementRecord> achievements;

    void Initialize() override;
    engine::Task<bool> IsAuthenticated() override;
    engine::Task<bool> SignIn() override;
    engine::Task<> LoadCurrentPlayer() override { return Reach(); }
    engine::Task<std::string> RequestServerSideAccess(std::string clientId, bool forceRefreshToken) override;

    void Unlock(const std::string& id) override;
    void Increment(const std::string& id, int steps) override { SetSteps(id, Find(id).currentSteps + steps); }
    void SetSteps(const std::string& id, int steps) override;
    void Reveal(const std::string& id) override;
    void ShowAchievements() override;
    engine::Task<std::vector<AchievementRecord>> LoadAchievements(bool forceReload) override;

private:
    engine::Task<> Reach();
    AchievementRecord& Find(const std::string& id);
    std::vector<std::string> UnlockedIds() const;

    const std::filesystem::path m_file;
    TestSheets& m_sheets;
    int m_codesGiven = 0;
};

}  // namespace stand_ins
