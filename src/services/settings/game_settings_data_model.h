#pragma once

#include <string>
#include <string_view>

#include "engine/data/described.h"

namespace settings {

// Base of the settings that can be changed from afar, one class for each feature.
class GameSettingsDataModel : public engine::Described {
public:
    enum class Source { None, Embedded, Remote };

    std::string TypeAndVersion = "INVALID_VALUE";
    float Priority = -1;  // below 0 it holds no valid data
    Source DataSource = Source::None;

    bool IsValid() const { return TypeAndVersion == GetTargetTypeAndVersion() && Priority >= 0; }
    // What the data must call itself to be read as this class.
    virtual std::string_view GetTargetTypeAndVersion() const = 0;

    void Describe(engine::Fields& f) override;
};

}  // namespace settings
