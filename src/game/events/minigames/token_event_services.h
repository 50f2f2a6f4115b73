#pragma once

#include "engine/assets/asset.h"
#include "kit/framework/services/service.h"
#include "rules/account/progress/level_loss_information.h"
#include "rules/config/game_feature_registry_service.h"

namespace events {

class GameBrisaEventService;
class TokenEvent;

class TokenEventServiceSettings : public engine::Asset {
public:
    engine::Shared<engine::Template> EventProgressView;  // a template with an EventMetaInfoView

    void Describe(engine::Fields& f) override;
};

class MinigameDigEventServiceSettings : public TokenEventServiceSettings {};
class PictureRevealEventServiceSettings : public TokenEventServiceSettings {};

// Tells a player who wants to give a level up how many tokens it would bring for a minigame that he plays.
class TokenEventService : public framework::IService, public config::IGameFeature, public account::ILevelLossInformationProvider {
public:
    TokenEventService(const GameBrisaEventService& eventService, std::shared_ptr<const TokenEventServiceSettings> settings)
        : m_eventService(eventService), m_serviceSettings(std::move(settings)) {}

    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;

protected:
    virtual std::shared_ptr<TokenEvent> EarliestEvent() const = 0;

    const GameBrisaEventService& m_eventService;

private:
    const std::shared_ptr<const TokenEventServiceSettings> m_serviceSettings;
};

class MinigameDigEventService : public TokenEventService {
public:
    using TokenEventService::TokenEventService;

protected:
    std::shared_ptr<TokenEvent> EarliestEvent() const override;
};

class PictureRevealEventService : public TokenEventService {
public:
    using TokenEventService::TokenEventService;

protected:
    std::shared_ptr<TokenEvent> EarliestEvent() const override;
};

}  // namespace events
