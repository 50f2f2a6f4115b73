#pragma once

#include "services/settings/game_settings_data_model.h"

namespace sweepstakes {

// When the player is reminded of a promotion's end, in seconds from its cut-off and from the start of its time of grace.
struct SweepStakeLocalNotificationSettings {
    int EndNotificationOffsetSeconds = 0;
    int GraceOneNotificationOffsetSeconds = 0;
    int GraceTwoNotificationOffsetSeconds = 0;
    int GraceOneNudgeNotificationOffsetSeconds = 0;  // before the cut-off

    void Describe(engine::Fields& f);
};

// How often a popup may remind the player that there are sweepstakes.
struct SweepStakeFeatureReminderSettings {
    int MaximumOccurancesPerDay = 3;
    int MaximumOccurancesPerSession = 1;

    void Describe(engine::Fields& f);
};

class RemotePromotionalPlaySettings : public settings::GameSettingsDataModel {
public:
    std::string TermsURL;
    bool Enabled = false;
    sweepstakes::SweepStakeLocalNotificationSettings SweepStakeLocalNotificationSettings;
    SweepStakeFeatureReminderSettings FeatureReminderSettings;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.gmc-promotional-play-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace sweepstakes
