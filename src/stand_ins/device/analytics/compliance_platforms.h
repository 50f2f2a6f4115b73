#pragma once

#include <set>

#include "services/analytics/compliance/age_providers.h"
#include "services/analytics/compliance/consent_management_service.h"

namespace stand_ins {

class TestSheets;

// Stands in for both stores' plug-ins that tell the player's age. He is a verified adult until a tester chooses one of the sixteen canned
// answers.
class AgeSignals : public engine::Living, public analytics::IAgeSignalsPlugin {
public:
    struct CannedAnswer {
        int ageLower = 0, ageUpper = 0;
        int userStatus = 0;
        std::optional<int> errorCode;
    };

    void CheckAge(analytics::IMainStoreAgeCallbacks& callbacks) override;
    void CheckAge(analytics::ISecondStoreAgeCallbacks& callbacks) override;
    void SetupForTests(int option) override;
    void SetCheckToCauseException(int errorCode) override { m_answer = {.errorCode = errorCode}; }
    void ResetCheckToProduction() override { SetupForTests(1); }

private:
    CannedAnswer m_answer{.ageLower = 18};
};

// Asks for consent once for all vendors, on a sheet. It is ready a frame after it is initialised.
class ConsentPlatform : public engine::Living, public analytics::IConsentProvider {
public:
    explicit ConsentPlatform(TestSheets& sheets) : m_sheets(sheets) {}

    std::vector<std::string> vendors{"c:product-analytics"};
    void SetConsent(const std::string& vendor, bool hasConsent);

    engine::Task<> Initialise(std::string, std::string) override { co_await engine::NextFrame(); }
    void Update() override {}
    void Reset() override;

    bool ShouldConsentBeCollected() const override { return !m_hasAnswered; }
    void ShowNoticeIfNeeded() override;
    void ShowPreferences() override { Ask(Dialog::Preferences); }
    bool IsConsentNoticeVisible() const override { return m_dialog == Dialog::Notice; }
    bool IsPreferencesVisible() const override { return m_dialog == Dialog::Preferences; }

    bool HasConsent() const override { return !m_allowedVendors.empty(); }
    bool ConsentRequired() const override { return true; }
    bool IsConsentGivenForVendorSet(const std::vector<std::string>& vendorIds) const override;

    void SetUserId(const std::string& id) override { m_userId = id; }
    void ClearUserId() override { m_userId.clear(); }
    std::string GetUserId() const override { return m_userId; }

private:
    enum class Dialog { None, Notice, Preferences };

    engine::Task<> Ask(Dialog dialog);

    TestSheets& m_sheets;
    std::set<std::string> m_allowedVendors;
    std::string m_userId;
    Dialog m_dialog{};
    bool m_hasAnswered = false;
};

}  // namespace stand_ins
