#pragma once

#include <fmt/core.h>

#include "kit/foundation/json.h"
#include "services/promo_play/redeemable_sets.h"
#include "services/promo_play/request_result.h"

// How the promotional play's answers are shown to testers: each on one line.
namespace qa {

inline std::string TextOf(const std::string& value) { return value; }
inline std::string TextOf(int value) { return std::to_string(value); }
inline std::string TextOf(const promo_play::EventRedeemableSets& sets) { return sets.ToText(); }
template <class Record>
std::string TextOf(const Record& record) {
    return foundation::Json::Serialize(record);
}
template <class Value>
std::string TextOf(const std::optional<Value>& value) {
    return value ? TextOf(*value) : "";
}

template <class Item>
std::string TextOf(const std::optional<engine::List<Item>>& list) {
    return list ? TextOf(*list) : "null";
}

// The answer as text: "(Success, 5)".
template <class Value>
std::string TextOf(const promo_play::Answer<Value>& answer) {
    return fmt::format("({}, {})", engine::EnumName(answer.result), TextOf(answer.value));
}

}  // namespace qa
