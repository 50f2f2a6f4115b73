#pragma once

#include <optional>
#include <string>

#include "kit/foundation/json.h"
#include "kit/foundation/service_manager.h"
#include "services/analytics/achievements/achievement_provider.h"
#include "services/analytics/achievements_settings_data_model.h"

namespace settings {
class IRemoteSettingsService;
}

namespace analytics {

// The platform's achievements, which the game's progress unlocks.
class IAchievementsService {
public:
    virtual ~IAchievementsService() = default;
    // Connects to the platform; true when that is ready.
    virtual engine::Task<bool> Initialise() = 0;
    // Unlocks an achievement. An id that the platform doesn't know is ignored. The platform remembers what is unlocked.
    virtual void Unlock(const std::string& id) = 0;
};

// The platform's achievements under the game's own ids; the remote settings say which is which. Nothing happens for an id that
// has none on this platform.
class AchievementsService : public engine::Living, public IAchievementsService, public foundation::IService {
public:
    AchievementsService(IAchievementProvider& provider, settings::IRemoteSettingsService& remoteSettingsService);

    engine::Task<bool> Initialise() override { return m_provider.Initialise(); }
    void Unlock(const std::string& id) override;
    void Increment(const std::string& id, int steps);
    void SetStepTotal(const std::string& id, int stepTotal);
    void Reveal(const std::string& id);
    void DisplayAchievements() { m_provider.DisplayAchievements(); }

    // The game's ids, sorted.
    std::vector<std::string> GetAchievementIds() const;
    std::optional<std::string> TryGetAchievementType(const std::string& id) const;
    template <class T>
    std::optional<T> TryGetMetaData(const std::string& id) const {
        const Mapping* const mapping = m_mappings.Find(id);
        return mapping && !mapping->meta.IsNull() ? std::optional(foundation::Json::Deserialize<T>(mapping->meta)) : std::nullopt;
    }
    // What the platform tells of each achievement, without those that the game has no id for.
    engine::Task<std::vector<Achievement>> GetAchievementData();

private:
    struct Mapping {
        std::string providerId;
        std::string type;
        engine::Value meta;
    };

    void RefreshAchievementMapping();

    IAchievementProvider& m_provider;
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    engine::OrderedMap<std::string, Mapping> m_mappings;
    engine::OrderedMap<std::string, std::string> m_idsByProviderId;
};

}  // namespace analytics
