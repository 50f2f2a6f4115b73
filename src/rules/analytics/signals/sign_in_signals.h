#pragma once

#include <string>

#include "engine/base/date_time.h"

// What signing in tells of itself.
namespace analytics {

struct SocialSignInStartedSignal {};

// The next three are fired by the analytics service, when the social service says that a sign-in is complete.
struct SocialSignInSignal {
    std::string Status;  // "Success" or "Fail"
    std::string StatusMessage;
    std::string LoginType;
};

struct SocialSignInRegistrationSignal {
    std::string LoginType;
};

struct SignUpSignal {
    std::string RegistrationMethod;  // reported in lower case
};

// The player has given up signing in; the signal tells what they did meanwhile.
struct SocialSignInCancelledSignal {
    std::string Context = "NoContext";  // who cancelled
    engine::DateTime StartedTime;
    engine::DateTime CancelledTime;
    bool Actioned = false;  // whether a sign-in was under way
    int LostFocusCount = 0;
    std::string LostFocusHistory;
    int GainedFocusCount = 0;
    float CancellationTimerValue = -1;
    float CancellationDeepLinkSeenTimerValue = -1;
    std::string GainedFocusHistory;
    bool DeepLinkDetected = false;
    engine::DateTime DeepLinkDetectedTime;
    std::string DeepLinkURL;
    bool CancellationDeepLinkSeen = false;
};

// The partner's sign-in has failed.
struct ZENDRYAuthExceptionSignal {
    std::string Context;  // "AuthCodeRequest", "AccessTokenRequest" or "Other"
    std::string Error;
    std::string Message;
};

}  // namespace analytics
