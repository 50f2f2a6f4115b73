/*
 * Reads the named values that conditions are tested against and converts them on the way out. Set
 * stores enumerations, integers and flags as std::int64_t and floating-point numbers as double, so
 * the getters try those types first, then text, then a live value. An absent key gives none, while
 * a value that fits no branch throws.
 */
#include "kit/framework/conditions/prerequisite_package.h"

#include <charconv>

#include "engine/base/enum_names.h"
#include "engine/base/numbers.h"

namespace framework {

namespace {

[[noreturn]] void ThrowNotConvertible(std::string_view key) {
    throw engine::Error("The value \"" + std::string(key) + "\" of the prerequisites does not convert");
}

std::shared_ptr<const ILiveValue> LiveValue(const std::any& value) {
    // any_cast wants the exact type: a shared_ptr to a subclass of ILiveValue is not recognised
    // here.
    const auto* live = std::any_cast<std::shared_ptr<const ILiveValue>>(&value);
    return live ? *live : nullptr;
}

// Rounds halves to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. A number beyond the range
// of int cannot equal the converted one and therefore throws.
int Checked(double number, std::string_view key) {
    const double rounded = engine::RoundHalfEven(number);
    const int whole = engine::ToInt(rounded);
    if (whole != rounded) ThrowNotConvertible(key);
    return whole;
}

}  // namespace

std::optional<int> PrerequisitePackage::GetInt(std::string_view key) const {
    const std::any* value = m_values.Find(key);
    if (!value) return std::nullopt;
    if (const auto* whole = std::any_cast<std::int64_t>(value)) return Checked(static_cast<double>(*whole), key);
    if (const auto* number = std::any_cast<double>(value)) return Checked(*number, key);
    if (const auto* text = std::any_cast<std::string>(value)) {
        int whole = 0;
        const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), whole);
        // The whole text has to be a number that fits an int: "12" gives 12, but "12a", " 12" and
        // an empty text go on to the throw.
        if (error == std::errc() && end == text->data() + text->size()) return whole;
    }
    if (const auto live = LiveValue(*value); live && live->ToInt()) return live->ToInt();
    ThrowNotConvertible(key);
}

std::optional<bool> PrerequisitePackage::GetBool(std::string_view key) const {
    const std::any* value = m_values.Find(key);
    if (!value) return std::nullopt;
    if (const auto* whole = std::any_cast<std::int64_t>(value)) return *whole != 0;
    // Tested without rounding: 0.4 is true here, although GetInt reads it as 0.
    if (const auto* number = std::any_cast<double>(value)) return *number != 0;
    if (const auto* text = std::any_cast<std::string>(value)) {
        if (engine::IsSameIgnoringCase(*text, "true")) return true;
        if (engine::IsSameIgnoringCase(*text, "false")) return false;
    }
    if (const auto live = LiveValue(*value); live && live->ToBool()) return live->ToBool();
    ThrowNotConvertible(key);
}

std::optional<std::string> PrerequisitePackage::GetText(std::string_view key) const {
    const std::any* value = m_values.Find(key);
    if (!value) return std::nullopt;
    if (const auto* text = std::any_cast<std::string>(value)) return *text;
    ThrowNotConvertible(key);
}

}  // namespace framework
