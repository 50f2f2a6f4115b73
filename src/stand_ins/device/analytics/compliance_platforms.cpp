/*
 * Answers age checks and consent questions for testers in place of the real services. AgeSignals
 * keeps one canned answer, chosen by SetupForTests, and gives it to either store's callbacks in
 * the form that store uses. ConsentPlatform asks through a test sheet and keeps the set of allowed
 * vendors; its answers go through SetConsent, which tells the listeners.
 */
#include "stand_ins/device/analytics/compliance_platforms.h"

#include "stand_ins/device/test_sheets.h"

namespace stand_ins {

void AgeSignals::SetupForTests(int option) {
    enum Status { Verified, Supervised, Pending, Denied, Unknown };
    static const CannedAnswer k_options[] = {
        {18, 0, Verified}, {0, 0, Unknown},   {0, 12, Supervised}, {13, 15, Supervised}, {16, 17, Supervised}, {0, 12, Pending},
        {0, 12, Denied},   {0, 0, Verified},  {.errorCode = -9},   {.errorCode = -100},  {.errorCode = -3},    {.errorCode = -1},
        {.errorCode = -4}, {.errorCode = -7}, {.errorCode = -2},   {.errorCode = -6},
    };
    // Options count from 1, so 4 gives ages 13 to 15 under supervision. A number outside 1 to 16
    // leaves the earlier answer in place.
    if (option >= 1 && option <= std::ssize(k_options)) m_answer = k_options[option - 1];
}

void AgeSignals::CheckAge(analytics::IMainStoreAgeCallbacks& callbacks) {
    if (m_answer.errorCode) {
        callbacks.OnFailure(*m_answer.errorCode, "A tester has asked for it");
    } else {
        callbacks.OnSuccess(m_answer.ageLower, m_answer.ageUpper, m_answer.userStatus, "tester");
    }
    callbacks.OnComplete();
}

void AgeSignals::CheckAge(analytics::ISecondStoreAgeCallbacks& callbacks) {
    // Indexed by userStatus, so the order must match Status in SetupForTests. Pending and Denied,
    // 2 and 3, read the same here.
    static constexpr const char* k_statuses[] = {"VERIFIED", "SUPERVISED", "CONSENT_NOT_GRANTED", "CONSENT_NOT_GRANTED", "UNKNOWN"};
    static const engine::OrderedMap<int, std::string> k_refusals{
        {-9, "APP_NOT_OWNED"}, {-100, "INTERNAL_TRANSIENT_ERROR"}, {-1, "FEATURE_NOT_SUPPORTED"}};
    if (!m_answer.errorCode)
        return callbacks.OnSuccess("SUCCESS", k_statuses[m_answer.userStatus], "tester", "", m_answer.ageLower, m_answer.ageUpper);
    // Some errors reach this store's callbacks as a successful call with a refusal: -9 arrives as
    // APP_NOT_OWNED, whereas -3 goes to OnFailure.
    if (const std::string* const refusal = k_refusals.Find(*m_answer.errorCode))
        return callbacks.OnSuccess(*refusal, std::nullopt, "", "", 0, 0);
    callbacks.OnFailure(*m_answer.errorCode, "A tester has asked for it");
}

void ConsentPlatform::SetConsent(const std::string& vendor, bool hasConsent) {
    // Only a real change is announced, so repeating an answer raises no event.
    const bool hasChanged = hasConsent ? m_allowedVendors.insert(vendor).second : m_allowedVendors.erase(vendor) > 0;
    if (hasChanged) onConsentChanged(vendor, hasConsent);
}

void ConsentPlatform::Reset() {
    for (const std::string& vendor : vendors) SetConsent(vendor, false);
    m_hasAnswered = false;
}

void ConsentPlatform::ShowNoticeIfNeeded() {
    if (ShouldConsentBeCollected()) Ask(Dialog::Notice);
}

bool ConsentPlatform::IsConsentGivenForVendorSet(const std::vector<std::string>& vendorIds) const {
    // An empty list counts as consented.
    return std::ranges::all_of(vendorIds, [this](const std::string& vendor) { return m_allowedVendors.contains(vendor); });
}

engine::Task<> ConsentPlatform::Ask(Dialog dialog) {
    m_dialog = dialog;
    const TestSheets::Sheet question{dialog == Dialog::Notice ? "Consent" : "Preferences",
                                     "May the game's partners use your data?",
                                     "Nothing leaves this machine",
                                     {"Agree", "Disagree"}};
    // Any answer but "Agree" counts as a refusal.
    const bool agrees = co_await m_sheets.Show(question) == "Agree";
    // The dialog and the answer are settled first, so listeners called by SetConsent see the
    // finished state.
    m_dialog = Dialog::None;
    m_hasAnswered = true;
    for (const std::string& vendor : vendors) SetConsent(vendor, agrees);
}

}  // namespace stand_ins
