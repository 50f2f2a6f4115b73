#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "game/sweepstakes/remote_promotional_play_settings.h"
#include "kit/framework/conditions/prerequisite.h"
#include "services/promo_play/request_result.h"

namespace settings {
class IRemoteSettingsService;
}

namespace sweepstakes {

// Times that a test build can put in place of the partner's.
struct SweepStakeEmbeddedClientEventModel {
    bool Enabled = false;
    engine::DateTime LastChanceTime, StartTime, EndTime, AmoeCutoffTime;

    void Describe(engine::Fields& f);
};

struct TryGetPurchaseRestrictionsResponse {
    promo_play::RequestResult RequestResult{};
    int Limit = 0;
    engine::DateTime EndsAt;

    void Describe(engine::Fields& f);
};

// Answers that a test can put in place of the partner's; None forces nothing.
struct SweepStakesForcedEndPointResponses {
    bool Enabled = false;  // isn't read from data, so that no settings can force an answer
    promo_play::RequestResult RedemptionResult{}, TryGetUnauthenticatedEventResult{}, TryGetAuthenticatedEventResult{};
    promo_play::RequestResult TryStartPlayResult{}, TryGetEventCardStateResult{}, TryScratchResult{}, AmoePurchaseResult{};
    TryGetPurchaseRestrictionsResponse TryGetPurchaseRestrictionsResult;

    void Describe(engine::Fields& f);
};

// What a player must have reached to see the sweepstakes.
struct SweepStakesPrerequisites {
    framework::PrerequisiteCollection prerequisites;

    bool IsMet(const framework::PrerequisitePackage& parameters) const { return prerequisites.CheckPrerequisites(parameters); }
    void Describe(engine::Fields& f);
};

// The part of the settings that the backend can replace.
struct SweepStakesSettings {
    bool Enabled = false;
    bool ForceEnableCanadianMathQuestion = false;
    std::string TermsURL;
    sweepstakes::SweepStakeLocalNotificationSettings SweepStakeLocalNotificationSettings;
    SweepStakeFeatureReminderSettings FeatureReminderSettings;
};

// The settings that come with the app.
class SweepStakeSettings : public engine::Asset, public SweepStakesSettings {
public:
    static constexpr const char* k_path = "SweepStake/SweepStakeClientSettings";

    bool LoggedIn = false;  // for testers: the screens take the player for signed in
    SweepStakeEmbeddedClientEventModel EmbeddedClientEventModel;
    SweepStakesForcedEndPointResponses ForcedEndPointResponses;
    engine::List<std::string> AdditionalCanadianMathQuestionCountryCodes;
    SweepStakesPrerequisites Prerequisites;

    void Describe(engine::Fields& f) override;
};

// The settings in force: the app's own, until the backend sends some with a priority above 0. Of what those leave out, only the times of
// the notifications stay the app's own: they switch the sweepstakes off unless they say "Enabled".
class SweepStakesSettingsProvider : public engine::Living {
public:
    SweepStakesSettingsProvider(std::shared_ptr<SweepStakeSettings> bundled, settings::IRemoteSettingsService& remoteSettings);

    const SweepStakesSettings& Settings() const { return m_remote ? *m_remote : *m_bundled; }
    SweepStakeSettings& BundledSettings() const { return *m_bundled; }

    void UpdateSettingsFromRemote();
    engine::Listeners<const SweepStakesSettings&> SettingsRefreshed;

private:
    const std::shared_ptr<SweepStakeSettings> m_bundled;
    settings::IRemoteSettingsService& m_remoteSettings;
    std::optional<SweepStakesSettings> m_remote;
};

}  // namespace sweepstakes
