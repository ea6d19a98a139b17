/*
 * Turns a script's call into a native call, and a native callback into a call of a script's
 * function. The Lua functions pushed here carry their overloads, or their class and member, as
 * upvalues. For a method, CallMethod picks an overload and Invoke converts the arguments from the
 * Lua stack, then PushResult makes the native call and pushes what it returns. Members bypass
 * Invoke: a getter goes straight to PushResult, and a setter converts a single value. Index 1 must
 * hold the object of a non-static function or member, so an omitted singleton is put there first.
 * ScriptCallee handles the opposite direction.
 */
#include "client/script/bind/Calls.h"

#include <algorithm>
#include <array>
#include <memory>

#include "client/script/bind/Values.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

using Parameter = FunctionInfo::Parameter;

// Sizes the arrays in Arguments. Invoke refuses a function with more parameters before it indexes
// them.
constexpr size_t kMostParameters = 12;

// The object on which a function is called.
struct Self {
    void* object = nullptr;
    // Points into the handle on the Lua stack, so it is valid only while that handle is alive.
    // Null for static functions and for callbacks.
    const LifetimeCheck* lifetime = nullptr;
};

// Returns the address in the handle at `index`, without checking whether the object still exists. Returns nullptr if
// there is no handle of that class.
void* ObjectAt(Stack lua, int index, const ClassInfo& owner) {
    const Handle* const handle = owner.type() ? HandleAt(lua, index) : nullptr;
    return handle ? ObjectAs(*handle, *owner.type()) : nullptr;
}

Self SelfAt(Stack lua, int index, const ClassInfo& owner) {
    const Handle* const handle = HandleAt(lua, index);
    void* const object = handle && owner.type() ? ObjectAs(*handle, *owner.type()) : nullptr;
    // Must come before RequireAlive, which dereferences the handle.
    if (!object) ThrowMismatch(lua, index, Format("a {0} before a colon", owner.name()));
    RequireAlive(*handle);
    return {object, &handle->lifetime};
}

// Whether a script uses a class instead of the class's single instance, as in `GlobalConst.GOLD_ID`. That is allowed
// for singletons and config tables.
bool IsInstanceOmitted(Stack lua, const ClassInfo& owner, bool isStatic) {
    // For `GlobalConst.GOLD_ID`, index 1 holds the class's table and not a handle, so ObjectAt
    // returns nullptr and this is true. With a real object at index 1 it is false, and that object
    // is used.
    return !isStatic && (owner.identity().instance || IsConfigTable(owner)) && !ObjectAt(lua, 1, owner);
}

void PushSingleton(Stack lua, const ClassInfo& owner) {
    void* const instance = IsConfigTable(owner) ? ConfigManager::Instance().GetConfigByType(*owner.type()->id)
                                                : owner.identity().instance();
    if (!instance) throw MissingError(Format("There is no {0} now.", owner.name()));
    PushObject(lua, *owner.type(), instance, {});
}

// Runs `work`. If native code throws an exception, adds the names of the class and the member to its message.
template <class Work>
int Naming(const ClassInfo& owner, std::string_view name, const Work& work) {
    try {
        return work();
    } catch (const ScriptError&) {
        // This handler must stay first, because the next one would also catch a ScriptError and
        // replace it with a plain Error that has another message.
        throw;
    } catch (const std::exception& exception) {
        throw Error(Format("{0}.{1}: {2}", owner.name(), name, exception.what()));
    }
}

// --- results

// Makes the call, and pushes its result. If the result is an object by value, the script becomes its owner.
int PushResult(Stack lua, const TypeInfo* type, UntypedCall call, void* object, void* const* arguments, Origin origin) {
    // A script may hold a handle to such a result long after this call, so its storage is on the
    // heap and the handle can share ownership. Other results are converted at once, and the
    // storage on the C++ stack is enough.
    const bool mayBeKept = type && (TravelsAsHandle(*type) || (type->target && !type->setTarget));
    const std::shared_ptr<ValueStorage> kept = mayBeKept ? std::make_shared<ValueStorage>() : nullptr;
    ValueStorage passing;
    ValueStorage& storage = kept ? *kept : passing;
    // The call happens here, before the test for a missing type, so a function without a result
    // still runs.
    const void* const result = storage.Receive(type, call, object, arguments);
    if (!type) return 0;
    // A list of Lua values becomes separate results: three values give three results, and an empty
    // list gives none.
    if (Is<LuaValues>(*type)) {
        const auto& values = detail::At<LuaValues>(result);
        for (const LuaValue& value : values) LuaState::Push(lua, value);
        return static_cast<int>(values.size());
    }
    // The storage holds a value only if the function returned one by value. Otherwise the result
    // lives elsewhere, and the handle must not claim to own it.
    origin.isTemporary = storage.holdsValue();
    if (origin.isTemporary) origin.owner = kept;
    PushValue(lua, *type, result, origin);
    return 1;
}

