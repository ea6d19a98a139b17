// Reflection: finds a class by its name, and lists its members and its functions with their parameters. It is used by
// object templates, by animation clips, by scripts, and when a scene object is copied. A class is registered by a
// description. Descriptions are in source files of their own, so that a class's header needn't include this one. Each
// of these files has one function, which the program calls once when it starts. The order of the calls doesn't matter.
//
//     ClassInfo::Describe<Lamp, Fitting>("Lamp")                        (a component: DescribeComponent<Lamp, Fitting>)
//         .Member<&Lamp::brightness>("brightness")
//         .Property<&Lamp::isOn, &Lamp::set_isOn>("isOn")                 read-only if there is no setter
//         .Function<&Lamp::Blink>("Blink", {"times", "seconds=0.5"})      a default value, in its text form
//         .ForScripts()                                                   only scripts see what follows
//         .Member<&Lamp::onBurntOut>("onBurntOut")                        an Event or a std::function
//         .Member<&Lamp::kVolts>("kVolts")                                statics are written like the others
//         .Function<&Lamp::Brightest>("Brightest")
//         .Function<&Lamp::TryMeasure>("TryMeasure", {"out lumen"})       scripts get it as a second result
//         .Function("Dim", [](Lamp& lamp) { lamp.Dim(); })                a lambda adapts, or picks an overload;
//         .Function("Dim", [](Lamp& lamp, float by) { lamp.Dim(by); })    without the Lamp& it is static
//         .Property("bulbs", [](const Lamp& lamp) { return int(lamp.bulbs().size()); })      a setter may follow
//         .Constructor<float>({"brightness"});                            Lamp.New(0.5)
//
//     ClassInfo::Describe<MainPlayer>("MainPlayer")...                    a Singleton or CurrentOne gets `Instance`,
//                                                                         which scripts may omit
//     ClassInfo::Describe<TalentConfig, ConfigBase>("TalentConfig")       a table: scripts call it with named
//         .Function<&TalentConfig::GetConfigData>("GetConfigData", {"id"});       arguments, so name its parameters
//     ClassInfo::Describe<TalentItem>("TalentItem").HC_MEMBERS(TalentItem, ID, icon, effects_id)         a table's row,
//         .HC_GETTERS(TalentItem, name, desc).HC_FUNCTIONS(TalentItem, Fits, Costs);        with several names at once
//     ClassInfo::DescribeEnum<Lamp::Colour>("Lamp.Colour");               needs HC_ENUM_NAMES; a dot nests the name
//     ClassInfo::DescribeNamespace("GameUtils").Function<&GameUtils::Clamp>("Clamp");       any module may add to it
//     ClassInfo::Extend<Lamp>().Function<&LightHall>("LightHall");        a higher module adds to a class, for scripts
//
// Members and parameters can have any type whose header is included. But object templates, animation clips and the
// copying of scene objects can't use members whose type has no text form (TypeText.h). Scripts can use all types:
//
//     numbers, enumerations, texts   by value; a uint64_t is an id, passed as decimal text, so use int for sizes
//     records of the schema          need no description; like lists, maps, pairs and optionals they are copied.
//                                    Scripts change two kinds in place: a record in a shared_ptr, and one to which a
//                                    function returns a pointer that isn't const. That function is called again at
//                                    each access, so it must not change anything.
//     callbacks and events           take a script's function
//     LuaFunction and LuaTable       take a script's function or table itself, and a LuaValue takes any value
//     described classes              as a handle, passed as T&, T*, Ref, shared_ptr or, as a result, unique_ptr
//
// A handle knows when its object is gone. This needs no preparation for singletons, for tables and their rows, and for
// the values of members and properties. Any other class whose objects may die while a script holds them must derive
// from Referable (Ref.h). Otherwise the script gets a handle to a copy, unless a shared_ptr holds the object. Roles,
// goods and the like use KeptByScripts(), and live as long as a script holds them. If the class can't be copied, for
// example because it has an Event, functions that return such an object fail. A class that only seems copyable, since
// it holds a vector of unique_ptr, must delete its copy assignment.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/TypeInfo.h"

namespace hc {

struct MemberInfo {
    std::string_view name;
    const TypeInfo* type;
    UntypedCall getter;                         // returns the value's address
    void (*setter)(void* object, void* value);  // nullptr for a field, which is assigned directly
    void (*take)(void* field, void* value);     // moves a value into a field whose type has no `assign`
    bool canBeSet;
    bool isStatic;
    bool isForScripts;     // visible to scripts only
    bool isConst = false;  // a read-only property whose getter returns a const reference

