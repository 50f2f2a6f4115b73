/*
 * Completes each sign-in at once with the result that the test has set, and keeps the token apart
 * from it, so that a test can have a player who is signed in but has no token.
 */
#pragma once

#include "engine/base/waits.h"
#include "services/backend/social/social_logger.h"

// A social network's sign-in that ends as the test says.
class FakeSignIn : public backend::SocialLogger {
public:
    std::string token;
    backend::LoginResult result = backend::LoginResult::Success;
    bool isLoggedIn = false;

    engine::Task<> Init() override { return engine::CompletedTask(); }
    engine::Task<backend::LoginResult> Login() override {
        // A sign-in that fails also ends an earlier one that had succeeded.
        isLoggedIn = result == backend::LoginResult::Success;
        return engine::CompletedTask(result);
    }
    void Logout() override { isLoggedIn = false; }
    bool IsLoggedIn() const override { return isLoggedIn; }
    bool IsTokenUnavailable() const override { return token.empty(); }
    std::optional<std::string> Id() const override { return std::nullopt; }
    std::string Token() const override { return token; }
};
