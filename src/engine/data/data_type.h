#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/list.h"
#include "engine/base/numbers.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/data/described.h"
#include "engine/data/reader.h"
#include "engine/data/type_registry.h"
#include "engine/data/value.h"

namespace engine {

struct Colour;
struct DateTime;
struct TimeSpan;

// How one member is written, and whether data may lack it. Reading takes every form.
enum class FieldStyle : unsigned {
    Plain = 0,
    OmitNull = 1,         // left out when it has no value
    OmitDefault = 2,      // left out when it has no value, is false or 0
    ByName = 4,           // enumerations by name instead of number
    Required = 8,         // data without it or with null is a DataError; so is writing it without a value
    RequiredOrNull = 16,  // data without it is a DataError, null is none
};
constexpr FieldStyle operator|(FieldStyle a, FieldStyle b) {
    return static_cast<FieldStyle>(static_cast<unsigned>(a) | static_cast<unsigned>(b));
}
constexpr bool Has(FieldStyle all, FieldStyle one) { return (static_cast<unsigned>(all) & static_cast<unsigned>(one)) != 0; }

// Makes a style hold for the members of all records within, too; usually it ends at the record that the member holds. It is kept a second
// time in the upper byte.
constexpr FieldStyle Throughout(FieldStyle style) { return style | static_cast<FieldStyle>(static_cast<unsigned>(style) << 8); }
constexpr FieldStyle Inherited(FieldStyle style) { return Throughout(static_cast<FieldStyle>(static_cast<unsigned>(style) >> 8)); }

// Tells which object of a copied tree stands for one of the original; objects outside the tree stand for themselves.
class IObjectMap {
public:
    virtual ~IObjectMap() = default;
    virtual Living* Map(Living* original) const = 0;
};

// What the engine knows of a member's type: how its value is read, written and copied.
class DataType {
public:
    virtual ~DataType() = default;

    virtual const std::type_info& Type() const = 0;
    virtual void Read(void* target, const Value& from, DataReader& reader) const = 0;
    virtual Value Write(const void* source, FieldStyle style) const = 0;
    virtual void Assign(void* target, const void* source) const = 0;
    // A new value of the type, to be kept apart from any member; none where it can't be made from nothing.
    virtual std::shared_ptr<void> Make() const = 0;

