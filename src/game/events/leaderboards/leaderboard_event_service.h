#pragma once

#include "engine/assets/asset.h"
#include "game/events/core/game_brisa_event_service.h"
#include "rules/account/progress/level_loss_information.h"
#include "rules/config/game_feature_registry_service.h"

namespace events {

class LeaderboardEventServiceSettings : public engine::Asset {
public:
    engine::Shared<engine::Template> EventProgressView;  // a template with an EventMetaInfoView

    void Describe(engine::Fields& f) override;
};

// Tells a player who wants to give a level up what that costs him in an event with a leaderboard.
class LeaderboardEventService : public framework::IService, public config::IGameFeature, public account::ILevelLossInformationProvider {
public:
    LeaderboardEventService(const GameBrisaEventService& eventService, std::shared_ptr<const LeaderboardEventServiceSettings> settings)
        : m_eventService(eventService), m_serviceSettings(std::move(settings)) {}

protected:
    // The earliest event of that type, if it is active.
    template <class T>
    std::shared_ptr<T> ActiveEvent() const {
        const auto event = m_eventService.GetEarliestEventByType<T>();
        return event && event->StateCategory() == EventStateCategory::Active ? event : nullptr;
    }
    account::LevelLossInformation AtStake(std::string text, int quantity) const;

private:
    const GameBrisaEventService& m_eventService;
    const std::shared_ptr<const LeaderboardEventServiceSettings> m_serviceSettings;
};

}  // namespace events
