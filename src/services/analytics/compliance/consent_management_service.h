#pragma once

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/service_manager.h"
#include "services/analytics/consent_receiver.h"
#include "services/backend/core/contracts.h"

namespace analytics {

// A platform that asks the player whom they allow what, and keeps the answers. It goes by its own ids for the vendors.
class IConsentProvider {
public:
    virtual ~IConsentProvider() = default;

    // Starts the platform; the task ends when it is ready.
    virtual engine::Task<> Initialise(std::string apiKey, std::string noticeId) = 0;
    virtual void Update() = 0;
    virtual void Reset() = 0;

    virtual bool ShouldConsentBeCollected() const = 0;
    virtual void ShowNoticeIfNeeded() = 0;
    virtual void ShowPreferences() = 0;
    virtual bool IsConsentNoticeVisible() const = 0;
    virtual bool IsPreferencesVisible() const = 0;

    virtual bool HasConsent() const = 0;
    virtual bool ConsentRequired() const = 0;
    virtual bool IsConsentGivenForVendorSet(const std::vector<std::string>& vendorIds) const = 0;
    engine::Listeners<const std::string&, bool> onConsentChanged;

    virtual void SetUserId(const std::string& id) = 0;
    virtual void ClearUserId() = 0;
    virtual std::string GetUserId() const = 0;
};

class ConsentManagementSettings : public engine::Asset {
public:
    static constexpr const char* k_settingsFilePath = "QuorvelPlugins/ConsentManagementConfig";

    struct VendorMapping {
        std::string humanReadable, nonHumanReadable;

        void Describe(engine::Fields& f);
    };

    engine::List<VendorMapping> vendorMap;
    std::string providerApiKey;
    std::string providerDevelopmentNoticeId, providerProductionNoticeId;
    std::string documentationSite;  // the site with the terms and the privacy policy, used until the backend names their pages

    const std::string& ProviderNoticeId(foundation::GameManagerEnvironment environment) const {
        return environment == foundation::GameManagerEnvironment::Production ? providerProductionNoticeId : providerDevelopmentNoticeId;
    }

    void Describe(engine::Fields& f) override;
};

enum class ConsentStatus { Unknown, Granted, Declined };
enum class ConsentRequirement { Unknown, Required, NotRequired };

// Tells each vendor's library whether the player allows it. Until the platform is ready it knows nothing and does nothing.
// The game has no such platform at present, and makes none.
class ConsentManagementService : public engine::Living,
                                 public foundation::IService,
                                 public IConsentReceiverRegistry,
                                 public backend::IUserIdEventConsumer {
public:
    ConsentManagementService(engine::Maybe<IConsentProvider> consentProvider, const ConsentManagementSettings& settings,
                             foundation::GameManagerEnvironment environment);

    engine::Task<> Initialise();
    bool IsReady() const { return m_isReady; }

    // Adds a receiver, which gets its first answer when the platform is ready, or at once.
    void RegisterReceiver(IConsentReceiver& receiver) override;
    void RemoveReceiver(const IConsentReceiver& receiver) { m_receiverMap.Remove(receiver.ConsentReceiverVendorId()); }

    void ShowNoticeIfNeeded();
    void ShowPreferences();
    // The tasks end when the player has closed the screen.
    engine::Task<> ShowNoticeIfNeededAsync();
    engine::Task<> ShowPreferencesAsync();
    bool IsConsentNoticeVisible() const { return m_isReady && m_consentProvider->IsConsentNoticeVisible(); }
    bool IsPreferencesVisible() const { return m_isReady && m_consentProvider->IsPreferencesVisible(); }
    bool IsAnyConsentDialogVisible() const { return IsConsentNoticeVisible() || IsPreferencesVisible(); }
    void Reset();

    ConsentStatus HasConsent() const;
    ConsentRequirement ConsentRequired() const;
    // Whether all these vendors have the player's consent. The ids are the game's names for them.
    bool IsConsentGivenForVendorSet(const std::vector<std::string>& vendorIds) const;

    void SetUserId(const std::string& id);
    void ClearUserId();
    // Goes on with another player; what the one before has answered is forgotten.
    void SwitchUserId(const std::string& id);
    std::string GetUserId() const { return m_isReady ? m_consentProvider->GetUserId() : ""; }
    // Tells the platform of the player's new id. While the platform isn't ready, the last id is kept for it.
    void OnUserIdChanged(const std::string& id, backend::UserIdEventType eventType) override;

    void HandleUpdate(float) override;

private:
    void OnProviderConsentChanged(const std::string& platformId, bool hasConsent);
    engine::Task<> WaitUntilClosed(bool (ConsentManagementService::*isVisible)() const);

    const engine::Maybe<IConsentProvider> m_consentProvider;
    const std::string m_providerApiKey, m_providerNoticeId;
    engine::OrderedMap<std::string, std::string> m_consentMappingToHumanReadable, m_consentMappingToNonHumanReadable;
    engine::OrderedMap<std::string, IConsentReceiver*> m_receiverMap;
    std::string m_cachedUserId;
    backend::UserIdEventType m_cachedUserIdEventType = backend::UserIdEventType::None;
    bool m_isReady = false;
};

}  // namespace analytics
