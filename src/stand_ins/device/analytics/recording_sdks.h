/*
 * Declares recording versions of the analytics libraries, each of which holds a reference to an
 * SdkRecord that must outlive it. Calls are written as they arrive, under a fixed name for each
 * library, so that one record can serve them all and still show who was called. Public fields let
 * a test choose what a library answers. The attribution library has the most state: its domain
 * decides which links count, and its start decides when listeners hear of them.
 */
#pragma once

#include "services/analytics/providers/analytics_sdks.h"
#include "stand_ins/device/analytics/sdk_record.h"

namespace engine {
class Input;
}

// Stand in for the four analytics libraries. They write their calls into the record; keys stay out of it.
namespace stand_ins {

// Resolves the links of its own domain, such as --link "https://links.quorvel.invalid/shop?deep_link_value=FullShop".
class AttributionSdk : public engine::Living, public analytics::IAttributionSdk {
public:
    // Begins to listen for opened links at once, but none can match before SetCustomLinkDomain has
    // given the domain.
    AttributionSdk(SdkRecord& record, engine::Input& input);

    // Acts as if the SDK had resolved a link. Before the SDK is started, the latest link waits for the start.
    void Deliver(DeepLinkResult result);

    void SetIsDebug(bool isDebug) override { Write("SetIsDebug", {{"value", isDebug}}); }
    void SetCustomLinkDomain(const std::string& domain) override;
    void Initialise(const std::string& devKey, const std::optional<std::string>&) override {
        // Tells only whether a key was given, never the key; the second argument isn't recorded at
        // all.
        Write("Initialise", {{"hasKey", !devKey.empty()}});
    }
    void EnableTcfDataCollection(bool isEnabled) override { Write("EnableTcfDataCollection", {{"value", isEnabled}}); }
    void StartPurchaseConnector(const PurchaseConnectorOptions& options) override;
    // Adds to the listeners rather than replacing them. A result that was delivered earlier isn't
    // repeated for a newcomer.
    void SubscribeToDeepLinks(engine::Listener<const DeepLinkResult&> listener) override;
    void Start() override;

    void SendEvent(const std::string& name, const analytics::TextProperties& values) override;
    void LogAdRevenue(const std::string& monetisationNetwork, MediationNetwork mediation, const std::string& currency, double revenue,
                      const analytics::TextProperties& additionalParameters) override;
    void SetConsentData(const ConsentData& consent) override;
    void SetCustomerUserId(const std::string& id) override { Write("SetCustomerUserId", {{"value", id}}); }
    void SetSharingFilterForPartners(const std::vector<std::string>& partners) override;
    void Log(const std::string& tag, const std::string& message) override { Write("Log", {{"tag", tag}, {"message", message}}); }

private:
    // Puts the library's name on each line, so the methods of this class give only the call and
    // its details.
    void Write(const char* call, engine::Value::Object details = {}) { m_record.Write("attribution", call, std::move(details)); }
    void OnLinkOpened(const std::string& link);

    SdkRecord& m_record;
    // Read again when the domain changes, to find a link that was opened earlier.
    const engine::Input& m_input;
    std::string m_linkDomain;
    engine::Listeners<const DeepLinkResult&> m_deepLinkResolved;
    // Filled only while m_isStarted is false, and emptied by Start.
    std::optional<DeepLinkResult> m_waitingLink;
    // Never goes back to false, so after the first Start results are passed on directly.
    bool m_isStarted = false;
};

class SecondAttributionSdk : public analytics::ISecondAttributionSdk {
public:
    explicit SecondAttributionSdk(SdkRecord& record) : m_record(record) {}

    // What GetAttribution answers. It is empty until someone sets it, which stands for an install
    // whose source isn't known yet.
    std::optional<analytics::InstallAttribution> attribution;

    // Only recorded: later calls are written even after it was set to false.
    void SetEnabled(bool isEnabled) override { m_record.Write(k_name, "SetEnabled", {{"value", isEnabled}}); }
    void TrackEvent(const Event& event) override;
    void TrackAdRevenue(const AdRevenue& revenue) override;
    std::optional<analytics::InstallAttribution> GetAttribution() const override { return attribution; }

private:
    // Tells this library's lines from those of AttributionSdk, which has some call names in common
    // with it.
    static constexpr const char* k_name = "second-attribution";

    SdkRecord& m_record;
};

class AppAnalyticsSdk : public engine::Living, public analytics::IAppAnalyticsSdk {
public:
    explicit AppAnalyticsSdk(SdkRecord& record) : m_record(record) {}

    // What CheckAndFixDependencies finds, after two frames.
    DependencyStatus dependencies = DependencyStatus::Available;

    // Written as the level's name, so the record stays readable and doesn't depend on the order of
    // the enum.
    void SetLogLevel(LogLevel level) override { m_record.Write(k_name, "SetLogLevel", {{"value", engine::EnumName(level)}}); }
    engine::Task<DependencyStatus> CheckAndFixDependencies() override;
    // Recorded under the shorter name "SetCollectionEnabled". It doesn't stop LogEvent from
    // writing.
    void SetAnalyticsCollectionEnabled(bool isEnabled) override { m_record.Write(k_name, "SetCollectionEnabled", {{"value", isEnabled}}); }
    // This form writes no "values" member, whereas the one with parameters always does, even for
    // an empty list.
    void LogEvent(const std::string& name) override { m_record.Write(k_name, "LogEvent", {{"name", name}}); }
    void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) override;

private:
    static constexpr const char* k_name = "app";

    SdkRecord& m_record;
};

// Writes the user's id and properties with each event.
class ProductAnalyticsSdk : public analytics::IProductAnalyticsSdk {
public:
    ProductAnalyticsSdk(SdkRecord& record, std::string deviceId) : m_record(record), m_deviceId(std::move(deviceId)) {}

    std::string DeviceId() const override { return m_deviceId; }
    // Not recorded as a call of its own; the id shows up in the events that follow. An event
    // logged earlier keeps the id it was written with.
    void SetUserId(const std::string& id) override { m_userId = id; }
    void SetOptOut(bool optOut) override;
    void SetTrackingOptions(const engine::OrderedMap<std::string, bool>& options) override;
    // Replaces the whole set and doesn't merge: after {a, b}, setting {c} leaves only c for later
    // events.
    void SetUserProperties(const analytics::Properties& properties) override { m_userProperties = analytics::ToJson(properties); }
    void LogEvent(const std::string& name, const analytics::Properties& properties) override;
    void LogRevenue(const analytics::IAPDetails& purchase, const analytics::Properties& properties) override;

private:
    static constexpr const char* k_name = "product";

    SdkRecord& m_record;
    const std::string m_deviceId;
    std::string m_userId;
    // Kept as ready JSON, so the properties are converted once when they are set and not for each
    // event.
    engine::Value m_userProperties;
    // Checked by LogEvent and LogRevenue; setting it back to false lets both write again.
    bool m_hasOptedOut = false;
};

}  // namespace stand_ins
