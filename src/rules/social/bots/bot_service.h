#pragma once

#include <functional>

#include "kit/framework/services/service.h"
#include "rules/social/bots/bots.h"

namespace social {

class PlayerNameProviderService;

// Makes up a bot for one occasion: it has a player's name, and no face.
class BotCreator {
public:
    explicit BotCreator(const PlayerNameProviderService& playerNameProviderService)
        : m_playerNameProviderService(playerNameProviderService) {}

    BotPtr CreateNewBot(BotPlayerSettings::Modules modules) const;

private:
    const PlayerNameProviderService& m_playerNameProviderService;
};

// The bots that come with the game, in the order of their settings.
class BotProvider {
public:
    BotProvider(std::shared_ptr<const BotServiceSettings> botServiceSettings, const social::BotCreator& botCreator)
        : m_botServiceSettings(std::move(botServiceSettings)), m_botCreator(botCreator) {}

    engine::List<BotPtr> Bots() const { return {m_botServiceSettings->Bots.begin(), m_botServiceSettings->Bots.end()}; }
    engine::List<BotPtr> FindAllBots(const std::function<bool(const BotPlayerSettings&)>& predicate) const;
    BotPtr TryFindBot(const std::string& guid) const;
    const social::BotCreator& BotCreator() const { return m_botCreator; }

private:
    const std::shared_ptr<const BotServiceSettings> m_botServiceSettings;
    const social::BotCreator& m_botCreator;
};

class BotService : public framework::IService {
public:
    BotService(std::shared_ptr<const BotServiceSettings> botServiceSettings, const BotCreator& botCreator)
        : m_botProvider(std::move(botServiceSettings), botCreator) {}

    const social::BotProvider& BotProvider() const { return m_botProvider; }

private:
    const social::BotProvider m_botProvider;
};

}  // namespace social