    // Sets the member to `value`. If the member is a field whose type has no `assign`, this moves `value` and leaves it
    // empty.
    void set(void* object, void* value) const;
    // Copies the member into `value`, an existing object of the member's type. Only for types with a text form, since
    // others may have no `assign`.
    void get(const void* object, void* value) const;
    // Copies the member from one object of the class to another. Only for types with a text form, since others may have
    // no `assign`: their value would be moved out of `from`.
    void copy(const void* from, void* to) const;
};

struct FunctionInfo {
    struct Parameter {
        std::string_view name;  // empty if the description names no parameters
        const TypeInfo* type;
        std::optional<std::string_view> defaultText;
        bool isOut = false;
    };
    std::string_view name;
    std::vector<Parameter> parameters;
    const TypeInfo* result;  // nullptr if the function returns nothing
    UntypedCall call;
    bool isStatic;
    bool isForScripts;  // visible to scripts only
};

class ClassInfo {
public:
    template <class T, class Base = void>
    class Description;
    struct Constant {
        std::string_view name;
        int64_t value;
    };
    // Functions to check whether an object still exists, and which derived class it has. A function that the class
    // doesn't support is nullptr.
    struct Identity {
        const Referable* (*referable)(void* object) = nullptr;
        void* (*existing)() = nullptr;  // returns the Singleton or CurrentOne, or nullptr if there is none now
        void* (*instance)() = nullptr;  // like existing(), but creates a Singleton that doesn't exist yet
        void* (*mostDerived)(void* object, const std::type_info*& type) = nullptr;
        std::shared_ptr<void> (*share)(void* object) = nullptr;  // set by KeptByScripts()
    };

    // These register a class, a namespace or an enumeration. Extend() adds to a class that another module registers.
    // Describe() and DescribeEnum() throw ArgumentError if the name or the type is already registered. Names of
    // members, functions and parameters aren't copied, so pass literals.
    template <class T, class Base = void>
    static Description<T, Base> Describe(std::string_view name);
    template <class T>
    static Description<T> Extend();
    static Description<void> DescribeNamespace(std::string_view name);
    template <NamedEnum E>
    static void DescribeEnum(std::string_view name);

    // Both return nullptr if there is no such description.
    static const ClassInfo* Find(std::string_view name);
    static const ClassInfo* Find(const std::type_info& type);
    // Returns all descriptions, in the order in which they were registered.
    static const std::vector<const ClassInfo*>& All();

    const std::string& name() const { return m_name; }
    const TypeInfo* type() const { return m_type; }  // nullptr for a namespace
    const Identity& identity() const { return m_identity; }
    size_t number() const { return m_number; }  // unique and small, so that it can index an array
    const ClassInfo* base() const { return m_base; }
    // Casts an object of this class to its base class.
    void* ToBase(void* object) const { return m_toBase(object); }
    bool Is(const ClassInfo& other) const;  // whether this class is `other` or derives from it
    const std::vector<MemberInfo>& members() const { return m_members; }
    const std::vector<FunctionInfo>& functions() const { return m_functions; }
    const std::vector<Constant>& constants() const { return m_constants; }  // an enumeration's members

    // These search this class, then its bases, and skip members and functions that only scripts can see. They cast
    // `object` to the class that has the member or function.
    const MemberInfo* FindMember(std::string_view member, void*& object) const;
    const FunctionInfo* FindFunction(std::string_view function, void*& object) const;

    // These four throw MissingError for an unknown member, and ArgumentError for a wrong type or a read-only member.
    std::string GetText(void* object, std::string_view member) const;
    void SetText(void* object, std::string_view member, std::string_view text) const;
    template <class V>
    V Get(void* object, std::string_view member) const {
        const MemberInfo& info = RequireMember(member, object, &TypeOf<V>());
        V value{};
        info.get(object, &value);
        return value;
    }
    template <class V>
    void Set(void* object, std::string_view member, V value) const {
        const MemberInfo& info = RequireMember(member, object, &TypeOf<V>());
        RequireSetter(info);
        info.set(object, &value);
    }
    // Calls a function with arguments in text form. Returns the result as text, empty if it has no text form.
    std::string CallText(void* object, std::string_view function, const std::vector<std::string_view>& arguments) const;

private:
    const MemberInfo& RequireMember(std::string_view member, void*& object, const TypeInfo* type) const;
    void RequireSetter(const MemberInfo& info) const;

