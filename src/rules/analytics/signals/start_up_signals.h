#pragma once

// What the start of the game tells of itself.
namespace analytics {

// The game starts for the first time on this device. The second signal is fired once in every run.
struct AppInstalledSignal {};
struct AppOpenedSignal {};

struct GdprPopupShownSignal {};

// The player has agreed to the terms. The counts tell how often they had opened each text.
struct GdprPopupAcceptedSignal {
    int TermsOpenedCount = 0;
    int PrivacyOpenedCount = 0;
};

}  // namespace analytics
