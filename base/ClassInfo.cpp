/*
 * Stores the descriptions of classes and uses them to read, write and call by name. Templates in
 * the header reduce each member and function to untyped function pointers, which are added here to
 * the description that the type's slot points to. A lookup walks from a class to its bases and
 * casts the object pointer along the way, so callers must go on with the cast pointer. The text
 * functions then build each value in a ValueStorage, which has to outlive the pointers into it.
 */
#include "base/ClassInfo.h"

#include <algorithm>
#include <deque>
#include <typeindex>
#include <unordered_map>

#include "base/OrderedMap.h"

namespace hc {

namespace {

// All class descriptions. They are never removed, and exist until the program ends.
struct Descriptions {
    // A deque, because its elements keep their addresses when it grows, and slots, bases and both
    // maps point to them. It also holds descriptions that were only extended or named as a base so
    // far.
    std::deque<ClassInfo> begun;
    std::vector<const ClassInfo*> named;
    OrderedMap<std::string, ClassInfo*> byName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
};
Descriptions& Known() {
    static Descriptions& known = *new Descriptions;
    return known;
}

// Returns the first match in the order of description, so text calls don't choose between
// overloads. Entries for scripts are passed over and don't hide a later one of the same name.
template <class Info>
const Info* FindNamed(const std::vector<Info>& list, std::string_view name) {
    for (const Info& info : list) {
        if (info.name == name && !info.isForScripts) return &info;
    }
    return nullptr;
}

// Parses a parameter's description: "times", "seconds=0.5" or "out lumen".
FunctionInfo::Parameter ReadParameter(std::string_view text, const TypeInfo* type) {
    // "times" stays as it is, "seconds=0.5" is split at index 7 into the name "seconds" and the
    // default "0.5", and "out lumen" loses its first four characters.
    FunctionInfo::Parameter parameter = {text, type, std::nullopt};
    if (text.starts_with("out ")) {
        parameter.name = text.substr(4);
        parameter.isOut = true;
    } else if (const size_t sign = text.find('='); sign != text.npos) {
        parameter.name = Trim(text.substr(0, sign));
        parameter.defaultText = Trim(text.substr(sign + 1));
    }
    return parameter;
}

// The result points into `storage`. A string_view isn't parsed but refers to `text` itself, so
// both must outlive its use.
void* ReadArgument(const TypeInfo& type, std::string_view text, ValueStorage& storage) {
    void* const value = storage.Make(type);
    if (type.kind == TypeKind::StringView) {
        detail::At<std::string_view>(value) = text;
    } else {
        type.read(value, text);
    }
    return value;
}

}  // namespace

std::shared_ptr<void> detail::Share(void* object, void (*end)(void* object)) {
    return {object, end};
}

void MemberInfo::get(const void* object, void* value) const {
    ValueStorage storage;
    type->assign(value, storage.Receive(type, getter, const_cast<void*>(object), nullptr));
}

void MemberInfo::set(void* object, void* value) const {
    // A read-only property has no setter either and would be taken for a field below, so callers
    // must check canBeSet first.
    if (setter) return setter(object, value);
    // A field's getter ignores the arguments and the storage, and returns the address of the field
    // itself.
    void* const field = getter(object, nullptr, nullptr);
    if (take) return take(field, value);
    type->assign(field, value);
}

void MemberInfo::copy(const void* from, void* to) const {
    ValueStorage storage;
    set(to, storage.Receive(type, getter, const_cast<void*>(from), nullptr));
}

// Whichever call mentions a type first creates its description, still without a name. That is why
// a class can be extended, or serve as a base, before its own Describe() runs.
ClassInfo& ClassInfo::Of(ClassInfo*& slot) {
    if (!slot) {
        slot = &Known().begun.emplace_back();
        slot->m_number = Known().begun.size() - 1;
    }
    return *slot;
}

void ClassInfo::Register(std::string_view name, const TypeInfo* type) {
    if (!m_name.empty()) throw ArgumentError(Format("{0} is already registered as {1}.", name, m_name));
    // Comes before the other changes, so that a name that is already taken throws while the
    // description is still unregistered.
    Known().byName.InsertUnique(std::string(name), this);
    Known().named.push_back(this);
    if (type) Known().byType.emplace(*type->id, this);
    m_name = name;
    m_type = type;
}

ClassInfo::Description<void> ClassInfo::DescribeNamespace(std::string_view name) {
    if (ClassInfo** known = Known().byName.Find(name)) return Description<void>(**known, true);
    // A namespace has no type and thus no slot of its own. This local one is only needed to create
    // the description, which is found by its name from then on.
    ClassInfo* fresh = nullptr;
    Of(fresh).Register(name, nullptr);
    return Description<void>(*fresh, true);
}

void ClassInfo::AddMember(const char* name, const TypeInfo& type, UntypedCall getter, void (*setter)(void*, void*),
                          void (*take)(void*, void*), bool canBeSet, bool isStatic, bool isForScripts, bool isConst) {
    // Static members and those whose type can't be read from text are for scripts only, even
    // without ForScripts().
    m_members.push_back(
        {name, &type, getter, setter, take, canBeSet, isStatic, isForScripts || isStatic || !type.read, isConst});
}

void ClassInfo::AddFunction(const char* name, const Signature& signature, const char* const* parameters,
                            UntypedCall call, bool isStatic, bool isForScripts) {
    FunctionInfo function = {name, {}, signature.result, call, isStatic, isForScripts};
    for (size_t i = 0; i < signature.count; ++i) {
        const TypeInfo* const type = signature.parameters[i];
        function.parameters.push_back(ReadParameter(parameters ? parameters[i] : "", type));
        // One parameter that can't be read from text hides the whole function from CallText(). A
        // string_view is exempt, since ReadArgument() passes the text on directly.
        if (!type->read && type->kind != TypeKind::StringView) function.isForScripts = true;
    }
    m_functions.push_back(std::move(function));
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    ClassInfo** const known = Known().byName.Find(name);
    return known ? *known : nullptr;
}

const ClassInfo* ClassInfo::Find(const std::type_info& type) {
    const auto known = Known().byType.find(type);
    return known == Known().byType.end() ? nullptr : known->second;
}

const std::vector<const ClassInfo*>& ClassInfo::All() {
    return Known().named;
}

bool ClassInfo::Is(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->m_base) {
        if (info == &other) return true;
    }
    return false;
}

