#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/fields.h"

namespace engine {

// One described member of a living object.
struct FoundMember {
    std::string_view name;
    void* address = nullptr;
    const DataType* type = nullptr;
    FieldStyle style{};

    // The member as a T; none when it is of another type.
    template <class T>
    T* As() const {
        return type->Type() == typeid(T) ? static_cast<T*>(address) : nullptr;
    }
};

std::vector<FoundMember> MembersOf(Described& object);
std::optional<FoundMember> FindMember(Described& object, std::string_view name);
std::optional<NamedOperation> FindOperation(Described& object, std::string_view name);

// Runs the operation of the call's name; false when the object has none.
bool RunOperation(Described& object, const OperationCall& call);

// ReadMembers fills the described members that the data has; WriteMembers writes all of them.
void ReadMembers(Described& object, const Value& from, DataReader& reader);
Value WriteMembers(const Described& object, FieldStyle style = FieldStyle::Plain);

// Copies all described members between two objects of one type.
void CopyMembers(Described& target, const Described& source);
void MapObjects(Described& object, const IObjectMap& map);

}  // namespace engine