    // Returns the type's description. `slot` is a variable that exists once for each type and points to the
    // description. If it is nullptr, this creates the description.
    static ClassInfo& Of(ClassInfo*& slot);
    void Register(std::string_view name, const TypeInfo* type);
    void AddMember(const char* name, const TypeInfo& type, UntypedCall getter, void (*setter)(void*, void*),
                   void (*take)(void*, void*), bool canBeSet, bool isStatic, bool isForScripts, bool isConst = false);
    void AddFunction(const char* name, const Signature& signature, const char* const* parameters, UntypedCall call,
                     bool isStatic, bool isForScripts);

    std::string m_name;
    const TypeInfo* m_type = nullptr;
    Identity m_identity;
    size_t m_number = 0;
    const ClassInfo* m_base = nullptr;
    void* (*m_toBase)(void* object) = nullptr;
    std::vector<MemberInfo> m_members;
    std::vector<FunctionInfo> m_functions;
    std::vector<Constant> m_constants;
};

namespace detail {

// Each of the thousands of described members instantiates these templates. So they consist of as few functions as
// possible: a single lambda would add three.

// How a described function gets its object: not at all, as `this`, or as the first argument.
enum class CallStyle { Static, Method, Adapter };

template <class T, CallStyle style, class Indices, class R, class... Args>
struct Caller;
template <class T, CallStyle style, size_t... I, class R, class... Args>
struct Caller<T, style, std::index_sequence<I...>, R, Args...> : SignatureOf<R, Args...> {
    using Value = std::remove_cvref_t<R>;
    static constexpr bool isStatic = style == CallStyle::Static;
    static constexpr bool givesConst = std::is_const_v<std::remove_reference_t<R>>;

    template <auto function>
    static R Run([[maybe_unused]] void* object, [[maybe_unused]] void* const* arguments) {
        if constexpr (style == CallStyle::Method) {
            return (static_cast<T*>(object)->*function)(Pass<Args>(arguments[I])...);
        } else if constexpr (style == CallStyle::Adapter) {
            return function(*static_cast<T*>(object), Pass<Args>(arguments[I])...);
        } else {
            return function(Pass<Args>(arguments[I])...);
        }
    }
    template <auto function>
    static void* Call(void* object, void* const* arguments, [[maybe_unused]] void* storage) {
        if constexpr (std::is_void_v<R>) {
            Run<function>(object, arguments);
            return nullptr;
        } else if constexpr (std::is_reference_v<R>) {
            return AddressOf(Run<function>(object, arguments));
        } else {
            return ::new (storage) std::remove_cv_t<R>(Run<function>(object, arguments));
        }
    }
};

template <class T, CallStyle style, class R, class... Args>
using CallerFor = Caller<T, style, std::index_sequence_for<Args...>, R, Args...>;

template <class T, class C, class R, class... Args>
CallerFor<T, CallStyle::Method, R, Args...> CallerOf(R (C::*)(Args...));
template <class T, class C, class R, class... Args>
CallerFor<T, CallStyle::Method, R, Args...> CallerOf(R (C::*)(Args...) const);
template <class T, class R, class... Args>
CallerFor<T, CallStyle::Static, R, Args...> CallerOf(R (*)(Args...));
template <class T, class R, class Self, class... Args>
requires std::same_as<std::remove_const_t<Self>, T> CallerFor<T, CallStyle::Adapter, R, Args...> CallerOf(
    R (*)(Self&, Args...));
template <class T, class Lambda>
requires std::is_class_v<Lambda>
auto CallerOf(Lambda lambda) -> decltype(CallerOf<T>(+lambda));

// `value` has the type V that the getter returns. The setter may take any type to which V converts.
template <class T, class V, bool isStatic, auto setter>
void SetProperty([[maybe_unused]] void* object, void* value) {
    V& given = *static_cast<V*>(value);
    if constexpr (std::is_member_pointer_v<decltype(setter)>) {
        (static_cast<T*>(object)->*setter)(given);
    } else if constexpr (isStatic) {
        setter(given);
    } else {
        setter(*static_cast<T*>(object), given);
    }
}

template <class T, auto member>
void* FieldAddress([[maybe_unused]] void* object, void* const*, void*) {
    if constexpr (std::is_member_pointer_v<decltype(member)>) {
        return const_cast<void*>(static_cast<const void*>(&(static_cast<T*>(object)->*member)));
    } else {
        return const_cast<void*>(static_cast<const void*>(member));
    }
}

template <class V>
void Take(void* field, void* value) {
    *static_cast<V*>(field) = std::move(*static_cast<V*>(value));
}

template <class T, class Base>
void* AsBase(void* object) {
    return static_cast<Base*>(static_cast<T*>(object));
}
template <class T>
const Referable* AsReferable(void* object) {
    return static_cast<T*>(object);
}
template <class T>
std::shared_ptr<void> ShareObject(void* object) {
    return static_cast<T*>(object)->weak_from_this().lock();
}
template <class T>
void* AsMostDerived(void* object, const std::type_info*& type) {
    type = &typeid(*static_cast<T*>(object));
    return dynamic_cast<void*>(static_cast<T*>(object));
}

// Returns a shared_ptr<void> to an object that a script has created; `end` deletes the object. A shared_ptr<T> would
// instantiate forty more functions for each class.
std::shared_ptr<void> Share(void* object, void (*end)(void* object));

template <class T>
void Delete(void* object) {
    std::default_delete<T>()(static_cast<T*>(object));
}
template <class T, class... Args>
std::shared_ptr<void> New(Args... args) {
    T* const made = new T(std::forward<Args>(args)...);
    if constexpr (requires { made->shared_from_this(); }) {
        return std::shared_ptr<T>(made);
    } else {
        return Share(made, &Delete<T>);
    }
}

template <class T, class Shared = std::shared_ptr<void>>
constexpr TypeInfo PointingTo() {
    TypeInfo info = type_info_of<Shared>;
    info.element = &type_info_of<T>;
    return info;
}
template <class T>
inline constexpr TypeInfo new_type_of = PointingTo<T>();

template <class V, class C>
std::type_identity<V> FieldOf(V C::*);
template <class V>
std::type_identity<V> FieldOf(V*);

// Members of the types string_view and const char* are read-only, because they would keep pointing into the text from
// which they were set.
template <class V>
inline constexpr bool is_writable = !std::is_const_v<V> && IsCopyable<std::remove_const_t<V>>() &&
                                    !std::is_same_v<V, std::string_view> && !std::is_same_v<V, const char*>;

}  // namespace detail

template <class T, class Base>
class ClassInfo::Description {
public:
    explicit Description(ClassInfo& info, bool isForScripts = false) : m_info(info), m_isForScripts(isForScripts) {}

