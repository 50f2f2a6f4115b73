#pragma once

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/analytics/event_base.h"

namespace analytics {

// Somebody who is told of the game's events. None of its operations may throw. What else it can do it says by the interfaces
// that follow.
class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;
    virtual void SendEvent(const EventBase& e) = 0;
    virtual void GdprOptOut(bool value) = 0;
    virtual void SetUserProperties(const Properties& properties) = 0;
};

enum class AdRevenueSource { Mediation, Unknown };

// What one advert has earned.
struct AdRevenue {
    AdRevenueSource source{};
    double price = 0;
    std::string currencyCode;
    std::string networkId, unitId, placementId;
};

class IAdRevenueTrackingProvider {
public:
    virtual ~IAdRevenueTrackingProvider() = default;
    virtual void TrackAdRevenue(const AdRevenue& revenue) = 0;
};

// A provider that doesn't start before the player has agreed to the terms.
class IConsentDependentProvider {
public:
    virtual ~IConsentDependentProvider() = default;
    virtual void PostConsentInitialise() = 0;
};

class IManualConsentProvider {
public:
    virtual ~IManualConsentProvider() = default;
    virtual void SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) = 0;
    // Tells the provider that the law on data protection doesn't apply here.
    virtual void SetNoGdprConsentFlags() = 0;
};

class IChildAwareProvider {
public:
    virtual ~IChildAwareProvider() = default;
    virtual void SetUserIsChild() = 0;
};

class IDeepLinkProvider {
public:
    virtual ~IDeepLinkProvider() = default;
    // Adds a listener; the first one gets the last link that came before it.
    virtual void AddDeepLinkListener(engine::Listener<const Properties&> listener) = 0;
};

class IConsentController {
public:
    virtual ~IConsentController() = default;
    virtual bool IsConsentPending() const = 0;
    virtual bool IsConsentGranted() const = 0;
    virtual void GrantConsent() = 0;
    virtual void DeclineConsent() = 0;
    virtual void AllowUploads() = 0;
    virtual void PreventUploads() = 0;
    virtual bool IsUploadPermitted() const = 0;
    virtual void ResetPermissions() = 0;
};

struct CachedEventData {
    std::string EventName;
    analytics::Properties Properties;
    engine::DateTime TimeStamp;
    std::string UniqueID;
};

// A provider that keeps events on the device and uploads them in batches.
class ICachingAnalyticsProvider {
public:
    virtual ~ICachingAnalyticsProvider() = default;
    virtual int CachedEventCount() const = 0;
    virtual void CacheEvent(const std::string& eventName, const Properties& properties) = 0;
    virtual std::vector<CachedEventData> GetCachedEvents() const = 0;
    virtual int CurrentBatchSize() const = 0;
    virtual std::vector<CachedEventData> GetCachedEventBatch() const = 0;
    virtual void DeleteEvents(const std::vector<std::string>& uniqueIds) = 0;
    virtual engine::Task<bool> TriggerUpload() = 0;
    virtual bool IsUploadInFlight() const = 0;
    virtual void EnableAutomaticUploads() = 0;
    virtual void DisableAutomaticUploads() = 0;
};

// What the sister firm's analytics provider can do besides taking events.
class IDovrinAnalyticsProvider {
public:
    virtual ~IDovrinAnalyticsProvider() = default;
    virtual void SetBackendID(const std::string& backendId) = 0;
    virtual void SetProfileID(const std::string& profileId) = 0;
};

}  // namespace analytics
