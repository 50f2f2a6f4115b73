#pragma once

#include <vector>

#include "engine/base/waits.h"
#include "services/analytics/achievements/achievement.h"

namespace analytics {

enum class AchievementPlatform { Unknown, GooglePlay, iOS, Steam };

// A platform's achievements, by its own ids. An operation that answers false has not been passed on.
class IAchievementProvider {
public:
    virtual ~IAchievementProvider() = default;

    // Connects; true when the player is signed in there.
    virtual engine::Task<bool> Initialise() = 0;
    virtual AchievementPlatform GetPlatform() const = 0;
    virtual bool UnlockAchievement(const std::string& achievementId) = 0;
    virtual bool IncrementAchievement(const std::string& achievementId, int steps) = 0;
    virtual bool SetStepTotalForAchievement(const std::string& achievementId, int stepTotal) = 0;
    virtual bool RevealAchievement(const std::string& achievementId) = 0;
    virtual void DisplayAchievements() = 0;
    // All achievements; empty when they can't be had.
    virtual engine::Task<std::vector<Achievement>> GetAchievementData() = 0;
};

// The provider of a build whose platform has no achievements.
class NullAchievementProvider : public IAchievementProvider {
public:
    engine::Task<bool> Initialise() override { return engine::CompletedTask(true); }
    AchievementPlatform GetPlatform() const override { return AchievementPlatform::Unknown; }
    bool UnlockAchievement(const std::string&) override { return true; }
    bool IncrementAchievement(const std::string&, int) override { return true; }
    bool SetStepTotalForAchievement(const std::string&, int) override { return true; }
    bool RevealAchievement(const std::string&) override { return true; }
    void DisplayAchievements() override {}
    engine::Task<std::vector<Achievement>> GetAchievementData() override { return engine::CompletedTask(std::vector<Achievement>()); }
};

}  // namespace analytics