// --- arguments

// Whether the parameter takes all remaining arguments. Only the last one may do so.
bool IsVariadic(const Parameter& parameter) {
    return Is<LuaValues>(*parameter.type);
}

void* ReadParameter(Stack lua, int index, const Parameter& parameter, ValueStorage& storage, Temporaries& temporaries) {
    const TypeInfo& type = *parameter.type;
    if (IsVariadic(parameter)) {
        void* const rest = storage.Make(type);
        detail::At<LuaValues>(rest) = LuaState::ValuesFrom(lua, index);
        return rest;
    }
    // An omitted argument is nil here, since Invoke fills the gap. The default replaces it in its
    // stack slot, and ReadArgument then converts it as if the script had passed it. A Bool is
    // parsed first, because in Lua every string counts as true, even "false".
    if (parameter.defaultText && lua_isnil(lua, index)) {
        if (type.kind == TypeKind::Bool) {
            lua_pushboolean(lua, ParseBool(*parameter.defaultText).value());
        } else {
            PushText(lua, *parameter.defaultText);
        }
        lua_replace(lua, index);
    }
    return ReadArgument(lua, index, type, storage, &temporaries);
}

// An address may point into the storage with the same index, so the two arrays must live equally
// long.
struct Arguments {
    std::array<ValueStorage, kMostParameters> storages;
    std::array<void*, kMostParameters> addresses;
};

// Returns whether the function looks up a record by numbers and texts, such as a mail by its id. The list that holds
// the record may grow, so the record is looked up again whenever a script uses it.
bool LooksUpRecord(const FunctionInfo& function, const Self& self) {
    // A function without parameters qualifies too, as all_of is true for an empty list. Static
    // functions don't, because they have no lifetime to check later. The comparison with
    // TypeKind::Text depends on the order of that enumeration.
    const TypeInfo* const result = function.result;
    return result && result->kind == TypeKind::Pointer && result->element->kind == TypeKind::Record &&
           result->setTarget && !result->owner && !result->isToConst && self.lifetime &&
           std::ranges::all_of(function.parameters, [](const Parameter& parameter) {
               return !parameter.isOut && parameter.type->kind <= TypeKind::Text;
           });
}

// The returned function repeats the original call with the same arguments. It copies the lifetime
// check, because the script's handle may be collected before the next lookup, and it shares
// ownership of the arguments.
std::function<void*()> LookUp(Stack lua, const FunctionInfo& function, const Self& self,
                              std::shared_ptr<Arguments> arguments) {
    return [&type = *function.result, call = function.call, object = self.object, lifetime = *self.lifetime,
            access = lua.state.recordAccess->refId(), arguments = std::move(arguments)]() -> void* {
        // Both checks must precede the call, because `object` is a raw pointer that may dangle
        // once the lifetime has ended.
        if (!lifetime.holds() || !Referable::Find(access)) return nullptr;
        ValueStorage found;
        return type.target(found.Receive(&type, call, object, arguments->addresses.data()));
    };
}

