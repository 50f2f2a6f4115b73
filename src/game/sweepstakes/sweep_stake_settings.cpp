/*
 * Names the keys under which the sweepstakes settings are described to the data system, and
 * decides which settings are in force. Once the provider has subscribed to the remote service, an
 * update runs UpdateSettingsFromRemote, which keeps, replaces or drops the remote copy. Unless it
 * keeps the copy untouched, it then raises SettingsRefreshed with whatever Settings() now returns.
 * The bundled settings are only read here, so they remain available to fall back on.
 */
#include "game/sweepstakes/sweep_stake_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "services/settings/remote_settings_service.h"

namespace sweepstakes {

static const engine::Registered<SweepStakeSettings> s_sweepStakeSettings;

void SweepStakeEmbeddedClientEventModel::Describe(engine::Fields& f) {
    f("Enabled", Enabled)("LastChanceTime", LastChanceTime)("StartTime", StartTime)("EndTime", EndTime)("AmoeCutoffTime", AmoeCutoffTime);
}

void TryGetPurchaseRestrictionsResponse::Describe(engine::Fields& f) {
    f("RequestResult", RequestResult)("Limit", Limit)("EndsAt", EndsAt);
}

void SweepStakesForcedEndPointResponses::Describe(engine::Fields& f) {
    f("RedemptionResult", RedemptionResult)("TryGetUnauthenticatedEventResult", TryGetUnauthenticatedEventResult);
    f("TryGetAuthenticatedEventResult", TryGetAuthenticatedEventResult)("TryStartPlayResult", TryStartPlayResult);
    f("TryGetEventCardStateResult", TryGetEventCardStateResult)("TryScratchResult", TryScratchResult);
    f("AmoePurchaseResult", AmoePurchaseResult)("TryGetPurchaseRestrictionsResult", TryGetPurchaseRestrictionsResult);
}

// The key differs from the member's name, so renaming either must leave this text as the data has
// it.
void SweepStakesPrerequisites::Describe(engine::Fields& f) { f("m_prerequisites", prerequisites); }

void SweepStakeSettings::Describe(engine::Fields& f) {
    f("Enabled", Enabled)("LoggedIn", LoggedIn)("ForceEnableCanadianMathQuestion", ForceEnableCanadianMathQuestion);
    f("FeatureReminderSettings", FeatureReminderSettings)("EmbeddedClientEventModel", EmbeddedClientEventModel);
    f("ForcedEndPointResponses", ForcedEndPointResponses)("TermsURL", TermsURL);
    f("AdditionalCanadianMathQuestionCountryCodes", AdditionalCanadianMathQuestionCountryCodes);
    f("SweepStakeLocalNotificationSettings", SweepStakeLocalNotificationSettings)("Prerequisites", Prerequisites);
}

SweepStakesSettingsProvider::SweepStakesSettingsProvider(std::shared_ptr<SweepStakeSettings> bundled,
                                                         settings::IRemoteSettingsService& remoteSettings)
    : m_bundled(std::move(bundled)), m_remoteSettings(remoteSettings) {
    remoteSettings.OnRemoteSettingsUpdated.Add(this, &SweepStakesSettingsProvider::UpdateSettingsFromRemote);
}

void SweepStakesSettingsProvider::UpdateSettingsFromRemote() {
    auto model = m_remoteSettings.TryGetDataModelCopy<RemotePromotionalPlaySettings>();
    const bool isSent = model && model->Priority > 0;
    // With the same player, a missing model or a priority of 0 changes nothing: settings sent
    // earlier with priority 5 stay in force and no listener is called. After a change of player
    // they are dropped, and the bundled ones return.
    if (!isSent && !m_remoteSettings.HasPlayerChanged()) return;
    m_remote.reset();
    if (isSent) {
        // the bundled settings stand in for what the studio leaves out
        model->SweepStakeLocalNotificationSettings = m_bundled->SweepStakeLocalNotificationSettings;
        // Must follow the assignment above, so that stated values land on top of the app's own;
        // the other order would overwrite them.
        model->Read(std::move(model->Stated));
        // The values go by position, so they must keep the order of the struct's members; swapping
        // the two bools would still compile.
        m_remote = SweepStakesSettings{model->Enabled, m_bundled->ForceEnableCanadianMathQuestion, model->TermsURL,
                                       model->SweepStakeLocalNotificationSettings, model->FeatureReminderSettings};
    }
    // Listeners get a reference that may point into m_remote, which the next update can reset;
    // whoever needs the values longer must copy them.
    SettingsRefreshed.Raise(Settings());
}

}  // namespace sweepstakes
