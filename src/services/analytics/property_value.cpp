/*
 * Keeps a value in a variant under its exact type and writes it as text or as JSON. Each form has
 * a visitor with an overload for the types that need special care and a template for the rest. The
 * text of counts and maps is made from their JSON, so the two forms can't drift apart there. Maps
 * hold properties, whose values are visited in turn, so the conversion to JSON is recursive.
 */
#include "services/analytics/property_value.h"

#include <cmath>
#include <fmt/format.h>

#include "engine/data/value.h"

namespace analytics {

using engine::Value;

PropertyValue::PropertyValue() = default;
PropertyValue::PropertyValue(bool flag) : m_data(flag) {}
PropertyValue::PropertyValue(int number) : m_data(number) {}
PropertyValue::PropertyValue(unsigned number) : m_data(number) {}
PropertyValue::PropertyValue(std::int64_t number) : m_data(number) {}
PropertyValue::PropertyValue(float number) : m_data(number) {}
PropertyValue::PropertyValue(double number) : m_data(number) {}
PropertyValue::PropertyValue(Decimal number) : m_data(number) {}
PropertyValue::PropertyValue(std::string text) : m_data(std::move(text)) {}
// Without this overload a literal would become a bool, because C++ prefers the conversion from
// pointer to bool over the one to std::string. The pointer must not be null, as std::string is
// built from it.
PropertyValue::PropertyValue(const char* text) : m_data(std::string(text)) {}
PropertyValue::PropertyValue(std::optional<std::string> text) {
    // A missing text leaves the variant at std::monostate, which is no value at all. An empty text
    // is still a value, of type std::string.
    if (text) m_data = std::move(*text);
}
PropertyValue::PropertyValue(EnumMember member) : m_data(std::move(member)) {}
PropertyValue::PropertyValue(engine::DateTime time) : m_data(time) {}
PropertyValue::PropertyValue(engine::TimeSpan span) : m_data(span) {}
PropertyValue::PropertyValue(Texts texts) : m_data(std::move(texts)) {}
PropertyValue::PropertyValue(Counts counts) : m_data(std::move(counts)) {}
PropertyValue::PropertyValue(Maps maps) : m_data(std::move(maps)) {}

PropertyValue::PropertyValue(const PropertyValue&) = default;
// Being noexcept, the move lets a std::vector shift its values when it grows, where it would
// otherwise copy them.
PropertyValue::PropertyValue(PropertyValue&&) noexcept = default;
PropertyValue& PropertyValue::operator=(const PropertyValue&) = default;
PropertyValue& PropertyValue::operator=(PropertyValue&&) noexcept = default;
PropertyValue::~PropertyValue() = default;

namespace {

// Carries the whole value besides the visited part, because the overloads for counts and maps call
// its ToJson(). It is a reference, good for the length of the visit.
struct TextOfProperty {
    const PropertyValue& whole;

    std::string operator()(std::monostate) const { return {}; }
    std::string operator()(bool flag) const { return flag ? "True" : "False"; }
    std::string operator()(PropertyValue::Decimal number) const { return fmt::to_string(number.value); }
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(const PropertyValue::EnumMember& member) const { return member.name; }
    std::string operator()(engine::DateTime time) const { return time.ToText(); }
    std::string operator()(engine::TimeSpan span) const { return span.ToText(); }
    std::string operator()(const PropertyValue::Texts& texts) const {
        Value::Array items;
        // A missing entry becomes an empty text here, but null in JsonOfProperty: "a" and a
        // missing one give ["a",""] as text and ["a",null] as JSON.
        for (const auto& text : texts) items.push_back(text.value_or(""));
        return engine::WriteJson(std::move(items));
    }
    std::string operator()(const PropertyValue::Counts&) const { return engine::WriteJson(whole.ToJson()); }
    std::string operator()(const PropertyValue::Maps&) const { return engine::WriteJson(whole.ToJson()); }
    // Takes the types without an overload of their own: int, unsigned, std::int64_t, float and
    // double. The digits are the fewest that read back as the same number, so the float 0.1 gives
    // "0.1". Infinity and NaN come out as words, where the JSON has null.
    template <class Number>
    std::string operator()(Number number) const {
        return fmt::to_string(number);
    }
};

struct JsonOfProperty {
    Value operator()(std::monostate) const { return {}; }
    // Writes a float with its own digits, as 0.1, and not with those of a double, as 0.10000000149.
    Value operator()(float number) const {
        return std::isfinite(number) ? Value(std::strtod(fmt::to_string(number).c_str(), nullptr)) : Value();
    }
    // JSON has no notation for infinity or NaN, hence the check.
    Value operator()(double number) const { return std::isfinite(number) ? Value(number) : Value(); }
    // Goes through the overload for double, and so gets the same check for finite numbers.
    Value operator()(PropertyValue::Decimal number) const { return (*this)(number.value); }
    Value operator()(const PropertyValue::EnumMember& member) const { return member.name; }
    Value operator()(engine::DateTime time) const { return time.ToText(); }
    Value operator()(engine::TimeSpan span) const { return span.ToText(); }
    Value operator()(const PropertyValue::Texts& texts) const {
        Value::Array items;
        for (const auto& text : texts) items.push_back(text ? Value(*text) : Value());
        return items;
    }
    Value operator()(const PropertyValue::Counts& counts) const {
        Value::Object members;
        for (const auto& [name, count] : counts) members.push_back({name, count});
        return members;
    }
    Value operator()(const PropertyValue::Maps& maps) const {
        Value::Array items;
        // Calls the free function at the end of the file, which visits each value of the map
        // again. Maps within maps are thus converted to any depth.
        for (const Properties& map : maps) items.push_back(ToJson(map));
        return items;
    }
    // Takes bool, int, unsigned, std::int64_t and std::string, which Value accepts directly. A
    // type newly added to the variant lands here too if Value can be made from it, and otherwise
    // fails to compile until it has an overload.
    template <class Plain>
    Value operator()(const Plain& value) const {
        return value;
    }
};

}  // namespace

std::string PropertyValue::ToText() const { return std::visit(TextOfProperty{*this}, m_data); }

Value PropertyValue::ToJson() const { return std::visit(JsonOfProperty(), m_data); }

Value ToJson(const Properties& properties) {
    Value::Object members;
    members.reserve(properties.size());
    // The members follow the order of the properties, and a property without a value stays in the
    // object as null.
    for (const auto& [name, value] : properties) members.push_back({name, value.ToJson()});
    return members;
}

}  // namespace analytics
