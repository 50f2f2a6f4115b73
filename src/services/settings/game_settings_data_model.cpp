/*
 * Fills a settings model from JSON and finds the member by which a list entry is known.
 */
#include "services/settings/game_settings_data_model.h"

#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace settings {

const engine::Value* EntryList::IdOf(const engine::Value& entry) const {
    const engine::Value* found = &entry;
    // With the id "Profile.Name" this steps from the entry to Profile, then to Name. After a
    // missing step the rest stays null.
    for (const auto& name : engine::Split(id, '.')) found = found ? found->Find(name) : nullptr;
    return found;
}

foundation::JsonSettings GameSettingsDataModel::GetSerializationSettings() const { return {}; }

void GameSettingsDataModel::Read(engine::Value json) {
    Stated = std::move(json);
    // When this throws, Stated already holds the new JSON and the hook hasn't run, so a half-read
    // model should be dropped.
    foundation::Json::Populate(Stated, *this, GetSerializationSettings());
    OnPostDeserialisation();
}

void Require(bool isRight, const char* member) {
    if (!isRight) throw engine::DataError(member, "the game can't be played by this value");
}

void GameSettingsDataModel::Describe(engine::Fields& f) {
    f("TypeAndVersion", TypeAndVersion)("Priority", Priority)("DataSource", DataSource);
}

}  // namespace settings
