#pragma once

#include <optional>

#include "kit/framework/services/service.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"

namespace backend {
class GameManagerService;
}

namespace engine {
class Input;
class Preferences;
}  // namespace engine

namespace framework {
class DeferredServiceInitialisationTracker;
}

namespace settings {
class IConnectivityService;
}

// The phone may end the game while the player signs in with the browser. The classes here let the next run go on with the sign-in.
namespace social {

using promo_play::ZendryIdentityProvider;

// Why the sign-in was shown.
enum class SocialSignInContext { Settings, PromoPlay, DataDeletionRequest, Debug };

struct SocialLoginAttempt {
    ZendryIdentityProvider identityProvider{};
    bool isFullSignIn = false;
    SocialSignInContext signInContext{};
};

// Keeps the attempt that is under way on the device.
class SocialLoginAttemptContext {
public:
    explicit SocialLoginAttemptContext(engine::Preferences& preferences) : m_preferences(preferences) {}

    void SetContext(const SocialLoginAttempt& attempt);
    // The attempt that was under way; none when there is none that can be read.
    std::optional<SocialLoginAttempt> TryGetContext() const;
    void ClearContext();

private:
    engine::Preferences& m_preferences;
};

class LoginContinuationAvailabilityChecker : public framework::IService {
public:
    LoginContinuationAvailabilityChecker(const engine::Input& input, const backend::GameManagerService& gameManagerService,
                                         const settings::IConnectivityService& connectivityService,
                                         const framework::DeferredServiceInitialisationTracker& tracker)
        : m_input(input), m_gameManagerService(gameManagerService), m_connectivityService(connectivityService), m_tracker(tracker) {}

    // Whether the browser has opened the game with a code, and there is a network.
    bool IsLoginContinuationPossible() const;
    // Whether the sign-in can go on now: the backend is connected, too, and nothing is being set up any more.
    bool IsLoginContinuationReady() const;

private:
    const engine::Input& m_input;
    const backend::GameManagerService& m_gameManagerService;
    const settings::IConnectivityService& m_connectivityService;
    const framework::DeferredServiceInitialisationTracker& m_tracker;
};

}  // namespace social