    Description& ForScripts() {
        m_isForScripts = true;
        return *this;
    }

    // Lets scripts keep an object alive by holding it, even after its owner has released it. The class must derive from
    // std::enable_shared_from_this.
    Description& KeptByScripts() {
        m_info.m_identity.share = &detail::ShareObject<T>;
        return *this;
    }

    template <auto member>
    Description& Member(const char* name) {
        using V = typename decltype(detail::FieldOf(member))::type;
        void (*take)(void*, void*) = nullptr;
        if constexpr (detail::is_writable<V> && !detail::is_assigned<V, HasTextForm<V>>) take = &detail::Take<V>;
        m_info.AddMember(name, detail::type_info_of<std::remove_const_t<V>>, &detail::FieldAddress<T, member>, nullptr,
                         take, detail::is_writable<V>, !std::is_member_pointer_v<decltype(member)>, m_isForScripts);
        return *this;
    }

    template <auto getter, auto setter = nullptr>
    Description& Property(const char* name) {
        using Getter = decltype(detail::CallerOf<T>(getter));
        static_assert(Getter::value.count == 0, "a getter takes no arguments");
        void (*set)(void*, void*) = nullptr;
        if constexpr (!std::is_null_pointer_v<decltype(setter)>) {
            set = &detail::SetProperty<T, typename Getter::Value, Getter::isStatic, setter>;
        }
        m_info.AddMember(name, *Getter::value.result, &Getter::template Call<getter>, set, nullptr, set != nullptr,
                         Getter::isStatic, m_isForScripts, Getter::givesConst && !set);
        return *this;
    }
    template <class Getter, class Setter = std::nullptr_t>
    Description& Property(const char* name, Getter, Setter = nullptr) {
        return Property<Getter{}, Setter{}>(name);
    }

    // Several functions may have the same name: scripts choose by the number of arguments, then by their types.
    template <auto function, class Caller = decltype(detail::CallerOf<T>(function))>
    Description& Function(const char* name) {
        return Add(name, Caller::value, nullptr, &Caller::template Call<function>, Caller::isStatic);
    }
    template <auto function, size_t N, class Caller = decltype(detail::CallerOf<T>(function))>
    Description& Function(const char* name, const char* const (&parameters)[N]) {
        static_assert(Caller::value.count == N, "name all parameters, or none");
        return Add(name, Caller::value, parameters, &Caller::template Call<function>, Caller::isStatic);
    }
    template <class Lambda>
    Description& Function(const char* name, Lambda) {
        return Function<Lambda{}>(name);
    }
    template <class Lambda, size_t N>
    Description& Function(const char* name, Lambda, const char* const (&parameters)[N]) {
        return Function<Lambda{}>(name, parameters);
    }

