/*
 * Turns the stores' callbacks into one awaitable AgeResult. RequestAgeInformation marks the check
 * as pending, starts the plug-in and looks once a frame until a callback has gone through Answer.
 * The callbacks translate a store's codes or words by table into a PlatformState, so failures end
 * the wait just as successes do. The pending flag and the last result are shared between the
 * callback's thread and the waiting coroutine, and are touched only under m_mutex.
 */
#include "services/analytics/compliance/age_providers.h"

#include <map>

#include "engine/base/waits.h"
#include "kit/foundation/debug.h"

namespace analytics {

using PlatformState = AgeResult::PlatformState;

static const auto s_ageLog = foundation::DebugManager::GetDebug<MainStoreAgeProvider>();

// The fallback lets a code that a store adds later still end the check with a result.
template <class Key>
static PlatformState StateFor(const Key& key, const std::map<Key, PlatformState>& states, PlatformState otherwise) {
    const auto found = states.find(key);
    return found == states.end() ? otherwise : found->second;
}

engine::Task<AgeResult> AgeProvider::RequestAgeInformation() {
    {
        // The flag must be up before CheckAge, because a plug-in may answer inside that call;
        // raised afterwards, it would wipe out the answer and the wait would go on. The lock ends
        // with this block since Answer takes the same mutex, which isn't recursive.
        const std::lock_guard lock(m_mutex);
        m_isPending = true;
    }
    CheckAge();
    std::optional<AgeResult> answer;
    while (!(answer = TryGetAnswer())) co_await engine::NextFrame();
    co_return *answer;
}

void AgeProvider::Answer(std::optional<AgeResult> result) {
    const std::lock_guard lock(m_mutex);
    // Without a new result this assigns the old one to itself, so a bare completion can't erase
    // what an earlier callback stored.
    m_result = result.value_or(m_result);
    m_isPending = false;
}

std::optional<AgeResult> AgeProvider::TryGetAnswer() {
    const std::lock_guard lock(m_mutex);
    // An empty optional means that the check still runs; it doesn't mean that the store knows
    // nothing, which is a result of its own.
    return m_isPending ? std::nullopt : std::optional(m_result);
}

void MainStoreAgeProvider::OnSuccess(int ageLower, int ageUpper, int userStatus, const std::string& installId) {
    using enum PlatformState;
    static const std::map<int, PlatformState> k_statuses{{-1, GpLawUnapplicable},  {0, GpVerified},         {1, GpSupervised},
                                                         {2, GpSupervisedPending}, {3, GpSupervisedDenied}, {4, GpUnknown}};
    s_ageLog.InfoFormat("OnSuccess: ageLower = {}, ageUpper = {}, userStatus = {},  installId = {}", ageLower, ageUpper, userStatus,
                        installId);
    // A status of 1 with ages 13 and 15 gives GpSupervised, 13 to 15. A status outside the table,
    // such as 7, gives Unknown but keeps the ages.
    Answer(AgeResult{StateFor(userStatus, k_statuses, Unknown), ageLower, ageUpper});
}

void MainStoreAgeProvider::OnFailure(int errorCode, const std::string& errorMessage) {
    using enum PlatformState;
    static const std::map<int, PlatformState> k_errors{{0, GpNoError},
                                                       {-1, GpApiNotAvailable},
                                                       {-2, GpPlayStoreNotFound},
                                                       {-3, GpNetworkError},
                                                       {-4, GpPlayServicesNotFound},
                                                       {-5, GpCannotBindToService},
                                                       {-6, GpPlayStoreVersionOutdated},
                                                       {-7, GpPlayServicesVersionOutdated},
                                                       {-9, GpAppNotOwned},
                                                       {-100, GpClientTransientError}};
    s_ageLog.InfoFormat("OnFailure: errorCode = {}, errorMessage = {}", errorCode, errorMessage);
    // Both age bounds stay 0 here. Code -3 gives GpNetworkError, which state() sums up as Error,
    // while a code that isn't listed, such as -8, gives Unknown in both.
    Answer(AgeResult{StateFor(errorCode, k_errors, Unknown)});
}

void MainStoreAgeProvider::OnComplete() {
    s_ageLog.Info("OnComplete");
    // After OnSuccess or OnFailure this leaves their result in place. If neither came, the request
    // ends with the result of the check before, or Unknown if there was none.
    Answer(std::nullopt);
}

void SecondStoreAgeProvider::OnSuccess(const std::string& responseStatus, const std::optional<std::string>& userStatus, const std::string&,
                                       const std::string&, int ageLower, int ageUpper) {
    using enum PlatformState;
    static const std::map<std::optional<std::string>, PlatformState> k_statuses{{"VERIFIED", AmzVerified},
                                                                                {"UNKNOWN", AmzUnknown},
                                                                                {"SUPERVISED", AmzSupervised},
                                                                                {"CONSENT_NOT_GRANTED", AmzConsentNotGranted},
                                                                                {"", AmzLawUnapplicable}};
    static const std::map<std::string, PlatformState> k_errors{{"APP_NOT_OWNED", AmzAppNotOwned},
                                                               {"INTERNAL_TRANSIENT_ERROR", AmzInternalTransientError},
                                                               {"INTERNAL_ERROR", AmzInternalError},
                                                               {"FEATURE_NOT_SUPPORTED", AmzFeatureNotSupported}};
    // The user's status counts only when the response is SUCCESS; otherwise the response itself
    // picks the state. A null userStatus isn't in the table, so with SUCCESS it gives
    // AmzInvalidUserStatus.
    const PlatformState state = responseStatus == "SUCCESS" ? StateFor(userStatus, k_statuses, AmzInvalidUserStatus)
                                                            : StateFor(responseStatus, k_errors, AmzInvalidResponseStatus);
    Answer(AgeResult{state, ageLower, ageUpper});
}

}  // namespace analytics
