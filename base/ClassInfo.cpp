#include "base/ClassInfo.h"

#include "base/OrderedMap.h"

namespace hc {

namespace {

OrderedMap<std::string, ClassInfo>& Classes() {
    static auto& classes = *new OrderedMap<std::string, ClassInfo>;
    return classes;
}

template <class Info>
const Info* FindNamed(const std::vector<Info>& list, std::string_view name) {
    for (const Info& info : list) {
        if (info.name == name) return &info;
    }
    return nullptr;
}

}  // namespace

ClassInfo& ClassInfo::Register(std::string_view name) {
    ClassInfo& info = Classes().InsertUnique(std::string(name), ClassInfo());
    info.m_name = name;
    return info;
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    return Classes().Find(name);
}

bool ClassInfo::Is(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->m_base) {
        if (info == &other) return true;
    }
    return false;
}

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

const MemberInfo& ClassInfo::NeedMember(std::string_view member, void*& object, const TypeInfo* type) const {
    const MemberInfo* info = FindMember(member, object);
    if (!info) throw MissingError(Format("{0} has no member {1}.", m_name, member));
    if (type && info->type != type) throw ArgumentError(Format("{0}.{1} is of another type.", m_name, member));
    return *info;
}

void ClassInfo::NeedSetter(const MemberInfo& info) const {
    if (!info.set) throw ArgumentError(Format("{0}.{1} can only be read.", m_name, info.name));
}

std::string ClassInfo::GetText(void* object, std::string_view member) const {
    const MemberInfo& info = NeedMember(member, object, nullptr);
    std::any value = info.type->make();
    info.get(object, info.type->address(value));
    return info.type->write(info.type->address(value));
}

void ClassInfo::SetText(void* object, std::string_view member, std::string_view text) const {
    const MemberInfo& info = NeedMember(member, object, nullptr);
    NeedSetter(info);
    std::any value = info.type->make();
    info.type->read(info.type->address(value), text);
    info.set(object, info.type->address(value));
}

std::string ClassInfo::CallText(void* object, std::string_view function,
                                const std::vector<std::string_view>& arguments) const {
    const FunctionInfo* info = FindFunction(function, object);
    if (!info) throw MissingError(Format("{0} has no function {1}.", m_name, function));
    if (arguments.size() != info->parameters.size()) {
        throw ArgumentError(Format("{0}.{1} takes {2} arguments.", m_name, function, info->parameters.size()));
    }
    std::vector<std::any> values;
    std::vector<void*> places;
    values.reserve(arguments.size());
    for (size_t i = 0; i < arguments.size(); ++i) {
        const TypeInfo& type = *info->parameters[i].type;
        places.push_back(type.address(values.emplace_back(type.make())));
        type.read(places.back(), arguments[i]);
    }
    std::any answer = info->result ? info->result->make() : std::any();
    void* place = info->result ? info->result->address(answer) : nullptr;
    info->call(object, places.data(), place);
    return info->result ? info->result->write(place) : std::string();
}

}  // namespace hc