// Calls a function whose first argument is at the stack index `first`. Pushes its results, and returns their number.
int Invoke(Stack lua, int first, const FunctionInfo& function, const Self& self) {
    const std::vector<Parameter>& parameters = function.parameters;
    if (parameters.size() > kMostParameters) throw ArgumentError("it has too many parameters for a script");
    // A later lookup needs the arguments after this function has returned, so they go on the heap.
    // In other cases they can stay in `passing`.
    const auto kept = LooksUpRecord(function, self) ? std::make_shared<Arguments>() : nullptr;
    Arguments passing;
    auto& [storages, arguments] = kept ? *kept : passing;
    // Declared outside the loop so that whatever the conversions put in it lasts until the native
    // call is done.
    Temporaries temporaries;
    int index = first;
    for (size_t i = 0; i < parameters.size(); ++i) {
        const Parameter& parameter = parameters[i];
        // An out parameter takes nothing from the script, so `index` doesn't advance. For
        // parameters (a, out b, c), a script passes two arguments, and gets b back as an
        // additional result.
        if (parameter.isOut) {
            arguments[i] = storages[i].Make(*parameter.type);
            continue;
        }
        // Gives an omitted argument a real stack slot, which ReadParameter needs to put a default
        // there. `index` is at most one above the top, so the nil lands exactly on it. A variadic
        // parameter gets no nil, or the function would receive an argument that the script never
        // passed.
        if (index > lua_gettop(lua) && !IsVariadic(parameter)) lua_pushnil(lua);
        try {
            arguments[i] = ReadParameter(lua, index++, parameter, storages[i], temporaries);
        } catch (const Error& error) {
            // `index` has already been incremented, so the number starts at 1: if the argument at
            // `first` = 2 fails, `index` is 3 and the message says "argument 1".
            const std::string name =
                parameter.name.empty() ? std::to_string(index - first) : std::string(parameter.name);
            throw ArgumentMismatch(Format("argument {0}: {1}", name, error.what()));
        }
    }
    // PushResult gets the address of this local variable, which is valid only until Invoke
    // returns.
    const std::function<void*()> find = kept ? LookUp(lua, function, self, kept) : nullptr;
    int results = PushResult(lua, function.result, function.call, self.object, arguments.data(),
                             {.lender = self.lifetime, .find = find ? &find : nullptr});
    // Out values follow the function's own result, in the order of the parameters. They are marked
    // as temporary because their storage ends with this call.
    for (size_t i = 0; i < parameters.size(); ++i) {
        if (!parameters[i].isOut) continue;
        PushValue(lua, *parameters[i].type, arguments[i], {.lender = self.lifetime, .isTemporary = true});
        ++results;
    }
    return results;
}

// --- overloads

enum class Match { None, ByCount, ByTypes };

// Returns the stack index of the first argument. If a static function is called on an object, the object is skipped.
int FirstArgumentOf(Stack lua, const Overload& overload) {
    const auto& [owner, function] = overload;
    if (!function->isStatic) return 2;
    if (!ObjectAt(lua, 1, *owner)) return 1;
    const std::vector<Parameter>& parameters = function->parameters;
    // An object of the class may itself be the first argument. For a static `f(a, b)` whose `a`
    // accepts the object, `Class.f(object, 5)` has two values on the stack, so the object is `a`.
    // `object:f(object, 5)` has three, so the first one is skipped.
    const bool takesIt =
        !parameters.empty() && lua_gettop(lua) <= std::ssize(parameters) && Fits(lua, 1, *parameters.front().type);
    return takesIt ? 1 : 2;
}

// Returns the stack index of the last argument that isn't nil, because trailing nils count as omitted arguments.
int LastGiven(Stack lua) {
    int last = lua_gettop(lua);
    while (last > 0 && lua_isnil(lua, last)) --last;
    return last;
}

// ByCount means that the number of arguments is right but a type isn't. The types are checked to
// the end even after a mismatch, because a wrong number must still give None.
Match MatchOf(Stack lua, const Overload& overload) {
    const FunctionInfo& function = *overload.function;
    int index = FirstArgumentOf(lua, overload);
    if (index == 2 && !ObjectAt(lua, 1, *overload.owner)) return Match::None;
    bool typesFit = true;
    for (const Parameter& parameter : function.parameters) {
        if (parameter.isOut) continue;
        if (IsVariadic(parameter)) return typesFit ? Match::ByTypes : Match::ByCount;
        const bool mayBeLeftOut = parameter.defaultText || TakesNil(*parameter.type);
        if (index > lua_gettop(lua) && !mayBeLeftOut) return Match::None;
        typesFit = typesFit && ((mayBeLeftOut && lua_isnoneornil(lua, index)) || Fits(lua, index, *parameter.type));
        ++index;
    }
    // `index` is now one past the last parameter. With two parameters from index 2 it is 4, so a
    // third argument at 4 rules the overload out, unless it is nil.
    if (LastGiven(lua) >= index) return Match::None;
    return typesFit ? Match::ByTypes : Match::ByCount;
}

