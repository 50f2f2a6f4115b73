/*
 * Boils the stores' detailed states down to the few that the game tells apart, and writes a result
 * as text for logs. The summary is worked out from platformState at each call, so the two can't
 * drift apart.
 */
#include "services/analytics/compliance/age_result.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"

namespace analytics {

AgeResult::State AgeResult::state() const {
    using enum PlatformState;
    switch (platformState) {
        case None: return State::None;
        case Unknown:
        case GpUnknown:
        case IosNotAvailable:
        case IosIosTooLow:
        case AmzUnknown: return State::Unknown;
        case GpVerified:
        case IosSharingSelfDeclared:
        case AmzVerified: return State::Verified;
        case GpSupervised:
        case IosSharingGuardianDeclared:
        case AmzSupervised: return State::Supervised;
        case GpSupervisedDenied:
        case GpSupervisedPending:
        case IosDeclinedSharing:
        case AmzConsentNotGranted: return State::ConsentNotGranted;
        case GpLawUnapplicable:
        case AmzLawUnapplicable: return State::LawUnapplicable;
        // Takes in the stores' failures, and GpNoError as well, since that arrives through
        // OnFailure. A new PlatformState lands here too until it gets a case above.
        default: return State::Error;
    }
}

std::string AgeResult::ToString() const {
    // The doubled braces are fmt's escape for a single literal brace.
    return fmt::format("{{state = {}, platformState = {}, ageLowerBound = {}, ageUpperBound = {} }}", engine::EnumName(state()),
                       engine::EnumName(platformState), ageLowerBound, ageUpperBound);
}

}  // namespace analytics
