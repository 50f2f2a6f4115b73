#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/task.h"

namespace analytics {

// The store's service for games. What it fails in ends its task with an error, what the player breaks off with Cancelled.
class IGamesServiceSdk {
public:
    struct AchievementRecord {
        enum class Type { Standard, Incremental };
        enum class State { Unlocked, Revealed, Hidden };

        std::string id, name, description;
        std::uint64_t xpValue = 0;
        std::int64_t lastUpdatedTimestamp = 0;
        std::string revealedImageUrl, unlockedImageUrl;
        Type type{};
        State state = State::Revealed;
        int currentSteps = 0, totalSteps = 0;
    };

    virtual ~IGamesServiceSdk() = default;

    virtual void Initialize() = 0;
    // Whether the player is signed in: without asking them, and after asking.
    virtual engine::Task<bool> IsAuthenticated() = 0;
    virtual engine::Task<bool> SignIn() = 0;
    virtual engine::Task<> LoadCurrentPlayer() = 0;
    // A code, good once, with which a server can find out who the player is.
    virtual engine::Task<std::string> RequestServerSideAccess(std::string clientId, bool forceRefreshToken) = 0;

    virtual void Unlock(const std::string& id) = 0;
    virtual void Increment(const std::string& id, int steps) = 0;
    virtual void SetSteps(const std::string& id, int steps) = 0;
    virtual void Reveal(const std::string& id) = 0;
    virtual void ShowAchievements() = 0;
    virtual engine::Task<std::vector<AchievementRecord>> LoadAchievements(bool forceReload) = 0;
};

}  // namespace analytics