    // Points references to objects of a template at their copies.
    virtual void MapObjects(void*, const IObjectMap&) const {}
};

// How one type stands in data. Specialise it for a type that has no Describe function:
//     static void Read(T& target, const Value& from, DataReader& reader);
//     static Value Write(const T& source, FieldStyle style);
//     static void MapObjects(T& target, const IObjectMap& map);      // only where it holds references
template <class T>
struct DataForm;

// A form other than the type's usual one is a class with the same functions as a DataForm.
template <class T, class Form = DataForm<T>>
const DataType& TypeOf();

// Reads and writes the members of a record that has a Describe function.
template <class T>
concept Record = requires(T& record, Fields& f) { record.Describe(f); };

namespace detail {

template <class T, class Form>
class TypedData final : public DataType {
public:
    const std::type_info& Type() const override { return typeid(T); }
    void Read(void* target, const Value& from, DataReader& reader) const override { Form::Read(*static_cast<T*>(target), from, reader); }
    Value Write(const void* source, FieldStyle style) const override { return Form::Write(*static_cast<const T*>(source), style); }
    void Assign(void* target, const void* source) const override {
        if constexpr (requires(T& to, const T& from) { Form::Assign(to, from); }) {
            Form::Assign(*static_cast<T*>(target), *static_cast<const T*>(source));
        } else {
            *static_cast<T*>(target) = *static_cast<const T*>(source);
        }
    }
    std::shared_ptr<void> Make() const override {
        if constexpr (std::default_initializable<T>) {
            return std::make_shared<T>();
        } else {
            return nullptr;
        }
    }
    void MapObjects(void* target, const IObjectMap& map) const override {
        if constexpr (requires(T& to) { Form::MapObjects(to, map); }) Form::MapObjects(*static_cast<T*>(target), map);
    }
};

// A record's members through its Describe function.
using DescribeCall = void (*)(void* record, Fields& f);
void ReadRecord(void* record, DescribeCall describe, const Value& from, DataReader& reader);
Value WriteRecord(const void* record, DescribeCall describe, FieldStyle style);
void AssignRecord(void* target, const void* source, DescribeCall describe);
void MapRecord(void* record, DescribeCall describe, const IObjectMap& map);

template <class T>
void Describe(void* record, Fields& f) {
    static_cast<T*>(record)->Describe(f);
}

// The double with the same shortest digits: 0.1f becomes 0.1.
double Widen(float number);

// Reads a record chosen by its type's name: {"Type": "ScaleTween", "Data": {…}}. Only a type that fits is ever made.
std::unique_ptr<Described> ReadChosen(const Value& from, DataReader& reader, bool (*fits)(const TypeEntry&));
Value WriteChosen(const Described* source, FieldStyle style);
std::unique_ptr<Described> CopyChosen(const Described* source);

template <class T>
bool IsA(const TypeEntry& entry) {
    return entry.Is<T>();
}

}  // namespace detail

template <class T, class Form>
const DataType& TypeOf() {
    static const detail::TypedData<T, Form> type;
    return type;
}

template <Record T>
struct DataForm<T> {
    static void Read(T& target, const Value& from, DataReader& reader) {
        if constexpr (std::default_initializable<T> && std::is_move_assignable_v<T>) {
            if (from.IsNull()) {
                target = T();
                return;
            }
        }
        detail::ReadRecord(&target, &detail::Describe<T>, from, reader);
    }
    static Value Write(const T& source, FieldStyle style) { return detail::WriteRecord(&source, &detail::Describe<T>, style); }
    static void Assign(T& target, const T& source)
        requires(!std::is_copy_assignable_v<T>)
    {
        detail::AssignRecord(&target, &source, &detail::Describe<T>);
    }
    static void MapObjects(T& target, const IObjectMap& map) { detail::MapRecord(&target, &detail::Describe<T>, map); }
};

template <>
struct DataForm<bool> {
    static void Read(bool& target, const Value& from, DataReader&) { target = from.AsBool(); }
    static Value Write(bool source, FieldStyle) { return source; }
};

template <std::integral T>
struct DataForm<T> {
    static void Read(T& target, const Value& from, DataReader& reader) {
        const std::int64_t number = from.AsInteger();
        if (!std::in_range<T>(number)) reader.Fail("the number is too large or too small");
        target = static_cast<T>(number);
    }
    static Value Write(T source, FieldStyle) { return source; }
};

template <std::floating_point T>
struct DataForm<T> {
    // Infinity is clamped to the largest number, as JSON couldn't hold it.
    static void Read(T& target, const Value& from, DataReader&) {
        constexpr double k_most = std::numeric_limits<T>::max();
        target = static_cast<T>(std::clamp(from.AsNumber(), -k_most, k_most));
    }
    static Value Write(T source, FieldStyle) {
        if constexpr (std::same_as<T, float>) {
            return detail::Widen(source);
        } else {
            return source;
        }
    }
};

template <>
struct DataForm<std::string> {
    static void Read(std::string& target, const Value& from, DataReader&) { target = from.IsNull() ? std::string() : from.AsText(); }
    static Value Write(const std::string& source, FieldStyle) { return source; }
};

// Raw JSON is kept as it is.
template <>
struct DataForm<Value> {
    static void Read(Value& target, const Value& from, DataReader&) { target = from; }
    static Value Write(const Value& source, FieldStyle) { return source; }
};

template <class T>
    requires std::is_enum_v<T>
struct DataForm<T> {
    static void Read(T& target, const Value& from, DataReader& reader) {
        if (!from.IsText()) {
            target = static_cast<T>(from.AsInteger());
        } else if (const auto found = ParseWireText<T>(from.AsText())) {
            target = *found;
        } else {
            reader.Fail("there is no \"" + from.AsText() + "\" to choose");
        }
    }
    static Value Write(T source, FieldStyle style) {
        return HasWireTexts<T> || Has(style, FieldStyle::ByName) ? Value(WireTextOf(source)) : Value(static_cast<std::int64_t>(source));
    }
};

template <class T>
struct DataForm<std::optional<T>> {
    static void Read(std::optional<T>& target, const Value& from, DataReader& reader) {
        const bool isNumberAsText = std::is_arithmetic_v<T> && !std::is_same_v<T, bool> && from.IsText();
        if (from.IsNull() || isNumberAsText) {
            target.reset();
        } else {
            DataForm<T>::Read(target ? *target : target.emplace(), from, reader);
        }
    }
    static Value Write(const std::optional<T>& source, FieldStyle style) { return source ? DataForm<T>::Write(*source, style) : Value(); }
};

// A fixed count of numbers: [1, 2.5].
namespace detail {

void ReadNumbers(float* target, std::size_t count, const Value& from, DataReader& reader);
Value WriteNumbers(const float* source, std::size_t count);

template <class T, std::size_t Count>
struct NumbersForm {
    static void Read(T& target, const Value& from, DataReader& reader) { ReadNumbers(&target[0], Count, from, reader); }
    static Value Write(const T& source, FieldStyle) { return WriteNumbers(&source[0], Count); }
};

}  // namespace detail

template <>
struct DataForm<glm::vec2> : detail::NumbersForm<glm::vec2, 2> {};
template <>
struct DataForm<glm::vec3> : detail::NumbersForm<glm::vec3, 3> {};
template <>
struct DataForm<glm::vec4> : detail::NumbersForm<glm::vec4, 4> {};

// A rotation is written in degrees round x, y and z.
template <>
struct DataForm<glm::quat> {
    static void Read(glm::quat& target, const Value& from, DataReader& reader);
    static Value Write(const glm::quat& source, FieldStyle);
};

// A colour is written as "#RRGGBB" or "#RRGGBBAA".
template <>
struct DataForm<Colour> {
    static void Read(Colour& target, const Value& from, DataReader& reader);
    static Value Write(const Colour& source, FieldStyle);
};
template <>
struct DataForm<DateTime> {
    static void Read(DateTime& target, const Value& from, DataReader& reader);
    static Value Write(const DateTime& source, FieldStyle);
};
template <>
struct DataForm<TimeSpan> {
    static void Read(TimeSpan& target, const Value& from, DataReader& reader);
    static Value Write(const TimeSpan& source, FieldStyle);
};

namespace detail {

// Reads one item of many. One that can't be read is reported and left out, and the others are read all the same.
template <class Read>
bool TryReadItem(DataReader& reader, Read read) {
    try {
        read();
        return true;
    } catch (const DataError& error) {
        reader.ReportProblem(error);
        return false;
    }
}

// Whether the value names an asset.
inline bool IsName(const Value& from) { return from.IsText() && !from.AsText().empty(); }
// Makes an object of the type with its default values; none when data can't name the type.
std::unique_ptr<Described> MakeEmpty(const std::type_info& type);

// Refuses null as an item of a list or map of pointers, so that whoever goes through them needn't check.
template <class Pointer>
void RefuseEmpty(const Value& item) {
    if constexpr (requires(Pointer& each) { each.get(); }) {
        if (item.IsNull()) DataReader::Fail("there is nothing");
    }
}

// Reading a list replaces its items.
template <class L>
struct ListForm {
    using Item = typename L::value_type;