// The first overload whose types fit wins, so the order of the span matters where several fit. If
// none fits, the first with the right number is used, and its conversion then reports which
// argument is wrong.
const Overload& Choose(Stack lua, std::span<const Overload> overloads) {
    const Overload* best = nullptr;
    for (const Overload& overload : overloads) {
        const Match match = MatchOf(lua, overload);
        if (match == Match::ByTypes) return overload;
        if (match == Match::ByCount && !best) best = &overload;
    }
    if (best) return *best;
    const Overload& first = overloads.front();
    // Called only for its exception: a missing or dead object is a better explanation than the
    // number of arguments.
    if (!first.function->isStatic) SelfAt(lua, 1, *first.owner);
    throw ArgumentMismatch(
        Format("it can't be called with {0} arguments", lua_gettop(lua) - FirstArgumentOf(lua, first) + 1));
}

// --- what scripts call

int CallMethod(Stack lua) {
    // The userdata holds nothing but the array of overloads, so its size in bytes gives their
    // number.
    const std::span overloads(&UpvalueAs<Overload>(lua, 1), lua_objlen(lua, LuaState::Upvalue(1)) / sizeof(Overload));
    const Overload& first = overloads.front();
    return Naming(*first.owner, first.function->name, [&] {
        if (IsInstanceOmitted(lua, *first.owner, first.function->isStatic)) {
            PushSingleton(lua, *first.owner);
            // Moves the instance below the arguments, which shift up by one: a stack of (5)
            // becomes (instance, 5).
            lua_insert(lua, 1);
        }
        // A single overload with a matching number of arguments needs no selection. Invoke still
        // reports an argument of the wrong type.
        const bool isPlain = overloads.size() == 1 && lua_gettop(lua) - FirstArgumentOf(lua, first) + 1 ==
                                                          std::ssize(first.function->parameters);
        return CallOverload(lua, isPlain ? first : Choose(lua, overloads));
    });
}

// If a script uses a class instead of the class's single instance, replaces the class on the stack with that instance.
void ReplaceWithSingleton(Stack lua, const ClassInfo& owner, const MemberInfo& member) {
    if (!IsInstanceOmitted(lua, owner, member.isStatic)) return;
    PushSingleton(lua, owner);
    lua_replace(lua, 1);
}

int GetMember(Stack lua) {
    const auto& owner = UpvalueAs<ClassInfo>(lua, 1);
    const auto& member = UpvalueAs<MemberInfo>(lua, 2);
    return Naming(owner, member.name, [&] {
        // Must come first, because PushMember requires a handle at index 1 for a non-static
        // member.
        ReplaceWithSingleton(lua, owner, member);
        PushMember(lua, 1, owner, member);
        return 1;
    });
}

// Descends through nested element types, so a list of lists of objects counts, but a list of
// numbers doesn't.
bool HoldsObjects(const TypeInfo& type) {
    return type.element ? HoldsObjects(*type.element) : TravelsAsHandle(type);
}

// Keeps the old value of a config table's member, because scripts may still have handles to its rows.
void KeepWhatIsReplaced(Stack lua, const Self& self, const MemberInfo& member) {
    if (!self.lifetime || !self.lifetime->isOfConfigTable || !member.take || !HoldsObjects(*member.type)) return;
    const auto old = std::make_shared<ValueStorage>();
    member.take(old->Make(*member.type), member.getter(self.object, nullptr, nullptr));
    lua.state.replaced.push_back(old);
}

int SetMember(Stack lua) {
    const auto& owner = UpvalueAs<ClassInfo>(lua, 1);
    const auto& member = UpvalueAs<MemberInfo>(lua, 2);
    return Naming(owner, member.name, [&] {
        ReplaceWithSingleton(lua, owner, member);
        // Assigning to an event registers a listener and doesn't change the member, so this branch
        // precedes the read-only check. The handle that PushMember leaves on top tells `listeners`
        // which event is meant.
        if (member.type->kind == TypeKind::Event) {
            LuaFunction function;
            ReadValue(lua, 2, TypeOf<LuaFunction>(), &function);
            PushMember(lua, 1, owner, member);
            lua.state.listeners.Set(*HandleAt(lua, -1), function);
            return 0;
        }
        if (!member.canBeSet) throw ArgumentError("it is read-only");
        const Self self = member.isStatic ? Self() : SelfAt(lua, 1, owner);
        if (self.lifetime && self.lifetime->isConst) throw ArgumentError("it belongs to a read-only object");
        ValueStorage storage;
        // The new value is converted before the old one is taken away, so a value that doesn't fit
        // throws while the member is still intact.
        void* const value = ReadArgument(lua, 2, *member.type, storage, nullptr);
        KeepWhatIsReplaced(lua, self, member);
        member.set(self.object, value);
        return 0;
    });
}

