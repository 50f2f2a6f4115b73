#pragma once

#include <string>

#include "engine/base/task.h"

namespace analytics {

// The achievements of the device's platform.
class IAchievementsService {
public:
    virtual ~IAchievementsService() = default;
    // True when the platform is ready.
    virtual engine::Task<bool> Initialise() = 0;
    // Ignores what the platform doesn't know. The platform remembers what is unlocked.
    virtual void Unlock(const std::string& id) = 0;
};

// A device whose platform has none.
class NoAchievementsService : public IAchievementsService, public engine::Living {
public:
    engine::Task<bool> Initialise() override { co_return false; }
    void Unlock(const std::string&) override {}
};

}  // namespace analytics