// A class's own members hide those of its bases. `object` changes only if the member is found:
// each level casts a copy to its base, whose part may lie at another address, and hands it back on
// success. A null object stays null.
const MemberInfo* ClassInfo::FindMember(std::string_view member, void*& object) const {
    if (const MemberInfo* info = FindNamed(m_members, member)) return info;
    if (!m_base) return nullptr;
    void* inner = object ? m_toBase(object) : nullptr;
    const MemberInfo* info = m_base->FindMember(member, inner);
    if (info) object = inner;
    return info;
}

const FunctionInfo* ClassInfo::FindFunction(std::string_view function, void*& object) const {
    if (const FunctionInfo* info = FindNamed(m_functions, function)) return info;
    if (!m_base) return nullptr;
    void* inner = object ? m_toBase(object) : nullptr;
    const FunctionInfo* info = m_base->FindFunction(function, inner);
    if (info) object = inner;
    return info;
}

// Casts the caller's `object` to the class that has the member. A null `type` accepts a member of
// any type.
const MemberInfo& ClassInfo::RequireMember(std::string_view member, void*& object, const TypeInfo* type) const {
    const MemberInfo* info = FindMember(member, object);
    if (!info) throw MissingError(Format("{0} has no member {1}.", m_name, member));
    if (type && *info->type->id != *type->id)
        throw ArgumentError(Format("{0}.{1} has a different type.", m_name, member));
    return *info;
}

void ClassInfo::RequireSetter(const MemberInfo& info) const {
    if (!info.canBeSet) throw ArgumentError(Format("{0}.{1} is read-only.", m_name, info.name));
}

std::string ClassInfo::GetText(void* object, std::string_view member) const {
    const MemberInfo& info = RequireMember(member, object, nullptr);
    ValueStorage storage;
    return info.type->write(storage.Receive(info.type, info.getter, object, nullptr));
}

void ClassInfo::SetText(void* object, std::string_view member, std::string_view text) const {
    const MemberInfo& info = RequireMember(member, object, nullptr);
    RequireSetter(info);
    ValueStorage storage;
    // The text is read into a separate value first, so if reading throws, the member is still
    // unchanged.
    info.set(object, ReadArgument(*info.type, text, storage));
}

std::string ClassInfo::CallText(void* object, std::string_view function,
                                const std::vector<std::string_view>& arguments) const {
    const FunctionInfo* info = FindFunction(function, object);
    if (!info) throw MissingError(Format("{0} has no function {1}.", m_name, function));
    const auto& parameters = info->parameters;
    const auto hasDefault = [](const FunctionInfo::Parameter& parameter) { return parameter.defaultText.has_value(); };
    // The count is compared first, since otherwise the iterator could pass the end. For {"times",
    // "seconds=0.5"}, one argument is enough because "seconds" has a default, while none or three
    // throw.
    if (arguments.size() > parameters.size() ||
        !std::all_of(parameters.begin() + std::ssize(arguments), parameters.end(), hasDefault)) {
        throw ArgumentError(Format("{0}.{1} takes {2} arguments.", m_name, function, parameters.size()));
    }
    // Has its full size from the start, because `places` points into its elements and they must
    // not move.
    std::vector<ValueStorage> storages(parameters.size());
    std::vector<void*> places;
    for (size_t i = 0; i < parameters.size(); ++i) {
        const std::string_view text = i < arguments.size() ? arguments[i] : *parameters[i].defaultText;
        places.push_back(ReadArgument(*parameters[i].type, text, storages[i]));
    }
    ValueStorage storage;
    const void* const answer = storage.Receive(info->result, info->call, object, places.data());
    // The function may have returned a reference into one of its arguments, so the answer is
    // turned into text while their storages still exist.
    return info->result && info->result->write ? info->result->write(answer) : std::string();
}

}  // namespace hc