    static void Read(L& target, const Value& from, DataReader& reader) {
        target.clear();
        if (from.IsNull()) return;
        std::size_t index = 0;
        for (const Value& item : from.AsArray()) {
            const std::size_t before = target.size();
            const bool isRead = TryReadItem(reader, [&] {
                DataReader::Place place(reader, index++);
                RefuseEmpty<Item>(item);
                if constexpr (std::same_as<Item, bool>) {
                    target.push_back(item.AsBool());
                } else if constexpr (requires { DataForm<Item>::Find(item, reader); }) {
                    if (Item found = DataForm<Item>::Find(item, reader)) target.push_back(std::move(found));
                } else {
                    DataForm<Item>::Read(target.emplace_back(), item, reader);
                }
            });
            if (!isRead && target.size() > before) target.pop_back();
        }
    }
    static Value Write(const L& source, FieldStyle style) {
        Value::Array items;
        items.reserve(source.size());
        for (const auto& item : source) items.push_back(DataForm<Item>::Write(item, style));
        return items;
    }
    static void Assign(L& target, const L& source) {
        if constexpr (std::copyable<Item>) {
            target = source;
        } else {
            target.clear();
            for (const Item& item : source) DataForm<Item>::Assign(target.emplace_back(), item);
        }
    }
    static void MapObjects(L& target, const IObjectMap& map) {
        if constexpr (requires(Item& item) { DataForm<Item>::MapObjects(item, map); }) {
            for (Item& item : target) DataForm<Item>::MapObjects(item, map);
        }
    }
};

}  // namespace detail

template <class T>
struct DataForm<std::vector<T>> : detail::ListForm<std::vector<T>> {};
template <class T>
struct DataForm<List<T>> : detail::ListForm<List<T>> {};

template <class T, std::size_t Count>
struct DataForm<std::array<T, Count>> {
    static void Read(std::array<T, Count>& target, const Value& from, DataReader& reader) {
        if (from.AsArray().size() != Count) reader.Fail("expected " + std::to_string(Count) + " items");
        for (std::size_t i = 0; i < Count; ++i) DataForm<T>::Read(target[i], from.AsArray()[i], reader);
    }
    static Value Write(const std::array<T, Count>& source, FieldStyle style) {
        Value::Array items;
        for (const T& item : source) items.push_back(DataForm<T>::Write(item, style));
        return items;
    }
};

template <class T>
struct DataForm<OrderedSet<T>> {
    static void Read(OrderedSet<T>& target, const Value& from, DataReader& reader) {
        List<T> items;
        DataForm<List<T>>::Read(items, from, reader);
        target.Clear();
        for (const T& item : items) target.Add(item);
    }
    static Value Write(const OrderedSet<T>& source, FieldStyle style) {
        return DataForm<List<T>>::Write(List<T>(source.begin(), source.end()), style);
    }
};

// A map is a JSON object; keys that are no texts are written as their text form.
template <class K, class V>
struct DataForm<OrderedMap<K, V>> {
    static void Read(OrderedMap<K, V>& target, const Value& from, DataReader& reader) {
        target.Clear();
        if (from.IsNull()) return;
        for (const Value::Member& member : from.AsObject()) {
            K key{};
            const int before = target.Count();
            const bool isRead = detail::TryReadItem(reader, [&] {
                DataReader::Place place(reader, member.name);
                if constexpr (std::integral<K>) {
                    DataForm<K>::Read(key, ParseJson(member.name), reader);
                } else {
                    DataForm<K>::Read(key, Value(member.name), reader);
                }
                detail::RefuseEmpty<V>(member.value);
                DataForm<V>::Read(target[key], member.value, reader);
            });
            if (!isRead && target.Count() > before) target.Remove(key);
        }
    }
    static Value Write(const OrderedMap<K, V>& source, FieldStyle style) {
        Value::Object members;
        members.reserve(source.size());
        for (const auto& [key, value] : source) members.push_back({KeyText(key), DataForm<V>::Write(value, style)});
        return members;
    }
    static void MapObjects(OrderedMap<K, V>& target, const IObjectMap& map) {
        if constexpr (requires(V& value) { DataForm<V>::MapObjects(value, map); }) {
            for (auto& entry : target) DataForm<V>::MapObjects(entry.second, map);
        }
    }

private:
    static std::string KeyText(const K& key) {
        if constexpr (std::is_enum_v<K>) {
            return WireTextOf(key);
        } else if constexpr (std::integral<K>) {
            return std::to_string(key);
        } else {
            return key;
        }
    }
};

// An owned record names its type in the data.
template <std::derived_from<Described> T>
struct DataForm<std::unique_ptr<T>> {
    static void Read(std::unique_ptr<T>& target, const Value& from, DataReader& reader) {
        target.reset(dynamic_cast<T*>(detail::ReadChosen(from, reader, &detail::IsA<T>).release()));
    }
    static Value Write(const std::unique_ptr<T>& source, FieldStyle style) { return detail::WriteChosen(source.get(), style); }
    static void Assign(std::unique_ptr<T>& target, const std::unique_ptr<T>& source) {
        target.reset(dynamic_cast<T*>(detail::CopyChosen(source.get()).release()));
    }
    static void MapObjects(std::unique_ptr<T>& target, const IObjectMap& map) {
        if (target) detail::MapRecord(static_cast<Described*>(target.get()), &detail::Describe<Described>, map);
    }
};

// A text names a shared asset; anything else is a record of a type that the data names.
template <class T>
struct DataForm<std::shared_ptr<T>> {
    // In place of an asset that can't be had comes an empty one of its kind, so that whoever uses it needn't ask.
    static void Read(std::shared_ptr<T>& target, const Value& from, DataReader& reader) {
        target = Find(from, reader);
        if (!target && detail::IsName(from))
            target = std::dynamic_pointer_cast<T>(std::shared_ptr<Described>(detail::MakeEmpty(typeid(T))));
    }
    static std::shared_ptr<T> Find(const Value& from, DataReader& reader) {
        if (!from.IsText())
            return std::dynamic_pointer_cast<T>(std::shared_ptr<Described>(detail::ReadChosen(from, reader, &detail::IsA<T>)));
        return std::dynamic_pointer_cast<T>(
            reader.FindAsset(from.AsText(), [](const Described& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }));
    }
    static Value Write(const std::shared_ptr<T>& source, FieldStyle style) {
        return detail::WriteChosen(dynamic_cast<const Described*>(source.get()), style);
    }
};

template <class T>
struct DataForm<Shared<T>> : DataForm<std::shared_ptr<T>> {};

// A text names an object or component of the same template, by the path that the reader understands.
template <class T>
struct DataForm<Ref<T>> {
    static void Read(Ref<T>& target, const Value& from, DataReader& reader) {
        if (from.IsNull()) {
            target = nullptr;
            return;
        }
        Living* found = reader.FindObject(from.AsText(), [](const Living& object) { return dynamic_cast<const T*>(&object) != nullptr; });
        target = dynamic_cast<T*>(found);
    }
    static Value Write(const Ref<T>&, FieldStyle) { return {}; }
    static void MapObjects(Ref<T>& target, const IObjectMap& map) {
        if (T* original = target.Get()) target = dynamic_cast<T*>(map.Map(dynamic_cast<Living*>(original)));
    }
};

}  // namespace engine
