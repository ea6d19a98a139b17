// What a program can find out about a class by name: its members, and its functions with their parameters.
// Templates, clips, scripts and the search for components all ask here. A class pays nothing for being
// described: its description stands in a file of its own, as in
//
//     static const ClassInfo& info = ClassInfo::Describe<Lamp, Component>("Lamp")
//                                        .Member<&Lamp::brightness>("brightness")
//                                        .Property<&Lamp::isOn, &Lamp::set_isOn>("isOn")
//                                        .Function<&Lamp::Blink>("Blink", {"times", "seconds"});
//
// Values travel as untyped pointers next to the TypeInfo that says what they point to; the typed functions
// check it. A type of our own becomes describable by a TypeText<T> with its text form.
//
// A static library drops a file that nobody refers to. So let a file of descriptions define one function that
// makes them all, and call it when the program starts.
#pragma once

#include <any>
#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/EnumNames.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"

namespace hc {

// The text form of a type, both ways. Write reads what Read wrote; Read throws FormatError on anything else.
template <class T>
struct TypeText;

template <NumberType T>
struct TypeText<T> {
    static std::string Write(const T& value) { return Format("{0}", value); }
    static T Read(std::string_view text) { return ParseStrict<T>(text); }
};
template <>
struct TypeText<bool> {
    static std::string Write(const bool& value) { return value ? "true" : "false"; }
    static bool Read(std::string_view text) {
        if (text == "true") return true;
        if (text == "false") return false;
        throw FormatError(Format("\"{0}\" is neither true nor false", text));
    }
};
template <>
struct TypeText<std::string> {
    static std::string Write(const std::string& value) { return value; }
    static std::string Read(std::string_view text) { return std::string(text); }
};
template <NamedEnum T>
struct TypeText<T> {
    static std::string Write(const T& value) { return EnumText(value); }
    static T Read(std::string_view text) {
        if (const auto value = EnumValue<T>(text)) return *value;
        throw FormatError(Format("There is no member \"{0}\"", text));
    }
};

// What a higher room must know of a type beyond its text, such as that it points to other objects: a static
// member `extra` of the type's TypeText, of a class derived from this one.
class TypeExtra {
public:
    virtual ~TypeExtra() = default;
};

struct TypeInfo {
    std::string (*write)(const void* value);
    void (*read)(void* value, std::string_view text);
    std::any (*make)();  // a new value of this type
    void* (*address)(std::any& value);
    const TypeExtra* extra;  // none for most types
};

namespace detail {
template <class T>
constexpr const TypeExtra* ExtraOf() {
    if constexpr (requires { TypeText<T>::extra; }) {
        return &TypeText<T>::extra;
    } else {
        return nullptr;
    }
}
}  // namespace detail

// One object per type: types are the same when their TypeInfo's address is.
template <class T>
const TypeInfo& TypeOf() {
    static constexpr TypeInfo info = {
        [](const void* value) { return TypeText<T>::Write(*static_cast<const T*>(value)); },
        [](void* value, std::string_view text) { *static_cast<T*>(value) = TypeText<T>::Read(text); },
        [] { return std::any(T()); },
        [](std::any& value) { return static_cast<void*>(std::any_cast<T>(&value)); },
        detail::ExtraOf<T>(),
    };
    return info;
}

struct MemberInfo {
    std::string_view name;
    const TypeInfo* type;
    void (*get)(const void* object, void* value);
    void (*set)(void* object, const void* value);  // none for what can only be read
    void (*copy)(const void* from, void* to);      // from one object of the class to another; none likewise
};

struct FunctionInfo {
    struct Parameter {
        std::string_view name;
        const TypeInfo* type;
    };
    std::string_view name;
    std::vector<Parameter> parameters;
    const TypeInfo* result;  // none for a function that returns nothing
    void (*call)(void* object, void* const* arguments, void* result);
};

class ClassInfo {
public:
    // Describes T and makes it known under this name. Base must be described too; void for none.
    template <class T, class Base = void>
    class Description;
    template <class T, class Base = void>
    static Description<T, Base> Describe(std::string_view name);

    // The class of that name, or none.
    static const ClassInfo* Find(std::string_view name);

    const std::string& name() const { return m_name; }
    const ClassInfo* base() const { return m_base; }
    // An object of this class, seen as one of its base class.
    void* ToBase(void* object) const { return m_toBase(object); }
    bool Is(const ClassInfo& other) const;
    const std::vector<MemberInfo>& members() const { return m_members; }
    const std::vector<FunctionInfo>& functions() const { return m_functions; }

    // Looks in this class first, then in its bases. `object` comes back as the class that has the member.
    const MemberInfo* FindMember(std::string_view member, void*& object) const;
    const FunctionInfo* FindFunction(std::string_view function, void*& object) const;

