#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/described.h"
#include "engine/data/value.h"

namespace foundation {
struct JsonSettings;
}

namespace settings {

// A list in a model's JSON, and the member by which each of its entries is known. That may stand further inside: "Profile.Name".
struct EntryList {
    std::string_view member, id;

    const engine::Value* IdOf(const engine::Value& entry) const;
};

// Base of the settings that can be changed from afar, one class for each feature. A model is a value: what its members are
// initialised with are its defaults, and consumers get copies.
class GameSettingsDataModel : public engine::Described {
public:
    enum class Source { None, Embedded, Remote };

    std::string TypeAndVersion = "INVALID_VALUE";
    float Priority = -1;  // below 0 it holds no valid data
    Source DataSource = Source::None;
    engine::Value Stated;  // the JSON that it was read from

    bool IsValid() const { return TypeAndVersion == GetTargetTypeAndVersion() && Priority >= 0; }
    // The type and version that the JSON must state to be read as this class, such as "kq.lives-settings-model.v1".
    virtual std::string_view GetTargetTypeAndVersion() const = 0;

    // How the model's JSON is read, and what is worked out when it has been.
    virtual foundation::JsonSettings GetSerializationSettings() const;
    virtual void OnPostDeserialisation() {}
    // The model's lists whose entries don't need each other, so that an entry that can't be read costs only itself.
    virtual std::vector<EntryList> IndependentEntries() const { return {}; }
    void Read(engine::Value json);

    void Describe(engine::Fields& f) override;
};

// For the checks of settings records: throws an engine::DataError that names the member.
void Require(bool isRight, const char* member);

}  // namespace settings
