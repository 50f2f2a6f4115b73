/*
 * Reads a tester's typed text into attack and defend payloads, and lists the members of all three
 * payload kinds for serialization. Text that is no number doesn't fail: it gives a damage of 0 or
 * a power of -1.
 */
#include "services/multiplayer/debug/test_payloads.h"

#include <charconv>
#include <fmt/core.h>

#include "engine/base/text.h"
#include "engine/data/fields.h"

namespace multiplayer {

AttackData AttackData::CreateFromString(const std::string& text) { return {engine::ParseInt(engine::Trim(text)).value_or(0)}; }

std::string AttackData::ToString() const { return fmt::format("AttackData - damage: {}", damage); }

void AttackData::Describe(engine::Fields& f) { f("damage", damage); }

DefendData DefendData::CreateFromString(const std::string& text) {
    const std::string_view number = engine::Trim(text);
    float power = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), power);
    // The whole text has to be the number: "2.5" gives 2.5, while "2.5x" stops at the x and gives
    // -1, as does empty text.
    if (error != std::errc() || end != number.data() + number.size()) power = -1;
    return {fmt::format("Defending-{}", power), power};
}

std::string DefendData::ToString() const { return fmt::format("DefendData - Message: {}, Power: {}", Message, Power); }

void DefendData::Describe(engine::Fields& f) { f("Message", Message)("Power", Power); }

void AllianceData::Describe(engine::Fields& f) { f("Message", Message); }

}  // namespace multiplayer
