#pragma once

#include "engine/base/listeners.h"
#include "engine/data/data_type.h"

namespace foundation {

// A value that others watch. In data it is the bare value.
template <class T>
class ValueReference {
public:
    ValueReference() = default;
    explicit ValueReference(T value) : m_value(std::move(value)) {}

    const T& Value() const { return m_value; }
    // Sets the value; an equal one raises nothing.
    void SetValue(T value) {
        if (value == m_value) return;
        m_value = std::move(value);
        ValueChanged.Raise(m_value);
    }

    engine::Listeners<const T&> ValueChanged;

private:
    T m_value{};
};

using IntReference = ValueReference<int>;
using FloatReference = ValueReference<float>;

}  // namespace foundation

template <class T>
struct engine::DataForm<foundation::ValueReference<T>> {
    static void Read(foundation::ValueReference<T>& target, const Value& from, DataReader& reader) {
        T value{};
        DataForm<T>::Read(value, from, reader);
        target.SetValue(std::move(value));
    }
    static engine::Value Write(const foundation::ValueReference<T>& source, FieldStyle style) {
        return DataForm<T>::Write(source.Value(), style);
    }
};
