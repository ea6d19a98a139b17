// Describes C++ types at run time, so that values can be passed as untyped pointers. A description contains the type's
// kind, and functions that create, read and change values. TypeOf<T>() derives the description of any type; none is
// written by hand.
#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <new>
#include <optional>
#include <typeinfo>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/ForEach.h"
#include "base/Ref.h"
#include "base/TypeText.h"

namespace hc {

class ClassInfo;
struct RecordInfo;
struct TypeInfo;

enum class TypeKind : uint8_t {
    Bool,
    Integer,
    Float,
    Enumeration,
    Text,        // std::string
    StringView,  // std::string_view
    CString,     // const char*
    Object,      // any other class: see its description or its text form
    Record,      // a record of the wire schema
    Pointer,     // T*, Ref, shared_ptr, unique_ptr
    Optional,
    List,
    Map,
    Pair,
    Callback,  // std::function
    Event,
};

// Calls a function with the addresses of its arguments, and returns the address of its result. A result by value is
// created in `storage`, and the caller must destroy it.
using UntypedCall = void* (*)(void* object, void* const* arguments, void* storage);

struct Signature {
    const TypeInfo* result;  // nullptr if the function returns nothing
    const TypeInfo* const* parameters;
    size_t count;
};

// The target of a callback that is created at run time, such as a script's function.
class Callee {
public:
    virtual ~Callee() = default;
    // `result` points to an existing value, to which the function's result is assigned. It is nullptr if the function
    // returns nothing.
    virtual void Call(const Signature& signature, void* const* arguments, void* result) = 0;
};

// Describes a type. A function that the type doesn't support is nullptr.
struct TypeInfo {
    using Visit = void (*)(void* context, const void* key, const void* element);

    TypeKind kind = TypeKind::Object;
    bool isSigned = false;
    size_t size = 0;
    const std::type_info* id = nullptr;
    void (*construct)(void* storage) = nullptr;
    void (*assign)(void* value, const void* from) = nullptr;  // nullptr for a record or container that has no text form
    void (*destroy)(void* value) = nullptr;

    // Only for types with a text form.
    std::string (*write)(const void* value) = nullptr;
    void (*read)(void* value, std::string_view text) = nullptr;
    const TypeExtra* extra = nullptr;

    // `described` is set for all types, `record` only for records.
    ClassInfo* const* described = nullptr;  // points to nullptr if the type isn't described
    const RecordInfo* record = nullptr;

    // Only for containers. An optional counts as a list of at most one element, and a pair as a map with one entry.
    const TypeInfo* key = nullptr;
    const TypeInfo* element = nullptr;
    void (*each)(const void* holder, void* context, Visit visit) = nullptr;
    void (*add)(void* holder, size_t index, void* key, void* element) = nullptr;  // moves both into `holder`

    // Only for pointers. `element` is the type to which they point. The function `owner`, and the parameter `owner` of
    // `setTarget`, are only for a shared_ptr.
    bool isToConst = false;
    void* (*target)(const void* pointer) = nullptr;
    void (*setTarget)(void* pointer, void* target, const std::shared_ptr<void>& owner) = nullptr;
    std::shared_ptr<void> (*owner)(const void* pointer) = nullptr;

    // Only for callbacks and events.
    const Signature* signature = nullptr;
    void (*bind)(void* callback, std::shared_ptr<Callee> callee) = nullptr;
    bool (*isSet)(const void* callback) = nullptr;
    UntypedCall call = nullptr;
    Subscription (*subscribe)(void* event, std::shared_ptr<Callee> callee, bool replaces) = nullptr;
};

// Stores one value of any type, and finally destroys it. Call either Make or Receive, and only once.
class ValueStorage {
public:
    ValueStorage() {}
    ValueStorage(const ValueStorage&) = delete;
    ValueStorage& operator=(const ValueStorage&) = delete;
    ~ValueStorage() {
        if (m_held) m_held->destroy(m_place);
        if (m_place != m_small) ::operator delete(m_place);
    }

