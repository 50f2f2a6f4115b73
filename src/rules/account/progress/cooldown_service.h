#pragma once

#include "rules/account/game_account.h"

namespace account {

// Waiting times by name that go on while the app is closed.
class CooldownService : public framework::IService {
public:
    explicit CooldownService(GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    // From now on, even when it was cooling down already.
    framework::MonitoredTimer& RequestCooldown(const std::string& identifier, int durationSeconds);
    bool IsCoolingDown(const std::string& identifier) { return static_cast<bool>(TryGetCooldown(identifier)); }
    // None when it is over or never was.
    engine::Maybe<framework::MonitoredTimer> TryGetCooldown(const std::string& identifier);

private:
    GameAccountProvider& m_gameAccountService;
};

}  // namespace account
