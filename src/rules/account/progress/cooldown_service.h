#pragma once

#include "rules/account/game_account.h"

namespace account {

// Waiting times by name that go on while the app is closed.
class CooldownService : public framework::IService {
public:
    explicit CooldownService(GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    // The time is counted from now, even when this name was cooling down already.
    framework::MonitoredTimer& RequestCooldown(const std::string& identifier, int durationSeconds);
    bool IsCoolingDown(const std::string& identifier) { return static_cast<bool>(TryGetCooldown(identifier)); }
    // The waiting time of that name; none when it is over or never was.
    engine::Maybe<framework::MonitoredTimer> TryGetCooldown(const std::string& identifier);

private:
    GameAccountProvider& m_gameAccountService;
};

}  // namespace account
