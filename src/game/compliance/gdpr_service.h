#pragma once

#include <optional>
#include <string>

#include "kit/framework/services/deferred_initialise_service.h"
#include "rules/account/game_account_provider.h"
#include "services/backend/player_data/consent_service.h"

namespace engine {
class Screen;
}

namespace compliance {

class ITargetedAdsConsentStateProvider {
public:
    virtual ~ITargetedAdsConsentStateProvider() = default;
    virtual bool HasUserGivenConsentForTargetedAds() const = 0;
};

// What the player has agreed to: the terms, the privacy policy, and adverts chosen for them.
class GdprService : public engine::Living, public framework::IService, public ITargetedAdsConsentStateProvider {
public:
    // The pages "terms/" and "privacy/" of `documentationSite` are shown for as long as the backend names no others.
    GdprService(account::GameAccountProvider& gameAccountService, backend::GMConsentService& consentService, const engine::Screen& screen,
                std::string documentationSite);

    // Reads what was agreed to on this device; all of that is known when this returns.
    engine::Task<> Initialise();
    // Compares the device's answers with the backend's.
    engine::Task<> Update() { return m_consentService.Update(); }

    // ConsentGivenOnFirstLaunch tells whether this account has ever agreed; the other two, whether it has agreed to the present
    // terms and to the present privacy policy.
    bool ConsentGivenOnFirstLaunch() const;
    bool TermsConsentGiven() const;
    bool PrivacyConsentGiven() const;
    // Notes the answer in the account, which the caller saves.
    void SetTermsAndPrivacyConsent(bool consentGiven);

    void ShowTerms(bool changesOnly) const;
    void ShowPrivacyPolicy(bool changesOnly) const;
    void OpenUrl(const std::string& url) const;

    bool HasUserGivenConsentForTargetedAds() const override;
    void SetTargetedAdsConsentGiven(bool given);
    // Raised however the consent has changed: by the player's answer, by that of the backend, or with another player.
    engine::Listeners<bool> TargetedAdsConsentChangedEvent;
    // The next functions ask the backend first, where it can be reached.
    engine::Task<backend::ConsentType> GetTargetedAdsConsentType();
    engine::Task<bool> GetTargetedAdsConsentSetAsync();
    engine::Task<bool> GetTargetedAdsConsentGivenAsync();
    engine::Task<backend::ConsentType> GetConsentAsync(std::string category, backend::ConsentType defaultValue);

private:
    void OnConsentsChanged();
    backend::ConsentType LoadConsent(const char* category) const;
    void OpenDocument(const char* category, bool changesOnly, const std::string& defaultPage) const;

    account::GameAccountProvider& m_gameAccountService;
    backend::GMConsentService& m_consentService;
    const engine::Screen& m_screen;
    const std::string m_documentationSite;
    backend::ConsentType m_announcedAdsConsent;
};

// Compares the device's answers with the backend's once the game has connected to it.
class DeferredGdprService : public framework::DeferredStepService {
public:
    explicit DeferredGdprService(GdprService& gdprService)
        : DeferredStepService("deferred-gdpr-service-update", "complete-deferred-gdpr-service-update",
                              [&gdprService] { return gdprService.Update(); }) {}
};

}  // namespace compliance
