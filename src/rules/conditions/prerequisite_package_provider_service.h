#pragma once

#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "rules/conditions/game_prerequisite_package.h"

namespace account {
class GameAccountService;
}

namespace board {
class NumDiceProviderService;
}

namespace config {
class GameConfigurationService;
}

namespace events {
class IGameBrisaEventService;
}

namespace framework {
class ITimeProvider;
}

namespace conditions {

// Gathers what the game's conditions may ask for: the time, the player's level and purchases, how the game is configured.
class PrerequisitePackageProviderService : public framework::IService {
public:
    PrerequisitePackageProviderService(account::GameAccountService& gameAccountService, const framework::ITimeProvider& timeProvider,
                                       config::GameConfigurationService& gameConfigurationService,
                                       events::IGameBrisaEventService& eventService)
        : m_gameAccountService(gameAccountService),
          m_timeProvider(timeProvider),
          m_gameConfigurationService(gameConfigurationService),
          m_eventService(eventService) {}

    // The board's count of dice. It belongs to the world's scene and is absent without that.
    engine::Ref<const board::NumDiceProviderService> NumDiceProviderService;

    // Everything as it is now. It is always the same package: who keeps it sees what the last call found, who wants this moment copies it.
    GamePrerequisitePackage& DefaultPackage();

private:
    void AddAccount(account::GameAccount& account);

    account::GameAccountService& m_gameAccountService;
    const framework::ITimeProvider& m_timeProvider;
    config::GameConfigurationService& m_gameConfigurationService;
    events::IGameBrisaEventService& m_eventService;
    GamePrerequisitePackage m_package;
};

}  // namespace conditions
