#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/log.h"

namespace engine {

// Data that does not fit what it is read into, or text that is not JSON.
class DataError : public Error {
public:
    using Error::Error;
    DataError(const std::string& place, const std::string& problem) : Error(place + ": " + problem), m_hasPlace(true) {}

    bool HasPlace() const { return m_hasPlace; }

private:
    bool m_hasPlace = false;
};

// Text that is not JSON; whatever else is wrong with data is a plain DataError.
class SyntaxError : public DataError {
public:
    using DataError::DataError;
};

// One JSON value. Objects keep the order of their members.
class Value {
public:
    struct Member;
    using Array = std::vector<Value>;
    using Object = std::vector<Member>;

    // The constructors and assignments are defined in the source file: nearly every file of the game would compile them again
    // otherwise.
    Value();
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    Value(std::nullptr_t);
    Value(bool flag);
    template <std::integral Int>
    Value(Int number) : Value(Whole{static_cast<std::int64_t>(number)}) {}
    Value(double number);
    Value(std::string text);
    Value(std::string_view text);
    Value(const char* text);
    Value(Array items);
    Value(Object members);

    bool IsNull() const { return std::holds_alternative<std::monostate>(m_data); }
    bool IsBool() const { return std::holds_alternative<bool>(m_data); }
    bool IsInteger() const { return std::holds_alternative<std::int64_t>(m_data); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(m_data); }
    bool IsText() const { return std::holds_alternative<std::string>(m_data); }
    bool IsArray() const { return std::holds_alternative<Array>(m_data); }
    bool IsObject() const { return std::holds_alternative<Object>(m_data); }

    // The value as one kind; each throws a DataError when it is of another. Whole numbers are numbers too, and a number without a fraction
    // is an integer.
    bool AsBool() const;
    std::int64_t AsInteger() const;
    double AsNumber() const;
    const std::string& AsText() const;
    const Array& AsArray() const;
    const Object& AsObject() const;
    Array& AsArray() { return const_cast<Array&>(std::as_const(*this).AsArray()); }
    Object& AsObject() { return const_cast<Object&>(std::as_const(*this).AsObject()); }

    // The member of that name; none when this is no object or has no such member.
    const Value* Find(std::string_view name) const;
    // Adds or replaces a member; a null value becomes an object first.
    void Set(std::string_view name, Value value);

    bool operator==(const Value& other) const;

private:
    struct Whole {
        std::int64_t number;
    };
    explicit Value(Whole whole);

    std::variant<std::monostate, bool, std::int64_t, double, std::string, Array, Object> m_data;
};

struct Value::Member {
    std::string name;
    Value value;

    bool operator==(const Member& other) const { return name == other.name && value == other.value; }
};

// Reads JSON, in which comments are allowed. A SyntaxError names line and column.
Value ParseJson(std::string_view text);
// Reads JSON that other people's programs have written. Half an emoji, with which a cut name may end, is left out, and so is what
// is nested too deeply, and a number that is too large: a backend passes on to all what one player's program has sent.
Value ParseForeignJson(std::string_view text);

// Writes JSON on one line, or indented.
std::string WriteJson(const Value& value, bool indented = false);

}  // namespace engine
