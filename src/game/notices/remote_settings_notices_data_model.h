#pragma once

#include "kit/framework/conditions/prerequisite.h"
#include "services/settings/game_settings_data_model.h"

namespace notices {

struct RemoteSettingsNoticeData {
    std::string ID;
    std::string ContentString;  // the notice as a line of text
    framework::PrerequisiteCollection Prerequisites;

    void Describe(engine::Fields& f);
};

// Messages for all players who meet their conditions.
class RemoteSettingsNoticesDataModel : public settings::GameSettingsDataModel {
public:
    engine::List<RemoteSettingsNoticeData> Notices;

    engine::Maybe<const RemoteSettingsNoticeData> GetNoticeWithID(std::string_view id) const;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.remote-settings-notices-data-model.v1"; }
    std::vector<settings::EntryList> IndependentEntries() const override { return {{"Notices", "ID"}}; }
    void Describe(engine::Fields& f) override;
};

}  // namespace notices
