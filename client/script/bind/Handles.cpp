/*
 * Wraps native objects in Lua userdata and gets them back out. PushObject refines an object to its
 * registered derived class, then takes the first lifetime rule that fits: a direct check, an
 * owner, a copy, the config table's check, a re-read of the member, or the lender's check for an
 * argument. PushHandle builds the userdata, and EndHandle ends it on collection. On the way back,
 * HandleAt recognises a handle and ObjectAs converts its pointer. ObjectAs doesn't test existence,
 * so RequireAlive has to come before the pointer is dereferenced.
 */
#include "client/script/bind/Handles.h"

#include <optional>

#include "base/TypeName.h"
#include "client/script/bind/Classes.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/fixmath/Number.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

constexpr char kMark = 0;
constexpr char kEquality = 0;
constexpr char kKnownHandles = 0;  // a weak table from addresses to handles

struct Object {
    const TypeInfo* type;
    void* address;

    const ClassInfo* info() const { return *type->described; }
};

// Type and address change together, since a derived object may start at another address than its
// base part. If the derived class isn't registered or doesn't descend from the declared one, the
// object stays as declared.
Object MostDerived(Object object) {
    const ClassInfo* const info = object.info();
    if (!info || !info->identity().mostDerived) return object;
    const std::type_info* id = nullptr;
    void* const mostDerived = info->identity().mostDerived(object.address, id);
    const ClassInfo* const derived = id == object.type->id ? nullptr : ClassInfo::Find(*id);
    return derived && derived->Is(*info) ? Object{derived->type(), mostDerived} : object;
}

// Reads only tables that the manager lists and never dereferences `object.address`, so it also
// works after the object is gone. The type is compared too, since a table of another class could
// later stand at the same address.
bool IsRegisteredConfigTable(const Object& object) {
    const ConfigManager* const tables = ConfigManager::Existing();
    for (int32_t group = 0; tables && group < static_cast<int32_t>(EnumConfigGroup::Count); ++group) {
        for (const ConfigBase* table : tables->group(static_cast<EnumConfigGroup>(group)).configs) {
            if (table == object.address)
                return *object.type->id == typeid(*table) || *object.type->id == typeid(ConfigBase);
        }
    }
    return false;
}

// Returns the check for an object whose existence can be checked directly, and nullopt for any other.
std::optional<LifetimeCheck> OwnLifetimeCheck(const Object& object) {
    const ClassInfo* const info = object.info();
    if (!info) return std::nullopt;
    const ClassInfo::Identity& identity = info->identity();
    if (identity.referable) {
        return LifetimeCheck{.ref = identity.referable(object.address)->refId(),
                             .owner = identity.share ? identity.share(object.address) : nullptr};
    }
    // A Transform is guarded by the id of its scene object. That gives both halves the same `ref`,
    // on which AreSame and ObjectAs rely.
    if (info == ClassInfoOf<Transform>())
        return LifetimeCheck{.ref = detail::At<Transform>(object.address).object().refId()};
    if (identity.existing && identity.existing() == object.address) {
        return LifetimeCheck{
            .isThere = [existing = identity.existing, address = object.address] { return existing() == address; }};
    }
    if (IsConfigTable(*info) && IsRegisteredConfigTable(object)) {
        return LifetimeCheck{.isThere = [object] { return IsRegisteredConfigTable(object); }, .isOfConfigTable = true};
    }
    return std::nullopt;
}

// Pushes the object's handle. An object has only one handle, so that scripts can use the handle as a key.
void PushUniqueHandle(Stack lua, const Object& object, LifetimeCheck lifetime) {
    if (!PushFromRegistry(lua, &kKnownHandles)) {
        lua_newtable(lua);
        lua_newtable(lua);
        lua_pushliteral(lua, "v");
        lua_setfield(lua, -2, "__mode");
        lua_setmetatable(lua, -2);
        StoreInRegistry(lua, &kKnownHandles);
    }
    PushAddress(lua, object.address);
    lua_rawget(lua, -2);
    Handle* const known = HandleAt(lua, -1);
    // An address can be reused by a new object, so a known handle counts only if class and `ref`
    // match too. For a config table both refs are empty, and address and class decide. Without a
    // match, the new handle overwrites the entry.
    if (known && known->info == object.info() && known->lifetime.ref == lifetime.ref) {
        if (lifetime.owner) known->lifetime.owner = std::move(lifetime.owner);
    } else {
        lua_pop(lua, 1);
        PushHandle(lua, *object.type, object.address, std::move(lifetime));
        PushAddress(lua, object.address);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    }
    lua_remove(lua, -2);
}

