#pragma once

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/analytics/event_base.h"

// What the game expects of the four libraries through which its events leave the phone.
namespace analytics {

using TextProperties = engine::OrderedMap<std::string, std::string>;

// The library that knows which advert or link has brought the player. It is initialised, and sends nothing before it is started.
class IAttributionSdk {
public:
    struct DeepLinkResult {
        enum class Status { Found, NotFound, Error };

        Status status{};
        bool isDeferred = false;  // whether the player followed the link before the game was installed
        Properties link;
    };
    struct PurchaseConnectorOptions {
        bool isSandbox = false;
        bool logsSubscriptions = true, logsInAppPurchases = true;
        bool reportsValidation = true;
    };
    struct ConsentData {
        bool isSubjectToGdpr = false;
        std::optional<bool> hasDataUsageConsent, hasAdsPersonalisation;
    };
    enum class MediationNetwork { Standard, Custom };

    virtual ~IAttributionSdk() = default;

    virtual void SetIsDebug(bool isDebug) = 0;
    virtual void SetCustomLinkDomain(const std::string& domain) = 0;
    virtual void Initialise(const std::string& devKey, const std::optional<std::string>& appId) = 0;
    virtual void EnableTcfDataCollection(bool isEnabled) = 0;
    // Connects the library to the store: from then on it sees purchases by itself.
    virtual void StartPurchaseConnector(const PurchaseConnectorOptions& options) = 0;
    virtual void SubscribeToDeepLinks(engine::Listener<const DeepLinkResult&> listener) = 0;
    virtual void Start() = 0;

    virtual void SendEvent(const std::string& name, const TextProperties& values) = 0;
    virtual void LogAdRevenue(const std::string& monetisationNetwork, MediationNetwork mediation, const std::string& currency,
                              double revenue, const TextProperties& additionalParameters) = 0;
    virtual void SetConsentData(const ConsentData& consent) = 0;
    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SetSharingFilterForPartners(const std::vector<std::string>& partners) = 0;
    virtual void Log(const std::string& tag, const std::string& message) = 0;
};

// The campaign from which the game was installed.
struct InstallAttribution {
    std::string trackerToken, trackerName;
    std::string network, campaign, adgroup, creative;
};

// A second library that knows which advert or link has brought the player. It knows events only by their tokens. Whoever hands one
// in has started it: the game begins to use it at once.
class ISecondAttributionSdk {
public:
    struct Event {
        std::string token;
        std::string transactionId;
        std::optional<double> revenue;
        std::string currency;
    };
    struct AdRevenue {
        std::string source;
        double revenue = 0;
        std::string currency;
        std::string network, unit, placement;
    };

    virtual ~ISecondAttributionSdk() = default;

    virtual void SetEnabled(bool isEnabled) = 0;
    virtual void TrackEvent(const Event& event) = 0;
    virtual void TrackAdRevenue(const AdRevenue& revenue) = 0;
    virtual std::optional<InstallAttribution> GetAttribution() const = 0;

    engine::Listeners<const InstallAttribution&> AttributionChanged;
    engine::Listeners<const std::string&> DeferredDeepLinkReceived;
};

// The app-analytics library. It takes nothing before it has found all that it needs on the phone.
class IAppAnalyticsSdk {
public:
    enum class LogLevel { Verbose, Debug, Info, Warning, Error };
    enum class DependencyStatus { Available, UnavailableMissing, UnavailableOther };
    using Parameter = std::pair<std::string, std::variant<std::int64_t, double, std::string>>;

    virtual ~IAppAnalyticsSdk() = default;

    virtual void SetLogLevel(LogLevel level) = 0;
    virtual engine::Task<DependencyStatus> CheckAndFixDependencies() = 0;
    virtual void SetAnalyticsCollectionEnabled(bool isEnabled) = 0;
    virtual void LogEvent(const std::string& name) = 0;
    virtual void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) = 0;
};

// The product-analytics library, which takes everything as it is. It too runs already when it is handed in.
class IProductAnalyticsSdk {
public:
    virtual ~IProductAnalyticsSdk() = default;

    virtual std::string DeviceId() const = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetOptOut(bool optOut) = 0;
    virtual void SetTrackingOptions(const engine::OrderedMap<std::string, bool>& options) = 0;
    virtual void SetUserProperties(const Properties& properties) = 0;
    virtual void LogEvent(const std::string& name, const Properties& properties) = 0;
    virtual void LogRevenue(const IAPDetails& purchase, const Properties& properties) = 0;
};

}  // namespace analytics
