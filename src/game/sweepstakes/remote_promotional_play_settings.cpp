/*
 * Binds the fields of the remote settings to the keys they are stored under, where the two nested
 * groups bring a Describe of their own.
 */
#include "game/sweepstakes/remote_promotional_play_settings.h"

#include "engine/data/fields.h"

namespace sweepstakes {

void SweepStakeLocalNotificationSettings::Describe(engine::Fields& f) {
    f("EndNotificationOffsetSeconds", EndNotificationOffsetSeconds)("GraceOneNotificationOffsetSeconds", GraceOneNotificationOffsetSeconds);
    f("GraceTwoNotificationOffsetSeconds", GraceTwoNotificationOffsetSeconds);
    f("GraceOneNudgeNotificationOffsetSeconds", GraceOneNudgeNotificationOffsetSeconds);
}

// The keys repeat the members' spelling, so correcting it in a string would change the key that is
// looked up.
void SweepStakeFeatureReminderSettings::Describe(engine::Fields& f) {
    f("MaximumOccurancesPerDay", MaximumOccurancesPerDay)("MaximumOccurancesPerSession", MaximumOccurancesPerSession);
}

void RemotePromotionalPlaySettings::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("TermsURL", TermsURL)("Enabled", Enabled)("SweepStakeLocalNotificationSettings", SweepStakeLocalNotificationSettings);
    // Unlike its neighbours, this key differs from the member's name.
    f("SweepStakeFeatureReminderSettings", FeatureReminderSettings);
}

}  // namespace sweepstakes
