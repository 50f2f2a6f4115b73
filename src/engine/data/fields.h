#pragma once

#include <string_view>
#include <type_traits>

#include "engine/data/data_type.h"
#include "engine/data/operation.h"

namespace engine {

// What a type's Describe function talks to: one description serves JSON in both directions, component fields in
// templates, values that clips change, and operations that clips and buttons call by name.
//
//     void Piece::Describe(Fields& f) {
//         f("Width", m_width)("Direction", m_direction, FieldStyle::ByName)("PlayEffect", &Piece::PlayEffect);
//     }
class Fields {
public:
    virtual ~Fields() = default;

    template <class T>
        requires(!std::is_member_function_pointer_v<T>)
    Fields& operator()(std::string_view name, T& member, FieldStyle style = FieldStyle::Plain) {
        static_assert(!IsPlainPointer<T>::value, "data may leave this out: make it an engine::Shared, which nobody uses unseen");
        Member(name, &member, TypeOf<T>(), style);
        return *this;
    }

    // A member with a form of its own instead of the type's usual one.
    template <class T>
    Fields& operator()(std::string_view name, T& member, const DataType& form, FieldStyle style = FieldStyle::Plain) {
        if (form.Type() != typeid(T)) throw Error("The form of the member " + std::string(name) + " is for another type");
        Member(name, &member, form, style);
        return *this;
    }

    template <class M>
        requires std::is_member_function_pointer_v<M>
    Fields& operator()(std::string_view name, M method) {
        Operation(name, NamedOperation(method));
        return *this;
    }

private:
    template <class T>
    struct IsPlainPointer : std::false_type {};
    template <class T>
    struct IsPlainPointer<std::shared_ptr<T>> : std::true_type {};

protected:
    // Hands a member on to other Fields, for a class that stands between them and a description.
    static void Forward(Fields& to, std::string_view name, void* member, const DataType& type, FieldStyle style) {
        to.Member(name, member, type, style);
    }

    virtual void Member(std::string_view name, void* member, const DataType& type, FieldStyle style) = 0;
    virtual void Operation(std::string_view, const NamedOperation&) {}
};

}  // namespace engine