// Calls a native callback. Ignores surplus arguments, as a Lua function does.
int CallCallback(Stack lua) {
    const Handle& callback = *HandleAt(lua, LuaState::Upvalue(1));
    const Signature& signature = *callback.type->signature;
    // Describes the callback as a function so that Invoke can convert its arguments. The callback
    // itself serves as the object, and the arguments start at index 1 because no object precedes
    // them.
    FunctionInfo function = {"", {}, signature.result, callback.type->call, true, true};
    for (size_t i = 0; i < signature.count; ++i) function.parameters.push_back({"", signature.parameters[i], {}});
    return Invoke(lua, 1, function, {callback.object, nullptr});
}

class ScriptCallee : public Callee {
public:
    explicit ScriptCallee(LuaFunction function) : m_function(std::move(function)) {}

    void Call(const Signature& signature, void* const* arguments, void* result) override {
        if (!m_function) return;
        // Exists only while this call runs. Handles to the arguments borrow its lifetime, so a
        // script that stores one can't use it after the call, when the native arguments may be
        // gone.
        const Referable duration;
        const LifetimeCheck whileItRuns = {.ref = duration.refId()};
        LuaState::Existing()->Protect([&](Stack lua) {
            LuaState::Push(lua, m_function);
            for (size_t i = 0; i < signature.count; ++i) {
                PushValue(lua, *signature.parameters[i], arguments[i], {.lender = &whileItRuns, .isArgument = true});
            }
            lua_call(lua, static_cast<int>(signature.count), 1);
            // A script that returns nothing yields nil, and `result` then keeps the value that the
            // caller gave it.
            if (result && !lua_isnil(lua, -1)) ReadValue(lua, -1, *signature.result, result);
        });
    }

private:
    // Keeps the script's function from being collected for as long as native code holds the
    // callback.
    LuaFunction m_function;
};

}  // namespace

// Copies the overloads into memory that Lua owns, so the caller's list may be temporary. The
// classes and functions they point to must outlive the Lua state.
void PushMethod(Stack lua, std::span<const Overload> overloads) {
    std::ranges::uninitialized_copy(
        overloads, std::span(static_cast<Overload*>(lua_newuserdata(lua, overloads.size_bytes())), overloads.size()));
    LuaState::PushFunction<&CallMethod>(lua, 1);
}

// Only addresses are stored, so both descriptions must outlive the pushed function. Their order
// must match the upvalues that GetMember reads.
void PushGetter(Stack lua, const ClassInfo& owner, const MemberInfo& member) {
    PushAddress(lua, &owner);
    PushAddress(lua, &member);
    LuaState::PushFunction<&GetMember>(lua, 2);
}

void PushSetter(Stack lua, const ClassInfo& owner, const MemberInfo& member) {
    PushAddress(lua, &owner);
    PushAddress(lua, &member);
    LuaState::PushFunction<&SetMember>(lua, 2);
}

void PushCallback(Stack lua, const TypeInfo& type, const void* callback) {
    if (!type.isSet(callback)) return lua_pushnil(lua);
    // The native callback may be destroyed before the script's function, so a copy is made. The
    // handle owns its storage and becomes the function's upvalue, which keeps the copy alive as
    // long as the function.
    const auto storage = std::make_shared<ValueStorage>();
    void* const copy = storage->Make(type);
    type.assign(copy, callback);
    PushHandle(lua, type, copy, {.owner = storage});
    LuaState::PushFunction<&CallCallback>(lua, 1);
}

int CallOverload(Stack lua, const Overload& overload) {
    const FunctionInfo& function = *overload.function;
    return Invoke(lua, FirstArgumentOf(lua, overload), function,
                  function.isStatic ? Self() : SelfAt(lua, 1, *overload.owner));
}

// The result borrows the lifetime of the object that holds it, and is const if either the member
// or that object is.
void PushMember(Stack lua, int index, const ClassInfo& owner, const MemberInfo& member) {
    const Self self = member.isStatic ? Self() : SelfAt(lua, index, owner);
    PushResult(lua, member.type, member.getter, self.object, nullptr,
               {.lender = self.lifetime,
                .member = &member,
                .holder = self.object,
                .isConst = member.isConst || (self.lifetime && self.lifetime->isConst)});
}

std::shared_ptr<Callee> CalleeOf(LuaFunction function) {
    return std::make_shared<ScriptCallee>(std::move(function));
}

}  // namespace hc
