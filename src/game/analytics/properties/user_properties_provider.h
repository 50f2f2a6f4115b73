#pragma once

#include "services/analytics/analytics_service.h"

namespace framework {
class ITimeProvider;
}

namespace analytics {

struct InstallAttribution;
class InstallReferral;
class SessionTrackerService;

// What any game says of its player with every event. A property stays as it is until it is written again.
class UserPropertiesProvider : public IUserPropertiesProvider {
public:
    static constexpr const char* AndroidStoreInstallName = "com.android.vending";

    struct Setup {
        const SessionTrackerService& sessionTracker;
        const framework::ITimeProvider& timeProvider;
        const ISessionModel& sessionModel;
        engine::Maybe<const InstallReferral> installReferral;
        std::string installerName;    // the app that has installed the game
        bool isStoreInstall = false;  // whether the operating system says that the game comes from the phone's store
    };

    explicit UserPropertiesProvider(Setup setup);

    void RefreshProperties() override;
    const Properties& UserProperties() const override { return m_userProperties; }

    // Whether this copy of the game counts as a tester's: every copy does that doesn't come from the store.
    bool DefaultFlaggedQA() const { return !m_sessions.isStoreInstall && m_sessions.installerName != AndroidStoreInstallName; }
    void SetFlaggedQAProperty(bool isFlaggedQA) { m_userProperties.Set("flagged_qa", isFlaggedQA); }
    void ResetFlaggedQAPropertyToDefault() { SetFlaggedQAProperty(DefaultFlaggedQA()); }

protected:
    virtual void RefreshUserProperties();

    const Setup m_sessions;
    Properties m_userProperties;

private:
    void WriteAttribution(const InstallAttribution& attribution);
};

}  // namespace analytics
