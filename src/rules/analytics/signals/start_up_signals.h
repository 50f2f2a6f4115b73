#pragma once

// What the start of the game tells of itself.
namespace analytics {

// For the first time on this device; and once in every run.
struct AppInstalledSignal {};
struct AppOpenedSignal {};

struct GdprPopupShownSignal {};

// With how often the player opened each text before agreeing.
struct GdprPopupAcceptedSignal {
    int TermsOpenedCount = 0;
    int PrivacyOpenedCount = 0;
};

}  // namespace analytics
