/*
 * Does the untemplated work of Json: it writes through a type's description, reads into an
 * existing object and creates a registered type from its type_info. Reading goes through a
 * SettingsReader, which turns the settings into the reader's behaviour.
 */
#include "kit/foundation/json.h"

#include <fmt/core.h>

#include "engine/data/type_registry.h"

namespace foundation {

namespace {

class SettingsReader : public engine::DataReader {
public:
    explicit SettingsReader(const JsonSettings& settings) : m_settings(settings) {}

    void OnUnknownMember(std::string_view name, const std::vector<std::string_view>&) override {
        if (m_settings.failOnUnknownMembers) Fail(fmt::format("there is no member \"{}\"", name));
    }
    bool IgnoresCase() const override { return true; }

private:
    const JsonSettings& m_settings;
};

}  // namespace

std::string Json::Write(const engine::DataType& type, const void* source, bool formatted, const JsonSettings& settings) {
    return engine::WriteJson(type.Write(source, engine::Throughout(settings.style)), formatted);
}

void Json::Read(const engine::DataType& type, void* target, const engine::Value& from, const JsonSettings& settings) {
    SettingsReader reader(settings);
    try {
        type.Read(target, from, reader);
    } catch (const engine::DataError& error) {
        const std::string place = reader.TakeFailedPlace();
        // An error that already names its place, or one for which the reader knows no place, goes
        // on unchanged; otherwise a new error joins the place and the message.
        if (error.HasPlace() || place.empty()) throw;
        throw engine::DataError(place, error.what());
    }
}

std::unique_ptr<engine::Described> Json::Deserialize(std::string_view text, const std::type_info& type, const JsonSettings& settings) {
    const engine::TypeEntry* entry = engine::TypeRegistry::Find(type);
    if (!entry) throw engine::Error(fmt::format("The type {} is not registered", type.name()));
    std::unique_ptr<engine::Described> made = entry->create();
    // The unique_ptr already owns the object, so it is freed when the text is bad and Populate
    // throws.
    Populate(text, *made, settings);
    return made;
}

}  // namespace foundation