    // Creates a default value. Throws ArgumentError if the type has none.
    void* Make(const TypeInfo& type);
    // Makes a call, and returns the address of the result. A result by value is kept in this storage.
    void* Receive(const TypeInfo* result, UntypedCall call, void* object, void* const* arguments) {
        void* const answer = call(object, arguments, result ? Reserve(*result) : nullptr);
        if (answer == m_place) m_held = result;
        return answer;
    }
    bool holdsValue() const { return m_held != nullptr; }

private:
    void* Reserve(const TypeInfo& type) {
        if (type.size > sizeof(m_small) && type.destroy) m_place = ::operator new(type.size);
        return m_place;
    }

    alignas(std::max_align_t) std::byte m_small[48];
    void* m_place = m_small;
    const TypeInfo* m_held = nullptr;
};

namespace detail {

template <class T>
inline ClassInfo* description_of = nullptr;

template <class T, bool hasText>
constexpr TypeInfo MakeTypeInfo();

// The description of the type T. Whether T has a text form may depend on the headers that a source file includes. So
// `hasText` is a template parameter: source files that disagree about the text form then use different descriptions.
template <class T, bool hasText = HasTextForm<T>>
inline constexpr TypeInfo type_info_of = MakeTypeInfo<T, hasText>();

template <class T>
constexpr const TypeInfo* TypeOrNone() {
    if constexpr (std::is_void_v<T>) {
        return nullptr;
    } else {
        return &type_info_of<std::remove_cvref_t<T>>;
    }
}

template <class R, class... Args>
struct SignatureOf {
    static constexpr const TypeInfo* parameters[] = {TypeOrNone<Args>()..., nullptr};
    static constexpr Signature value = {TypeOrNone<R>(), parameters, sizeof...(Args)};
};

template <class T, template <class...> class Template>
inline constexpr bool is_a = false;
template <template <class...> class Template, class... Args>
inline constexpr bool is_a<Template<Args...>, Template> = true;

template <class T>
concept PointerLike = std::is_pointer_v<T> || is_a<T, Ref> || is_a<T, std::shared_ptr> || is_a<T, std::unique_ptr>;
template <class T>
concept Walkable = requires(const T& holder) {
    std::begin(holder) != std::end(holder);
};
template <Walkable T>
using ElementOf = std::remove_cvref_t<decltype(*std::begin(std::declval<const T&>()))>;
template <class T>
concept MapLike = Walkable<T> && is_a<ElementOf<T>, std::pair> &&(
    requires { typename T::mapped_type; } || requires(T & map) { map.Find(std::begin(map)->first); });
template <class T>
concept ListLike =
    Walkable<T> && !std::is_polymorphic_v<T> && !std::is_same_v<T, std::string_view> && !requires(T & path) {
    path.generic_string();
};
template <class T>
concept RecordLike = std::same_as<decltype(T::Description), const RecordInfo>;

// Whether values of the type can be copied by TypeInfo::assign. A record or container that has no text form is only
// moved: scripts create it anew each time, and code for copying it would be much larger.
template <class T, bool hasText>
inline constexpr bool is_assigned =
    hasText || !(RecordLike<T> || is_a<T, std::optional> || is_a<T, std::pair> || MapLike<T> || ListLike<T>);

// Returns whether values of the type can be copied. std::is_copy_assignable is true for a standard container even if
// its elements can't be copied, so this function also checks the elements. A Referable counts as not copyable.
template <class T>
constexpr bool IsCopyable() {
    if constexpr (!std::is_copy_assignable_v<T> || std::is_base_of_v<Referable, T>) {
        return false;
    } else if constexpr (is_a<T, std::optional>) {
        return IsCopyable<typename T::value_type>();
    } else if constexpr (is_a<T, std::pair>) {
        return IsCopyable<typename T::first_type>() && IsCopyable<typename T::second_type>();
    } else if constexpr (MapLike<T>) {
        return IsCopyable<typename ElementOf<T>::second_type>();
    } else if constexpr (Walkable<T>) {
        if constexpr (!std::is_same_v<ElementOf<T>, T>) return IsCopyable<ElementOf<T>>();
    }
    return true;
}

template <class T>
T& At(void* value) {
    return *static_cast<T*>(value);
}
template <class T>
const T& At(const void* value) {
    return *static_cast<const T*>(value);
}
template <class T>
void* AddressOf(const T& value) {
    return const_cast<T*>(std::addressof(value));
}

// The result type of Pass(): an rvalue reference for a parameter of type T&&, otherwise an lvalue reference.
template <class Arg>
using Passed = std::conditional_t<std::is_rvalue_reference_v<Arg>, Arg, std::remove_cvref_t<Arg>&>;
template <class Arg>
Passed<Arg> Pass(void* argument) {
    return static_cast<Passed<Arg>>(*static_cast<std::remove_cvref_t<Arg>*>(argument));
}

// Makes a call, and returns the address of its result, as an UntypedCall does.
template <class R, class Call>
void* Answer(void* storage, const Call& call) {
    if constexpr (std::is_void_v<R>) {
        call();
        return nullptr;
    } else if constexpr (std::is_reference_v<R>) {
        return AddressOf(call());
    } else {
        return ::new (storage) std::remove_cv_t<R>(call());
    }
}

template <class R, class... Args>
struct CalleeCaller {
    std::shared_ptr<Callee> callee;

