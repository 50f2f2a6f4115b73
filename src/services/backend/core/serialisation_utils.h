#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "kit/foundation/json.h"

namespace backend {

template <class T>
struct DeserialisationResult {
    T Data{};
    std::optional<std::string> Exception;

    bool HasException() const { return Exception.has_value(); }
};

class SerialisationUtils {
public:
    // Reads JSON from outside, which may be anything.
    template <class T>
    static DeserialisationResult<T> TryDeserialize(std::string_view json) {
        try {
            return {.Data = foundation::Json::Deserialize<T>(json)};
        } catch (const engine::DataError& error) {
            return {.Exception = error.what()};
        }
    }
};

}  // namespace backend
