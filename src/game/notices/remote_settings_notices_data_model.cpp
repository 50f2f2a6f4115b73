/*
 * Describes the fields of the remotely set notices for reading and finds a notice by its id.
 */
#include "game/notices/remote_settings_notices_data_model.h"

#include "engine/data/fields.h"

namespace notices {

void RemoteSettingsNoticeData::Describe(engine::Fields& f) { f("ID", ID)("ContentString", ContentString)("Prerequisites", Prerequisites); }

// Empty if no notice has the id; of duplicates the first counts. The result points into Notices,
// so it mustn't outlive a change of that list.
engine::Maybe<const RemoteSettingsNoticeData> RemoteSettingsNoticesDataModel::GetNoticeWithID(std::string_view id) const {
    const auto found = std::find_if(Notices.begin(), Notices.end(), [&](const auto& notice) { return notice.ID == id; });
    return found == Notices.end() ? nullptr : &*found;
}

void RemoteSettingsNoticesDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("Notices", Notices);
}

}  // namespace notices
