#pragma once

#include "engine/base/task.h"
#include "services/backend/social/social_network.h"

namespace backend {

enum class LoginResult { Success, TokenExpired, Cancelled, UnknownError };

// Drives one network's sign-in on the device.
class SocialLogger {
public:
    virtual ~SocialLogger() = default;

    virtual engine::Task<> Init() = 0;
    virtual engine::Task<LoginResult> Login() = 0;
    virtual void Logout() = 0;

    virtual bool IsLoggedIn() const = 0;
    virtual bool IsTokenUnavailable() const = 0;
    virtual std::optional<std::string> Id() const = 0;
    virtual std::string Token() const = 0;
    virtual SocialAuth Auth() const { return {Id(), Token()}; }

    // The last token, for networks where each is good for one use.
    virtual std::string LastReceivedToken() const { return Token(); }
    virtual void ClearLastReceivedToken() {}
};

}  // namespace backend
