/*
 * Lets data call member functions by name: a call record carries a field for each kind of
 * argument, and a wrapper hides the method's class and parameter type. The wrapper's constructor
 * splits the method into its raw pointer bytes and a plain function that still knows the types.
 * Running it hands the target, the bytes and the call to that function, which restores the
 * pointer, casts the target and picks the field that suits the parameter.
 */
#pragma once

#include <array>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "engine/data/described.h"

namespace engine {

// A call that stands in data: a clip's event, a button's listener. The operation takes the argument it has a
// parameter for.
struct OperationCall {
    std::string name;
    float time = 0;  // of a clip's event, in seconds
    std::string text;
    int integer = 0;
    float number = 0;
    bool flag = false;
    std::shared_ptr<Described> asset;
    Ref<Living> object;

    void Describe(Fields& f);
};

// What an operation has a parameter for.
enum class OperationParameter { None, Asset, Object, Text, Integer, Number, Flag, Call };

// A member function that data calls by name.
class NamedOperation {
public:
    template <class C, class R>
    explicit NamedOperation(R (C::*method)()) : m_parameter(OperationParameter::None) {
        Store(method);
        // The lambda captures nothing, so it becomes a plain function pointer. C and R live on in
        // its code, which lets Load name the exact type that Store was given.
        m_run = [](Described& target, const Method& stored, const OperationCall&) { (As<C>(target).*Load<R (C::*)()>(stored))(); };
    }

    template <class C, class R, class P>
    explicit NamedOperation(R (C::*method)(P)) : m_parameter(ParameterOf<std::remove_cvref_t<P>>()) {
        Store(method);
        // For a parameter such as const std::string& Argument makes a temporary, which lives until
        // the method returns.
        m_run = [](Described& target, const Method& stored, const OperationCall& call) {
            (As<C>(target).*Load<R (C::*)(P)>(stored))(Argument<std::remove_cvref_t<P>>(call));
        };
    }

    OperationParameter Parameter() const { return m_parameter; }
    void Run(Described& target, const OperationCall& call) const { m_run(target, m_method, call); }

private:
    using Method = std::array<char, 2 * sizeof(void*)>;

    template <class M>
    void Store(M method) {
        // A pointer to a member function can be larger than a plain pointer; one that needs more
        // than two words stops the build here instead of overrunning the array.
        static_assert(sizeof(M) <= sizeof(Method));
        std::memcpy(m_method.data(), &method, sizeof(M));
    }
    template <class M>
    static M Load(const Method& stored) {
        M method;
        std::memcpy(&method, stored.data(), sizeof(M));
        return method;
    }
    template <class C>
    static C& As(Described& target) {
        // Throws std::bad_cast when the target is no C, before the method is called.
        return dynamic_cast<C&>(target);
    }

    template <class P>
    struct AssetType : std::false_type {};
    template <class T>
    struct AssetType<std::shared_ptr<T>> : std::true_type {
        using type = T;
    };
    template <class P>
    struct ObjectType : std::false_type {};
    template <class T>
    struct ObjectType<Ref<T>> : std::true_type {
        using type = T;
    };

    template <class P>
    static constexpr OperationParameter ParameterOf() {
        // bool is an integral type too, so it must be tested before the integers. Argument repeats
        // these tests, and the two must change together.
        if constexpr (std::is_same_v<P, OperationCall>)
            return OperationParameter::Call;
        else if constexpr (AssetType<P>::value)
            return OperationParameter::Asset;
        else if constexpr (ObjectType<P>::value)
            return OperationParameter::Object;
        else if constexpr (std::is_same_v<P, bool>)
            return OperationParameter::Flag;
        else if constexpr (std::is_floating_point_v<P>)
            return OperationParameter::Number;
        else if constexpr (std::is_integral_v<P> || std::is_enum_v<P>)
            return OperationParameter::Integer;
        else
            return OperationParameter::Text;
    }

    template <class P>
    static decltype(auto) Argument(const OperationCall& call) {
        // The parentheses around call make decltype(auto) yield a reference, so nothing is copied.
        // An asset of another type becomes a null pointer, and the method still runs. An enum
        // takes the integer as its value: 2 gives OperationParameter::Object.
        if constexpr (std::is_same_v<P, OperationCall>)
            return (call);
        else if constexpr (AssetType<P>::value)
            return std::dynamic_pointer_cast<typename AssetType<P>::type>(call.asset);
        else if constexpr (ObjectType<P>::value)
            return P(dynamic_cast<typename ObjectType<P>::type*>(call.object.Get()));
        else if constexpr (std::is_same_v<P, bool>)
            return bool(call.flag);
        else if constexpr (std::is_floating_point_v<P>)
            return static_cast<P>(call.number);
        else if constexpr (std::is_integral_v<P> || std::is_enum_v<P>)
            return static_cast<P>(call.integer);
        else
            return P(call.text);
    }

    OperationParameter m_parameter;
    Method m_method{};
    void (*m_run)(Described&, const Method&, const OperationCall&);
};

}  // namespace engine
