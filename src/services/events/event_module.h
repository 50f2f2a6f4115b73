#pragma once

#include <typeindex>

#include "engine/base/living.h"
#include "services/dlc/content_engine/catalog_models.h"

namespace events {

// A part of an event's behaviour. It is initialised once and updated with its event; when that is released, it is marked dead.
class EventModule : public engine::Living {
public:
    virtual void Initialise() {}
    virtual void Update() {}
    virtual void Release() {}
    // Called when the studio has lengthened an event whose end the player had seen: drops what the saved game holds of that end.
    virtual void ForgetEnd() {}
    // An event has one module of each base type.
    virtual std::type_index GetBaseType() const { return typeid(*this); }
};

// The labels under which analytics know the event's content.
class AnalyticsModule : public EventModule {
public:
    const dlc::AnalyticsModelEvent& Data() const { return m_data; }
    void UpdateData(dlc::AnalyticsModelEvent data) { m_data = std::move(data); }

private:
    dlc::AnalyticsModelEvent m_data;
};

// What the framework needs of the module that puts its event on a leaderboard.
class ILeaderboardScoreModule {
public:
    virtual ~ILeaderboardScoreModule() = default;
    // The type of the game's score that counts.
    virtual std::string ScoreType() const = 0;
    // The id under which the backend keeps that score.
    virtual std::string PlayerScoreId() const = 0;
};

}  // namespace events
