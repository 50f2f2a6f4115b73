#pragma once

#include "kit/foundation/json.h"

namespace promo_play {

// Reads an answer; none for one that can't be read, or holds no record. Why not is told to nobody: the reason may quote a token.
template <class T>
std::optional<T> TryDeserialise(std::string_view body) {
    try {
        if (engine::Trim(body).empty()) return std::nullopt;
        return foundation::Json::Deserialize<std::optional<T>>(engine::ParseForeignJson(body));
    } catch (const engine::DataError&) {
        return std::nullopt;
    }
}

}  // namespace promo_play
