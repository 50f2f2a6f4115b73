/*
 * Holds a store's answer about the player's age in two grains: the exact state in the store's own
 * terms, and a coarse one derived from it by state(). Only the exact state and the two age bounds
 * are stored, so code that fills in a result sets just those.
 */
#pragma once

#include <string>

namespace analytics {

// What a store knows of the player's age.
struct AgeResult {
    enum class State { None, Unknown, Verified, Supervised, ConsentNotGranted, LawUnapplicable, Error };

    // What a store knows of the player's age, in the words of each store.
    enum class PlatformState {
        // Stays first, because a value-initialised platformState is the enumerator with value 0. A
        // default AgeResult therefore means that no store was asked.
        None,
        Unknown,
        GpSupervised,
        GpSupervisedDenied,
        GpSupervisedPending,
        GpUnknown,
        GpVerified,
        GpLawUnapplicable,
        GpApiNotAvailable,
        GpAppNotOwned,
        GpCannotBindToService,
        GpClientTransientError,
        GpNetworkError,
        GpNoError,
        GpPlayServicesNotFound,
        GpPlayServicesVersionOutdated,
        GpPlayStoreNotFound,
        GpPlayStoreVersionOutdated,
        IosNotAvailable,
        IosIosTooLow,
        IosDeclinedSharing,
        IosSharingSelfDeclared,
        IosSharingGuardianDeclared,
        IosInvalidRequest,
        IosUnknownError,
        AmzVerified,
        AmzUnknown,
        AmzSupervised,
        AmzConsentNotGranted,
        AmzLawUnapplicable,
        AmzAppNotOwned,
        AmzInternalTransientError,
        AmzInternalError,
        AmzFeatureNotSupported,
        AmzInvalidResponseStatus,
        AmzInvalidUserStatus,
        AmzFailed
    };

    PlatformState platformState{};
    // Some failures leave these at 0 and AmzFailed sets them to -1, so look at the state before
    // using them.
    int ageLowerBound = 0, ageUpperBound = 0;

    State state() const;
    std::string ToString() const;
    bool operator==(const AgeResult&) const = default;
};

}  // namespace analytics
