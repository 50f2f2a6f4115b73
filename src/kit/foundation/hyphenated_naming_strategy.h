#pragma once

#include <string>
#include <string_view>

#include "engine/data/fields.h"

namespace foundation {

// Gives the members of the backend's messages their names: deviceId is sent as "device-id".
//
//     void LoginRequest::Describe(engine::Fields& f) {
//         HyphenatedNamingStrategy names(f);
//         names("deviceId", m_deviceId)("gameCode", m_gameCode);
//     }
class HyphenatedNamingStrategy : public engine::Fields {
public:
    explicit HyphenatedNamingStrategy(engine::Fields& fields) : m_fields(fields) {}

    // The name that is sent. The letters A to Y become a hyphen and the small letter, also the first one; Z stays, as the backend has it.
    static std::string ResolvePropertyName(std::string_view name);

protected:
    void Member(std::string_view name, void* member, const engine::DataType& type, engine::FieldStyle style) override;

private:
    engine::Fields& m_fields;
};

}  // namespace foundation