    R operator()(Args... args) const {
        const std::shared_ptr<Callee> running = callee;  // keeps the callee alive if the call replaces this callback
        void* const arguments[] = {AddressOf(args)..., nullptr};
        if constexpr (std::is_void_v<R>) {
            running->Call(SignatureOf<R, Args...>::value, arguments, nullptr);
        } else {
            R result{};
            running->Call(SignatureOf<R, Args...>::value, arguments, &result);
            return result;
        }
    }
};

template <class R, class... Args>
constexpr void AddCalling(TypeInfo& info, std::function<R(Args...)>*) {
    using F = std::function<R(Args...)>;
    info.kind = TypeKind::Callback;
    info.signature = &SignatureOf<R, Args...>::value;
    info.isSet = [](const void* callback) { return static_cast<bool>(At<F>(callback)); };
    if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>) {
        info.bind = [](void* callback, std::shared_ptr<Callee> callee) {
            At<F>(callback) = CalleeCaller<R, Args...>{std::move(callee)};
        };
    }
    info.call = [](void* callback, void* const* arguments, void* storage) {
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return Answer<R>(storage, [&]() -> R { return At<F>(callback)(Pass<Args>(arguments[I])...); });
        }
        (std::index_sequence_for<Args...>());
    };
}

template <class... Args>
constexpr void AddCalling(TypeInfo& info, Event<Args...>*) {
    info.kind = TypeKind::Event;
    info.signature = &SignatureOf<void, Args...>::value;
    info.subscribe = [](void* event, std::shared_ptr<Callee> callee, bool replaces) {
        if (replaces) At<Event<Args...>>(event).Clear();
        if (!callee) return Subscription();
        return At<Event<Args...>>(event).Add(CalleeCaller<void, Args...>{std::move(callee)});
    };
}

// All plain pointers have the same form in memory, so they share these functions.
void* TargetOfPlain(const void* pointer);
void SetTargetOfPlain(void* pointer, void* target, const std::shared_ptr<void>& owner);

template <class T>
void* TargetOf(const void* pointer) {
    return const_cast<void*>(static_cast<const void*>(static_cast<const T*>(pointer)->get()));
}
template <class Target>
void SetTargetOfRef(void* pointer, void* target, const std::shared_ptr<void>&) {
    *static_cast<Ref<Target>*>(pointer) = static_cast<Target*>(target);
}
template <class T>
void SetTargetOfShared(void* pointer, void* target, const std::shared_ptr<void>& owner) {
    T(owner, static_cast<typename T::element_type*>(target)).swap(*static_cast<T*>(pointer));
}
template <class T>
std::shared_ptr<void> OwnerOf(const void* pointer) {
    return std::shared_ptr<void>(*static_cast<const T*>(pointer), TargetOf<T>(pointer));
}

template <class T>
constexpr void AddPointing(TypeInfo& info) {
    using Target = typename std::pointer_traits<T>::element_type;
    info.kind = TypeKind::Pointer;
    info.element = TypeOrNone<Target>();
    info.isToConst = std::is_const_v<Target>;
    if constexpr (std::is_pointer_v<T>) {
        info.target = &TargetOfPlain;
        info.setTarget = &SetTargetOfPlain;
    } else {
        info.target = &TargetOf<T>;
    }
    if constexpr (is_a<T, Ref>) info.setTarget = &SetTargetOfRef<Target>;
    if constexpr (is_a<T, std::shared_ptr>) {
        info.setTarget = &SetTargetOfShared<T>;
        info.owner = &OwnerOf<T>;
    }
}

