#pragma once

#include "engine/base/date_time.h"
#include "engine/base/task.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/route_keys.h"
#include "services/dlc/content_engine/content_responses.h"
#include "services/dlc/content_engine/event_rule_responses.h"

namespace backend {
class ServiceBase;
}

namespace dlc {

// The content engine's routes at the backend. Every address but the first comes from the links of an earlier answer.
// Whatever goes wrong is an error response.
class GmContentEngineService : public engine::Living {
public:
    GmContentEngineService(backend::ServiceBase& serviceBase, const backend::IOnlineAuthenticator& onlineAuthenticator,
                           const backend::IGMConfigProvider& gameManagerConfig)
        : m_serviceBase(serviceBase), m_onlineAuthenticator(onlineAuthenticator), m_gameManagerConfig(gameManagerConfig) {}

    engine::Task<ContentEngineResponse> GetContent();
    // Fetches an event. The header holds the media types of the kinds of event that the game knows, joined by commas.
    engine::Task<EventContentResponse> GetEventContent(std::string url, std::string eventAcceptHeaders);
    engine::Task<EventPlayerDataResponse> GetPlayerData(std::string url);
    engine::Task<OTAContentResponse> GetOTAContent(std::string url);
    // Writes the event's end to its player data. False when the backend hasn't taken it.
    engine::Task<bool> PutEventTerminated(engine::DateTime terminatedAt, bool hasCompleted, std::string url);

    engine::Task<EventRewardsResponse> GetEventRewards(std::string url);
    engine::Task<EventRewardResponse> GetEventReward(std::string url);
    engine::Task<EventGoalsResponse> GetEventGoals(std::string url);
    engine::Task<EventGoalResponse> GetEventGoal(std::string url);
    engine::Task<EventTiersResponse> GetEventTiers(std::string url);
    engine::Task<EventTierResponse> GetEventTier(std::string url);

private:
    // Fetches an address of the content engine. An answer whose media type isn't among the expected ones is logged; without
    // expected types any will do.
    template <class T>
    engine::Task<T> Get(backend::RouteKeys key, std::string url, backend::HttpHeaders headers = {{"Accept", T::k_contentType}},
                        std::vector<std::string> expectedTypes = {});

    backend::ServiceBase& m_serviceBase;
    const backend::IOnlineAuthenticator& m_onlineAuthenticator;
    const backend::IGMConfigProvider& m_gameManagerConfig;
};

}  // namespace dlc
