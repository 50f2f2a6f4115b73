#pragma once

#include <optional>
#include <string>

#include "kit/framework/services/deferred_initialise_service.h"
#include "rules/account/game_account_provider.h"

namespace backend {
enum class ConsentType;
class GMConsentService;
}  // namespace backend

namespace engine {
class Screen;
}

namespace analytics {

class ITargetedAdsConsentStateProvider {
public:
    virtual ~ITargetedAdsConsentStateProvider() = default;
    virtual bool HasUserGivenConsentForTargetedAds() const = 0;
};

// What the player has agreed to: the terms, the privacy policy, and adverts chosen for them. It answers from what it read last.
class GdprService : public engine::Living, public framework::IService, public ITargetedAdsConsentStateProvider {
public:
    GdprService(account::GameAccountProvider& gameAccountService, backend::GMConsentService& consentService, const engine::Screen& screen);

    // The device's answers are known when this returns.
    engine::Task<> Initialise();
    // Compares them with the backend's.
    engine::Task<> Update();
    bool ConsentsLoaded() const { return m_consentsLoaded; }

    // Whether this account has ever agreed; and whether that holds for the present texts.
    bool ConsentGivenOnFirstLaunch() const;
    bool TermsConsentGiven() const;
    bool PrivacyConsentGiven() const;
    // The caller saves the account.
    void SetTermsAndPrivacyConsent(bool consentGiven);

    const std::string& TermsUrl() const { return m_terms.url; }
    const std::string& PrivacyUrl() const { return m_privacy.url; }
    void ShowTerms(bool changesOnly) const { OpenUrl(changesOnly ? m_terms.changesUrl : m_terms.url); }
    void ShowPrivacyPolicy(bool changesOnly) const { OpenUrl(changesOnly ? m_privacy.changesUrl : m_privacy.url); }
    void OpenUrl(const std::string& url) const;

    bool HasUserGivenConsentForTargetedAds() const override;
    // None before the first load.
    std::optional<backend::ConsentType> TryGetCachedTargetedAdsConsentType() const;
    void SetTargetedAdsConsentGiven(bool given);
    // These ask the backend first, where it can be reached.
    engine::Task<backend::ConsentType> GetTargetedAdsConsentType();
    engine::Task<bool> GetTargetedAdsConsentSetAsync();
    engine::Task<bool> GetTargetedAdsConsentGivenAsync();
    engine::Task<backend::ConsentType> GetConsentAsync(std::string category, backend::ConsentType defaultValue);

private:
    struct Document {
        backend::ConsentType consent{};
        std::string url, changesUrl;
    };

    void LoadConsents();
    Document LoadDocument(const char* category, const std::string& defaultPage) const;
    backend::ConsentType LoadConsent(const char* category) const;

    account::GameAccountProvider& m_gameAccountService;
    backend::GMConsentService& m_consentService;
    const engine::Screen& m_screen;
    Document m_terms, m_privacy;
    backend::ConsentType m_targetedAdsConsent{};
    bool m_consentsLoaded = false;
};

// Does that comparison once the backend has been connected.
class DeferredGdprService : public framework::DeferredStepService {
public:
    explicit DeferredGdprService(GdprService& gdprService)
        : DeferredStepService("deferred-gdpr-service-update", "complete-deferred-gdpr-service-update",
                              [&gdprService] { return gdprService.Update(); }) {}
};

}  // namespace analytics