template <class T>
void Each(const void* holder, void* context, TypeInfo::Visit visit) {
    const T& held = *static_cast<const T*>(holder);
    if constexpr (is_a<T, std::optional>) {
        if (held) visit(context, nullptr, &*held);
    } else if constexpr (is_a<T, std::pair>) {
        visit(context, &held.first, &held.second);
    } else if constexpr (MapLike<T>) {
        for (const auto& entry : held) visit(context, &entry.first, &entry.second);
    } else if constexpr (requires { held.data(); }) {
        for (size_t i = 0; i < held.size(); ++i) visit(context, nullptr, held.data() + i);
    } else {
        for (const ElementOf<T>& element : held) visit(context, nullptr, &element);
    }
}

template <class T, class E>
concept Growing = requires(T& list, E element) {
    list.insert(list.end(), element);
};

template <class T, class E>
void PutElement(void* holder, size_t index, void*, void* element) {
    T& held = *static_cast<T*>(holder);
    E& given = *static_cast<E*>(element);
    if constexpr (is_a<T, std::optional>) {
        held.emplace(std::move(given));
    } else if constexpr (requires { held.emplace_back(std::move(given)); }) {
        held.emplace_back(std::move(given));
    } else if constexpr (Growing<T, E>) {
        held.insert(held.end(), std::move(given));
    } else {
        held.at(index) = std::move(given);
    }
}

template <class T, class K, class E>
void PutEntry(void* holder, size_t, void* key, void* element) {
    T& held = *static_cast<T*>(holder);
    if constexpr (!MapLike<T>) {
        held = {std::move(At<K>(key)), std::move(At<E>(element))};
    } else if constexpr (requires { typename T::mapped_type; }) {
        held.emplace(std::move(At<K>(key)), std::move(At<E>(element)));
    } else {
        held.InsertOrAssign(std::move(At<K>(key)), std::move(At<E>(element)));
    }
}

template <class T>
constexpr void AddOptional(TypeInfo& info) {
    using E = typename T::value_type;
    info.kind = TypeKind::Optional;
    info.element = TypeOrNone<E>();
    info.each = &Each<T>;
    if constexpr (IsCopyable<E>()) info.add = &PutElement<T, E>;
}

template <class T, class Entry>
constexpr void AddEntries(TypeInfo& info) {
    using K = std::remove_cvref_t<typename Entry::first_type>;
    using E = std::remove_cvref_t<typename Entry::second_type>;
    info.kind = MapLike<T> ? TypeKind::Map : TypeKind::Pair;
    info.key = TypeOrNone<K>();
    info.element = TypeOrNone<E>();
    info.each = &Each<T>;
    if constexpr (IsCopyable<T>()) info.add = &PutEntry<T, K, E>;
}

template <class T>
constexpr void AddList(TypeInfo& info) {
    using E = ElementOf<T>;
    info.kind = TypeKind::List;
    info.element = TypeOrNone<E>();
    info.each = &Each<T>;
    if constexpr (IsCopyable<T>() && (Growing<T, E> || requires { std::tuple_size<T>::value; })) {
        info.add = &PutElement<T, E>;
    }
}

template <class T>
std::string WriteText(const void* value) {
    return TypeText<T>::Write(*static_cast<const T*>(value));
}
template <class T>
void ReadText(void* value, std::string_view text) {
    *static_cast<T*>(value) = TypeText<T>::Read(text);
}

template <class T>
constexpr void AddTextForm(TypeInfo& info) {
    info.write = &WriteText<T>;
    info.read = &ReadText<T>;
    if constexpr (requires { TypeText<T>::extra; }) info.extra = &TypeText<T>::extra;
}