    // Adds a constructor, which scripts call as `New`. The script owns the new object.
    template <class... Args>
    Description& Constructor() {
        return AddConstructor<Args...>(nullptr);
    }
    template <class... Args, size_t N>
    Description& Constructor(const char* const (&parameters)[N]) {
        static_assert(sizeof...(Args) == N, "name all parameters, or none");
        return AddConstructor<Args...>(parameters);
    }

    operator const ClassInfo&() const { return m_info; }

private:
    Description& Add(const char* name, const Signature& signature, const char* const* parameters, UntypedCall call,
                     bool isStatic) {
        m_info.AddFunction(name, signature, parameters, call, isStatic, m_isForScripts);
        return *this;
    }
    template <class... Args>
    Description& AddConstructor(const char* const* parameters) {
        using Caller = detail::CallerFor<void, detail::CallStyle::Static, std::shared_ptr<void>, Args...>;
        return Add("New", {&detail::new_type_of<T>, Caller::parameters, sizeof...(Args)}, parameters,
                   &Caller::template Call<&detail::New<T, Args...>>, true);
    }

    ClassInfo& m_info;
    bool m_isForScripts;
};

// Returns nullptr if the class isn't described.
template <class T>
const ClassInfo* ClassInfoOf() {
    return detail::description_of<T>;
}

template <class T, class Base>
ClassInfo::Description<T, Base> ClassInfo::Describe(std::string_view name) {
    ClassInfo& info = Of(detail::description_of<T>);
    info.Register(name, &TypeOf<T>());
    if constexpr (!std::is_void_v<Base>) {
        info.m_base = &Of(detail::description_of<Base>);
        info.m_toBase = &detail::AsBase<T, Base>;
    }
    if constexpr (std::is_convertible_v<T*, Referable*>) info.m_identity.referable = &detail::AsReferable<T>;
    if constexpr (std::is_polymorphic_v<T>) info.m_identity.mostDerived = &detail::AsMostDerived<T>;
    if constexpr (requires { requires std::same_as<decltype(T::Existing()), T*>; }) {
        info.m_identity.existing = []() -> void* { return T::Existing(); };
        info.m_identity.instance = []() -> void* { return &T::Instance(); };
        Description<T>(info).Property("Instance", []() -> decltype(auto) { return T::Instance(); });
    } else if constexpr (requires { requires std::same_as<decltype(T::Current()), T*>; }) {
        info.m_identity.existing = info.m_identity.instance = []() -> void* { return T::Current(); };
        Description<T>(info).Property("Instance", [] { return T::Current(); });
    }
    return Description<T, Base>(info);
}

template <class T>
ClassInfo::Description<T> ClassInfo::Extend() {
    return Description<T>(Of(detail::description_of<T>), true);
}

template <NamedEnum E>
void ClassInfo::DescribeEnum(std::string_view name) {
    ClassInfo& info = Of(detail::description_of<E>);
    info.Register(name, &TypeOf<E>());
    for (const auto& entry : EnumTable(E{}))
        info.m_constants.push_back({entry.name, static_cast<int64_t>(entry.value)});
}

}  // namespace hc

// Each of these macros describes several parts of a class under their C++ names. HC_PROPERTIES needs a setter
// "set_NAME" for each property, HC_GETTERS makes read-only properties, and HC_FUNCTIONS gives the parameters no names.
#define HC_MEMBERS(type, first, ...) \
    Member<&type::first>(#first) __VA_OPT__(HC_FOR_EACH(HC_ONE_MEMBER, type, __VA_ARGS__))
#define HC_PROPERTIES(type, first, ...) \
    Property<&type::first, &type::set_##first>(#first) __VA_OPT__(HC_FOR_EACH(HC_ONE_PROPERTY, type, __VA_ARGS__))
#define HC_GETTERS(type, first, ...) \
    Property<&type::first>(#first) __VA_OPT__(HC_FOR_EACH(HC_ONE_GETTER, type, __VA_ARGS__))
#define HC_FUNCTIONS(type, first, ...) \
    Function<&type::first>(#first) __VA_OPT__(HC_FOR_EACH(HC_ONE_FUNCTION, type, __VA_ARGS__))
#define HC_ONE_MEMBER(type, name) .Member<&type::name>(#name)
#define HC_ONE_PROPERTY(type, name) .Property<&type::name, &type::set_##name>(#name)
#define HC_ONE_GETTER(type, name) .Property<&type::name>(#name)
#define HC_ONE_FUNCTION(type, name) .Function<&type::name>(#name)
