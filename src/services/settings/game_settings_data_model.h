#pragma once

#include <string>
#include <string_view>

#include "engine/data/described.h"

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

    bool IsValid() const { return TypeAndVersion == GetTargetTypeAndVersion() && Priority >= 0; }
    // What the data must call itself to be read as this class.
    virtual std::string_view GetTargetTypeAndVersion() const = 0;

    // How the model's JSON is read, and what is worked out when it has been.
    virtual foundation::JsonSettings GetSerializationSettings() const;
    virtual void OnPostDeserialisation() {}

    void Describe(engine::Fields& f) override;
};

}  // namespace settings
