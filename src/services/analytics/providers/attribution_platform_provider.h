#pragma once

#include "engine/assets/asset.h"
#include "services/analytics/analytics_provider.h"
#include "services/analytics/providers/analytics_sdks.h"

namespace analytics {

class AttributionSettings : public engine::Asset {
public:
    static constexpr const char* k_settingsFilePath = "QuorvelPlugins/AttributionSettings";

    std::string androidDevKey, amazonDevKey, webGlDevKey, iosDevKey;
    std::string testIOSStoreId, productionIOSStoreId;
    bool enablePurchaseConnector = false;
    bool enableDeepLinking = false;
    bool enableGpAppLinkDomain = false;
    std::string gpAppLinkDomain;

    // The game itself doesn't use the settings below; they are for the packaging of the app.
    bool enableSkanPostback = false;
    std::string deepLinkingCallbackUri;
    bool enableIOSAssociatedDomain = false;
    std::string iOSAssociatedDomain;
    std::string androidActivityName;

    std::string DevKey(foundation::Platform platform, foundation::StoreVendor vendor) const;
    std::optional<std::string> Id(foundation::Platform platform) const;

    void Describe(engine::Fields& f) override;
};

// The attribution library as one kind of build has it. This base is that of the web, where there is none: it only notes which of
// the two steps of the start are done.
class AttributionPlatformProvider : public engine::Living, public IManualConsentProvider {
public:
    virtual void Initialise() { m_initialised = true; }
    bool IsInitialised() const { return m_initialised; }
    virtual void PostConsentInitialise() { m_postConsentInitialised = true; }
    bool IsPostConsentInitialised() const { return m_postConsentInitialised; }

    virtual void SendEvent(const std::string&, TextProperties, const std::optional<IAPDetails>&) {}
    virtual void TrackAdRevenue(const AdRevenue&) {}
    virtual void SetUserId(const std::string&) {}
    virtual void SetUserIsChild() {}
    void SetGdprConsentFlags(bool, bool) override {}
    void SetNoGdprConsentFlags() override {}

    engine::Listeners<const Properties&> OnDeepLinkingReceived;

private:
    bool m_initialised = false;
    bool m_postConsentInitialised = false;
};

class AttributionNativePlatformProvider : public AttributionPlatformProvider {
public:
    struct Setup {
        IAttributionSdk& sdk;
        std::shared_ptr<const AttributionSettings> settings;
        foundation::Platform platform;
        foundation::StoreVendor storeVendor;
        bool sandboxMode = false;
        bool enableTcfDataCollection = false;
    };

    explicit AttributionNativePlatformProvider(Setup setup) : m_setup(std::move(setup)) {}

    void Initialise() override;
    void PostConsentInitialise() override;

    void SendEvent(const std::string& name, TextProperties eventProperties, const std::optional<IAPDetails>& iapDetails) override;
    void TrackAdRevenue(const AdRevenue& revenue) override;
    void SetUserId(const std::string& userId) override { m_setup.sdk.SetCustomerUserId(userId); }
    void SetUserIsChild() override { m_setup.sdk.SetSharingFilterForPartners({"all"}); }
    void SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) override;
    void SetNoGdprConsentFlags() override { m_setup.sdk.SetConsentData({.isSubjectToGdpr = false}); }

private:
    // Whether this build is for the main store. Neither links nor the purchase connector work with others.
    bool IsForMainStore() const;
    bool AreDeepLinksEnabled() const { return IsForMainStore() && m_setup.settings->enableDeepLinking; }
    bool IsPurchaseConnectorEnabled() const { return IsForMainStore() && m_setup.settings->enablePurchaseConnector; }
    void OnDeepLink(const IAttributionSdk::DeepLinkResult& result);

    const Setup m_setup;
};

}  // namespace analytics
