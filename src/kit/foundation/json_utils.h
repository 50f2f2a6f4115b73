#pragma once

#include "engine/base/log.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"

namespace foundation {

// The framework's way to JSON: as Json, but a value that can't be written is reported to the log.
class JsonUtils {
public:
    template <class T>
    static std::string ConvertToString(const T& data, bool isPretty = false) {
        return ConvertToString(data, JsonSettings(), isPretty);
    }
    template <class T>
    static std::string ConvertToString(const T& data, const JsonSettings& settings, bool isPretty = false) {
        try {
            return Json::Serialize(data, isPretty, settings);
        } catch (...) {
            LogUtils::ErrorLog(engine::CurrentErrorText());
        }
    }

    template <class T>
    static T Deserialise(std::string_view text) {
        return Json::Deserialize<T>(text);
    }
    static std::unique_ptr<engine::Described> DeserializeObject(const std::type_info& type, std::string_view text) {
        return Json::Deserialize(text, type);
    }

    // Fills an object from a text or a parsed value.
    template <class From, class T>
    static void Populate(const From& from, T& target, const JsonSettings& settings = {}) {
        Json::Populate(from, target, settings);
    }
};

}  // namespace foundation