bool CanBeCopied(const TypeInfo& type) {
    return type.construct && type.assign && type.destroy;
}

void PushCopy(Stack lua, const Object& object) {
    const auto storage = std::make_shared<ValueStorage>();
    void* const copy = storage->Make(*object.type);
    object.type->assign(copy, object.address);
    PushHandle(lua, *object.type, copy, {.owner = storage});
}

// Returns whether scripts always get a handle to a copy of the object. This is true for fixed-point numbers and static
// constants.
bool IsValue(const TypeInfo& type, const Origin& origin) {
    const MemberInfo* const member = origin.member;
    return type.described == TypeOf<IM::Number>().described ||
           (member && member->isStatic && !member->canBeSet && member->type->kind == TypeKind::Object);
}

// Follows pointers and walks containers down to the single values. For a list of pointers, `each`
// yields a pointer, `target` gives the address to which it points, and that is compared. Since
// `object` is only compared, it may already be gone. A null pointer contains nothing.
bool Contains(const TypeInfo& type, const void* value, const void* object) {
    if (type.target) return type.target(value) && Contains(*type.element, type.target(value), object);
    if (!type.each) return value == object;
    struct Search {
        const TypeInfo& type;
        const void* object;
        bool isFound = false;
    } search{*type.element, object};
    type.each(value, &search, [](void* context, const void*, const void* element) {
        Search& running = *static_cast<Search*>(context);
        running.isFound = running.isFound || Contains(running.type, element, running.object);
    });
    return search.isFound;
}

// Invalidates a handle that is garbage-collected. A finaliser in a script may still keep it, but it no longer counts as
// a handle.
int EndHandle(Stack lua) {
    if (Handle* const handle = HandleAt(lua, 1)) {
        // Lua frees the memory without running destructors, so the lifetime check is destroyed by
        // hand. With the mark cleared, HandleAt rejects this userdata, and a second call does
        // nothing.
        handle->mark = nullptr;
        handle->lifetime.~LifetimeCheck();
    }
    return 0;
}

int AreSame(Stack lua) {
    const Handle* const a = HandleAt(lua, 1);
    const Handle* const b = HandleAt(lua, 2);
    const bool haveSameGuard = a && b && a->lifetime.ref == b->lifetime.ref;
    // A SceneObject and its Transform count as equal though their classes differ, because they
    // share one `ref`.
    const bool areHalves = haveSameGuard && a->info && a->info != b->info && OtherHalfOf(*a->info) == b->info;
    lua_pushboolean(lua, areHalves || (haveSameGuard && a->object == b->object && a->info == b->info));
    return 1;
}

int Tell(Stack lua) {
    const Handle* const handle = HandleAt(lua, 1);
    PushText(lua, handle ? NameOf(*handle->type) + (handle->lifetime.holds() ? "" : " (gone)") : "?");
    return 1;
}

}  // namespace

void PushObject(Stack lua, const TypeInfo& type, void* address, const Origin& origin) {
    const Object object = MostDerived({&type, address});
    const auto push = [&](LifetimeCheck lifetime) {
        lifetime.isConst = origin.isConst;
        PushHandle(lua, *object.type, object.address, std::move(lifetime));
    };
    if (std::optional<LifetimeCheck> own = OwnLifetimeCheck(object)) {
        if (origin.owner) own->owner = origin.owner;
        return PushUniqueHandle(lua, object, std::move(*own));
    }
    if (origin.owner) return push({.owner = origin.owner});

    const bool stays = !origin.isTemporary;
    const bool canBeCopied = CanBeCopied(*object.type);
    // This comes before the member rules, or a fixed-point number in a member would be pushed as a
    // handle to the member's own storage and change with it.
    if (canBeCopied && IsValue(type, origin)) return PushCopy(lua, object);
    // A part of a config table takes over the lender's whole check, including `isOfConfigTable`,
    // so parts of parts get here too.
    if (stays && origin.lender && origin.lender->isOfConfigTable)
        return PushHandle(lua, *object.type, object.address, *origin.lender);
    // A copyable element falls through to PushCopy, while one that can't be copied is looked up
    // again in its container. The check gets `address`, not `object.address`, because the search
    // compares the addresses that the member itself yields, and the derived object may start
    // elsewhere.
    if (stays && origin.member && !(origin.isElement && canBeCopied))
        return push(LifetimeCheckOfMember(origin, address));
    if (canBeCopied) return PushCopy(lua, object);
    if (origin.isArgument) return push(*origin.lender);
    throw ArgumentError(
        Format("A script can't keep a {0}, since it wouldn't notice when that is destroyed.", NameOf(type)));
}

