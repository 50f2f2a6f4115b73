#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/data/data_type.h"

namespace foundation {

// How a caller wants JSON to differ from the usual.
struct JsonSettings {
    engine::FieldStyle style = engine::FieldStyle::Plain;  // added to the style of every member
    bool failOnUnknownMembers = false;
};

// All JSON passes through here. Types say in their Describe function how they are written; a member that the text
// lacks keeps its value unless it is required, one that the type lacks is skipped. Names count in any letter case where
// the exact one is missing. Bad text throws an engine::SyntaxError, text that does not fit an engine::DataError.
class Json {
public:
    template <class T>
    static std::string Serialize(const T& value, bool formatted = false, const JsonSettings& settings = {}) {
        return Write(engine::TypeOf<T>(), &value, formatted, settings);
    }

    template <class T>
    static T Deserialize(std::string_view text, const JsonSettings& settings = {}) {
        return Deserialize<T>(engine::ParseJson(text), settings);
    }
    // takes a parsed value only: a text would convert to one without being parsed
    template <class T, std::same_as<engine::Value> Object>
    static T Deserialize(const Object& object, const JsonSettings& settings = {}) {
        T value{};
        Read(engine::TypeOf<T>(), &value, object, settings);
        return value;
    }
    // Reads a T; none for a blank text and for "null", which are readable but hold no record.
    template <class T>
    static std::optional<T> DeserializeOrNone(std::string_view text, const JsonSettings& settings = {}) {
        if (engine::Trim(text).empty()) return std::nullopt;
        return Deserialize<std::optional<T>>(text, settings);
    }
    // Reads a new object of a registered type.
    static std::unique_ptr<engine::Described> Deserialize(std::string_view text, const std::type_info& type,
                                                          const JsonSettings& settings = {});

    // Fills an existing object.
    template <class T>
    static void Populate(std::string_view text, T& target, const JsonSettings& settings = {}) {
        Populate(engine::ParseJson(text), target, settings);
    }
    template <std::same_as<engine::Value> Object, class T>
    static void Populate(const Object& object, T& target, const JsonSettings& settings = {}) {
        Read(engine::TypeOf<T>(), &target, object, settings);
    }

private:
    static std::string Write(const engine::DataType& type, const void* source, bool formatted, const JsonSettings& settings);
    static void Read(const engine::DataType& type, void* target, const engine::Value& from, const JsonSettings& settings);
};

}  // namespace foundation