    // These throw MissingError for an unknown name, ArgumentError for another type than the member's.
    std::string GetText(void* object, std::string_view member) const;
    void SetText(void* object, std::string_view member, std::string_view text) const;
    template <class V>
    V Get(void* object, std::string_view member) const {
        const MemberInfo& info = NeedMember(member, object, &TypeOf<V>());
        V value{};
        info.get(object, &value);
        return value;
    }
    template <class V>
    void Set(void* object, std::string_view member, const V& value) const {
        const MemberInfo& info = NeedMember(member, object, &TypeOf<V>());
        NeedSetter(info);
        info.set(object, &value);
    }
    // Calls with arguments given as texts; the answer is a text too, empty for a function that returns nothing.
    std::string CallText(void* object, std::string_view function, const std::vector<std::string_view>& arguments) const;

private:
    const MemberInfo& NeedMember(std::string_view member, void*& object, const TypeInfo* type) const;
    void NeedSetter(const MemberInfo& info) const;
    static ClassInfo& Register(std::string_view name);

    std::string m_name;
    const ClassInfo* m_base = nullptr;
    void* (*m_toBase)(void* object) = nullptr;
    std::vector<MemberInfo> m_members;
    std::vector<FunctionInfo> m_functions;
};

namespace detail {

template <class>
struct MemberOf;
template <class T, class V>
struct MemberOf<V T::*> {
    using Value = V;
};
template <class>
struct FunctionOf;
template <class T, class R, class... Args>
struct FunctionOf<R (T::*)(Args...)> {
    using Result = std::remove_cvref_t<R>;

    static std::vector<FunctionInfo::Parameter> Parameters(std::initializer_list<std::string_view> names) {
        if (names.size() != sizeof...(Args)) throw ArgumentError("Each parameter needs a name.");
        std::vector<FunctionInfo::Parameter> list;
        [[maybe_unused]] auto name = names.begin();
        (list.push_back({*name++, &TypeOf<std::remove_cvref_t<Args>>()}), ...);
        return list;
    }

    template <auto function, size_t... I>
    static void Call(T& object, [[maybe_unused]] void* const* arguments, [[maybe_unused]] void* result,
                     std::index_sequence<I...>) {
        if constexpr (std::is_void_v<R>) {
            (object.*function)(*static_cast<std::remove_cvref_t<Args>*>(arguments[I])...);
        } else {
            *static_cast<Result*>(result) =
                (object.*function)(*static_cast<std::remove_cvref_t<Args>*>(arguments[I])...);
        }
    }
    template <auto function>
    static void CallAll(T& object, void* const* arguments, void* result) {
        Call<function>(object, arguments, result, std::index_sequence_for<Args...>());
    }
};
template <class T, class R, class... Args>
struct FunctionOf<R (T::*)(Args...) const> : FunctionOf<R (T::*)(Args...)> {};

}  // namespace detail

template <class T, class Base>
class ClassInfo::Description {
public:
    explicit Description(ClassInfo& info) : m_info(info) {}

    template <auto member>
    Description& Member(std::string_view name) {
        using V = typename detail::MemberOf<decltype(member)>::Value;
        m_info.m_members.push_back(
            {name, &TypeOf<V>(),
             [](const void* object, void* value) { *static_cast<V*>(value) = static_cast<const T*>(object)->*member; },
             [](void* object, const void* value) { static_cast<T*>(object)->*member = *static_cast<const V*>(value); },
             [](const void* from, void* to) { static_cast<T*>(to)->*member = static_cast<const T*>(from)->*member; }});
        return *this;
    }

    template <auto getter, auto setter = nullptr>
    Description& Property(std::string_view name) {
        using V = std::remove_cvref_t<decltype((std::declval<const T&>().*getter)())>;
        MemberInfo member = {name, &TypeOf<V>(),
                             [](const void* object, void* value) {
                                 *static_cast<V*>(value) = (static_cast<const T*>(object)->*getter)();
                             },
                             nullptr, nullptr};
        if constexpr (!std::is_null_pointer_v<decltype(setter)>) {
            member.set = [](void* object, const void* value) {
                (static_cast<T*>(object)->*setter)(*static_cast<const V*>(value));
            };
            member.copy = [](const void* from, void* to) {
                (static_cast<T*>(to)->*setter)((static_cast<const T*>(from)->*getter)());
            };
        }
        m_info.m_members.push_back(member);
        return *this;
    }

    template <auto function>
    Description& Function(std::string_view name, std::initializer_list<std::string_view> parameters = {}) {
        using F = detail::FunctionOf<decltype(function)>;
        const TypeInfo* result = nullptr;
        if constexpr (!std::is_void_v<typename F::Result>) result = &TypeOf<typename F::Result>();
        m_info.m_functions.push_back(
            {name, F::Parameters(parameters), result, [](void* object, void* const* arguments, void* answer) {
                 F::template CallAll<function>(*static_cast<T*>(object), arguments, answer);
             }});
        return *this;
    }

    operator const ClassInfo&() const { return m_info; }

private:
    ClassInfo& m_info;
};

// The description of a described class; specialised by Describe's registration order at run time.
template <class T>
const ClassInfo*& ClassInfoOf() {
    static const ClassInfo* info = nullptr;
    return info;
}

template <class T, class Base>
ClassInfo::Description<T, Base> ClassInfo::Describe(std::string_view name) {
    ClassInfo& info = Register(name);
    ClassInfoOf<T>() = &info;
    if constexpr (!std::is_void_v<Base>) {
        info.m_base = ClassInfoOf<Base>();
        if (!info.m_base) throw MissingError(Format("Describe the base of {0} first.", name));
        info.m_toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
    }
    return Description<T, Base>(info);
}

}  // namespace hc