void PushHandle(Stack lua, const TypeInfo& type, void* object, LifetimeCheck lifetime) {
    // The metatable comes first because creating it can fail. Once the handle holds its lifetime
    // check, only two stack operations that raise no Lua error are left before the metatable is
    // attached.
    PushMetatable(lua, type);
    ::new (lua_newuserdata(lua, sizeof(Handle))) Handle{&kMark, &type, *type.described, object, std::move(lifetime)};
    lua_insert(lua, -2);
    lua_setmetatable(lua, -2);
}

LifetimeCheck LifetimeCheckOfMember(const Origin& origin, const void* object) {
    return {.isThere = [lender = origin.lender ? *origin.lender : LifetimeCheck(), member = origin.member,
                        holder = origin.holder, object] {
        // The lender is tested before the getter runs on `holder`, which may be gone along with
        // it. Each check calls the getter anew and searches its result, so it isn't free.
        if (!lender.holds()) return false;
        ValueStorage storage;
        return Contains(*member->type, storage.Receive(member->type, member->getter, holder, nullptr), object);
    }};
}

// Answers for the declared type alone, with no object at hand. It repeats the cases of
// OwnLifetimeCheck and the copy rule, so a new case there belongs here too.
bool NeedsNoLender(const TypeInfo& type) {
    const ClassInfo* const info = *type.described;
    return CanBeCopied(type) || (info && (info->identity().referable || info->identity().existing ||
                                          IsConfigTable(*info) || info == ClassInfoOf<Transform>()));
}

Handle* HandleAt(lua_State* lua, int index) {
    auto* const handle = static_cast<Handle*>(lua_touserdata(lua, index));
    // The size is compared before the mark is read, so a smaller userdata isn't read past its end.
    // Light userdata has length 0 and is rejected without being dereferenced.
    return handle && lua_objlen(lua, index) == sizeof(Handle) && handle->mark == &kMark ? handle : nullptr;
}

void* ObjectAs(const Handle& handle, const TypeInfo& type) {
    if (handle.type->described == type.described) return handle.object;
    void* object = handle.object;
    for (const ClassInfo* info = handle.info; info && info->base(); info = info->base()) {
        object = info->ToBase(object);
        if (info->base() == *type.described) return object;
    }
    const ClassInfo* const half = handle.info ? OtherHalfOf(*handle.info) : nullptr;
    if (!half || half != *type.described) return nullptr;
    Referable* const living = Referable::Find(handle.lifetime.ref);
    // nullptr is reserved for a wrong type, so a gone object yields the old, unconverted address,
    // which mustn't be dereferenced.
    if (!living) return handle.object;
    auto& sceneObject = static_cast<SceneObject&>(*living);
    return half == ClassInfoOf<Transform>() ? static_cast<void*>(&sceneObject.transform) : &sceneObject;
}

const ClassInfo* OtherHalfOf(const ClassInfo& info) {
    const ClassInfo* const object = ClassInfoOf<SceneObject>();
    const ClassInfo* const transform = ClassInfoOf<Transform>();
    return &info == object ? transform : &info == transform ? object : nullptr;
}

bool IsConfigTable(const ClassInfo& info) {
    const ClassInfo* const tables = ClassInfoOf<ConfigBase>();
    return tables && info.Is(*tables);
}

void RequireAlive(const Handle& handle) {
    if (!handle.lifetime.holds()) throw MissingError(Format("This {0} is gone.", NameOf(*handle.type)));
}

void AddHandleMetamethods(Stack lua) {
    LuaState::SetFunction<&EndHandle>(lua, "__gc");
    LuaState::SetFunction<&Tell>(lua, "__tostring");
    // Lua only calls `__eq` for two objects if their metatables contain the same function. So all classes share one.
    if (!PushFromRegistry(lua, &kEquality)) {
        LuaState::PushFunction<&AreSame>(lua);
        StoreInRegistry(lua, &kEquality);
    }
    lua_setfield(lua, -2, "__eq");
}

std::string NameOf(const TypeInfo& type) {
    if (type.kind == TypeKind::Event) return "Event";
    const ClassInfo* const info = *type.described;
    return info && !info->name().empty() ? info->name() : BareTypeName(*type.id);
}

}  // namespace hc
