#pragma once

#include <any>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/base/listeners.h"
#include "engine/data/described.h"

namespace foundation {

struct DataStorePropertyChangedEventArgs {
    std::string PropertyName;
    std::any OldValue;
    std::any NewValue;
};

// A record kept on the device: the player state, credentials, the chosen language. Each class is one file, named after
// the class's k_typeName; its Describe function says what is kept. Values are set through SetField, under the names that
// they are described by.
class DataStoreBase : public engine::Described, public engine::Living {
public:
    engine::Listeners<DataStoreBase&, const DataStorePropertyChangedEventArgs&> PropertyChanged;

protected:
    virtual void OnPropertyChanged(const DataStorePropertyChangedEventArgs& args) { PropertyChanged(*this, args); }

    // Sets a member and announces the change, if it is one.
    template <class T>
    void SetField(T& field, std::type_identity_t<T> value, std::string_view propertyName) {
        if (field == value) return;
        std::any oldValue = std::exchange(field, std::move(value));
        OnPropertyChanged({std::string(propertyName), std::move(oldValue), field});
    }
};

// Marks a record class, as a further base, whose file is stored plain. All others are encrypted.
class UnencryptedDataStoreAttribute {};

}  // namespace foundation