template <class T>
constexpr void AddKind(TypeInfo& info) {
    if constexpr (std::is_same_v<T, bool>) {
        info.kind = TypeKind::Bool;
    } else if constexpr (std::is_arithmetic_v<T>) {
        info.kind = std::is_integral_v<T> ? TypeKind::Integer : TypeKind::Float;
        info.isSigned = std::is_signed_v<T>;
    } else if constexpr (std::is_enum_v<T>) {
        info.kind = TypeKind::Enumeration;
        info.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    } else if constexpr (std::is_same_v<T, std::string>) {
        info.kind = TypeKind::Text;
    } else if constexpr (std::is_same_v<T, std::string_view>) {
        info.kind = TypeKind::StringView;
    } else if constexpr (std::is_same_v<T, const char*>) {
        info.kind = TypeKind::CString;
    } else if constexpr (PointerLike<T>) {
        AddPointing<T>(info);
    } else if constexpr (is_a<T, std::function> || is_a<T, Event>) {
        AddCalling(info, static_cast<T*>(nullptr));
    } else if constexpr (is_a<T, std::optional>) {
        AddOptional<T>(info);
    } else if constexpr (is_a<T, std::pair>) {
        AddEntries<T, T>(info);
    } else if constexpr (MapLike<T>) {
        AddEntries<T, ElementOf<T>>(info);
    } else if constexpr (ListLike<T>) {
        AddList<T>(info);
    } else if constexpr (RecordLike<T>) {
        info.kind = TypeKind::Record;
        info.record = &T::Description;
    }
}

template <class T>
void Construct(void* storage) {
    ::new (storage) T();
}
template <class T>
void Assign(void* value, const void* from) {
    *static_cast<T*>(value) = *static_cast<const T*>(from);
}
template <class T>
void Destroy(void* value) {
    static_cast<T*>(value)->~T();
}

// Numbers, enumerations and plain pointers of the same size share these functions.
template <size_t size>
void ZeroBytes(void* storage) {
    std::memset(storage, 0, size);
}
template <size_t size>
void CopyBytes(void* value, const void* from) {
    std::memmove(value, from, size);
}
void DestroyNothing(void* value);

template <class T, bool hasText>
constexpr void AddLifecycle(TypeInfo& info) {
    if constexpr (std::is_scalar_v<T>) {
        info.construct = &ZeroBytes<sizeof(T)>;
        info.assign = &CopyBytes<sizeof(T)>;
    } else if constexpr (IsCopyable<T>()) {
        if constexpr (std::is_default_constructible_v<T>) info.construct = &Construct<T>;
        if constexpr (is_assigned<T, hasText>) info.assign = &Assign<T>;
    }
    if constexpr (!std::is_move_constructible_v<T>) {
        return;
    } else if constexpr (std::is_trivially_destructible_v<T>) {
        info.destroy = &DestroyNothing;
    } else {
        info.destroy = &Destroy<T>;
    }
}

template <class T, bool hasText>
constexpr TypeInfo MakeTypeInfo() {
    TypeInfo info;
    info.size = sizeof(T);  // an error here: include the header of the class that the description mentions
    info.id = &typeid(T);
    info.described = &description_of<T>;
    AddLifecycle<T, hasText>(info);
    if constexpr (hasText) AddTextForm<T>(info);
    AddKind<T>(info);
    return info;
}

// Functions for the types that nearly every description uses. They are compiled only once, in TypeInfo.cpp.
#define HC_TEXT_FORM_OF(how, T)                \
    how std::string WriteText<T>(const void*); \
    how void ReadText<T>(void*, std::string_view);
#define HC_VALUE_AND_LIST_OF(how, T)                     \
    HC_TEXT_FORM_OF(how, T)                              \
    HC_TEXT_FORM_OF(how, std::vector<T>)                 \
    how void Assign<std::vector<T>>(void*, const void*); \
    how void PutElement<std::vector<T>, T>(void*, size_t, void*, void*);
#define HC_COMMON_TYPES(how)   \
    HC_TEXT_FORM_OF(how, bool) \
    HC_FOR_EACH(HC_VALUE_AND_LIST_OF, how, int32_t, uint32_t, int64_t, uint64_t, float, std::string)
HC_COMMON_TYPES(extern template)

}  // namespace detail

template <class T, bool hasText = HasTextForm<T>>
constexpr const TypeInfo& TypeOf() {
    return detail::type_info_of<T, hasText>;
}

}  // namespace hc
