#pragma once

#include <functional>

#include "kit/framework/signals/signal_service.h"
#include "services/analytics/analytics_manager.h"

namespace settings {
class IRemoteSettingsService;
}

namespace analytics {

// What is remembered of the player's sessions. A date that was never set is empty.
class ISessionModel {
public:
    virtual ~ISessionModel() = default;

    virtual int SessionCount() const = 0;
    virtual void SetSessionCount(int count) = 0;
    // Whole seconds in which the present session had the player's attention.
    virtual int SessionDuration() const = 0;
    virtual void SetSessionDuration(int seconds) = 0;
    virtual int LastRetentionCheckDay() const = 0;
    virtual void SetLastRetentionCheckDay(int day) = 0;
    virtual engine::DateTime FirstStart() const = 0;
    virtual void SetFirstStart(engine::DateTime time) = 0;
    // Since when the game has had the player's attention; empty while it has not.
    virtual engine::DateTime SessionStart() const = 0;
    virtual void SetSessionStart(engine::DateTime time) = 0;

    // The player's sampling value, from 1 to 100, or 0 until it is drawn: his events are sent where at least so many percent are asked for.
    virtual float ProfileSamplingRate() const = 0;
    virtual void GenerateProfileSamplingRate() = 0;
};

class IUserPropertiesProvider {
public:
    virtual ~IUserPropertiesProvider() = default;
    virtual void RefreshProperties() = 0;
    virtual const Properties& UserProperties() const = 0;
};

// Holds the present analytics settings.
class AnalyticsSettingsProvider : public engine::Living {
public:
    explicit AnalyticsSettingsProvider(settings::IRemoteSettingsService& remoteSettingsService);

    const analytics::AnalyticsSettingsModel& AnalyticsSettingsModel() const { return m_model; }

private:
    void OnRemoteSettingsUpdated();

    const settings::IRemoteSettingsService& m_remoteSettingsService;
    analytics::AnalyticsSettingsModel m_model;
};

// Makes a provider, and says which events it takes.
struct AnalyticProviderFactory {
    std::function<std::shared_ptr<AnalyticsProvider>()> Create;
    std::function<bool(const EventBase&)> IsSupported = [](const EventBase&) { return true; };
};

// Every event passes through here. It goes out with what is known of the player at that moment, to those providers whose
// settings ask for it from this player.
class AnalyticsService : public engine::Living, public framework::IService {
public:
    static constexpr int IgnoredSamplingRate = -1;
    static constexpr int DefaultSamplingRate = 100;

    AnalyticsService(AnalyticsManager& analyticsManager, const AnalyticsSettingsProvider& settingsProvider,
                     IUserPropertiesProvider& userPropertiesProvider, ISessionModel& sessionModel)
        : m_analyticsManager(analyticsManager),
          m_settingsProvider(settingsProvider),
          m_userPropertiesProvider(userPropertiesProvider),
          m_sessionModel(sessionModel) {}

    // Says how a provider is made; the first factory of a type stays.
    bool TrySetProviderFactory(AnalyticsProviderType providerType, AnalyticProviderFactory factory);
    // Makes the providers that the settings name, once in a run; it needs an account. Earlier events are dropped.
    void Initialise();
    void SendEvent(const EventBase& analyticEvent);

protected:
    AnalyticsManager& m_analyticsManager;

private:
    void EnsureProfileSamplingRate();
    int GetSamplingRateForAnalyticEvent(AnalyticsProviderType type, const std::string& eventName) const;

    const AnalyticsSettingsProvider& m_settingsProvider;
    IUserPropertiesProvider& m_userPropertiesProvider;
    ISessionModel& m_sessionModel;
    engine::OrderedMap<AnalyticsProviderType, AnalyticProviderFactory> m_providerFactories;
    engine::OrderedSet<AnalyticsProviderType> m_registeredProviders;
    bool m_isInitialised = false;
};

// Sends an analytics event for each signal of one type, for as long as this sender lives.
template <class Signal>
class AnalyticsSender : public engine::Living {
public:
    using EventMaker = std::function<EventBase(const Signal&)>;

    AnalyticsSender(AnalyticsService& analyticsService, framework::SignalService& signalProvider, EventMaker makeEvent)
        : m_analyticsService(analyticsService), m_makeEvent(std::move(makeEvent)) {
        signalProvider.Subscribe<Signal>(this, &AnalyticsSender::SendEvent);
    }

private:
    // Sends the event. Whatever goes wrong in telling of it must not undo the roll or the purchase.
    void SendEvent(const Signal& signal) {
        engine::Guarded(typeid(Signal), [&] { m_analyticsService.SendEvent(m_makeEvent(signal)); });
    }

    AnalyticsService& m_analyticsService;
    const EventMaker m_makeEvent;
};

}  // namespace analytics
