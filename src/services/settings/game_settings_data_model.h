#pragma once

#include <string>
#include <string_view>

#include "engine/data/described.h"
#include "engine/data/value.h"

namespace foundation {
struct JsonSettings;
}

namespace settings {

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
    // What the data must call itself to be read as this class.
    virtual std::string_view GetTargetTypeAndVersion() const = 0;

    // How the model's JSON is read, and what is worked out when it has been.
    virtual foundation::JsonSettings GetSerializationSettings() const;
    virtual void OnPostDeserialisation() {}
    void Read(engine::Value json);

    void Describe(engine::Fields& f) override;
};

// For the checks of settings records: throws an engine::DataError that names the member.
void Require(bool isRight, const char* member);

}  // namespace settings
