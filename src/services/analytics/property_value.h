#pragma once

#include <optional>
#include <variant>

#include "engine/base/date_time.h"
#include "engine/base/enum_names.h"
#include "engine/base/ordered.h"

namespace engine {
class Value;
}

namespace analytics {

class PropertyValue;

// The parameters of an event, or what is known of the player.
using Properties = engine::OrderedMap<std::string, PropertyValue>;

// The value of an event's parameter, or of a property of the player. It keeps its exact type, because providers treat even the kinds of
// number differently.
class PropertyValue {
public:
    // A price, as the store tells it.
    struct Decimal {
        double value;
    };
    struct EnumMember {
        std::string name;
    };
    using Texts = std::vector<std::optional<std::string>>;
    using Counts = engine::OrderedMap<std::string, int>;
    using Maps = std::vector<Properties>;

    // Without an argument there is no value.
    PropertyValue();
    PropertyValue(bool flag);
    PropertyValue(int number);
    PropertyValue(unsigned number);
    PropertyValue(std::int64_t number);
    PropertyValue(float number);
    PropertyValue(double number);
    PropertyValue(Decimal number);
    PropertyValue(std::string text);
    PropertyValue(const char* text);
    PropertyValue(std::optional<std::string> text);
    PropertyValue(EnumMember member);
    template <class E>
        requires std::is_enum_v<E>
    PropertyValue(E member) : PropertyValue(EnumMember{engine::EnumName(member)}) {}
    PropertyValue(engine::DateTime time);
    PropertyValue(engine::TimeSpan span);
    PropertyValue(Texts texts);
    PropertyValue(Counts counts);
    PropertyValue(Maps maps);

    PropertyValue(const PropertyValue& other);
    PropertyValue(PropertyValue&& other) noexcept;
    PropertyValue& operator=(const PropertyValue& other);
    PropertyValue& operator=(PropertyValue&& other) noexcept;
    ~PropertyValue();

    // The value as that type; none when it is of another one.
    template <class T>
    const T* As() const {
        return std::get_if<T>(&m_data);
    }

    // The value as text: "7", "True", ["a","b"], {"a":1}; empty for no value.
    std::string ToText() const;
    // The value as JSON. A number that isn't finite becomes null.
    engine::Value ToJson() const;

private:
    std::variant<std::monostate, bool, int, unsigned, std::int64_t, float, double, Decimal, std::string, EnumMember, engine::DateTime,
                 engine::TimeSpan, Texts, Counts, Maps>
        m_data;
};

engine::Value ToJson(const Properties& properties);

}  // namespace analytics
