// Converts native values to Lua values and back, with one rule for each kind of type. base/ClassInfo.h lists the rules.
// Throws ArgumentError if a Lua value doesn't fit, FormatError for a malformed text, and MissingError for a handle
// whose object is gone.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "client/script/bind/Handles.h"

namespace hc {

// Keeps objects alive until a native call returns, because the call's arguments are only plain pointers to them.
using Temporaries = std::vector<std::shared_ptr<void>>;

void PushValue(Stack lua, const TypeInfo& type, const void* value, const Origin& origin = {});
// Reads a Lua value into an existing native one. If the value is an argument of a native function, pass `temporaries`,
// which keep the argument's objects alive until that function returns. Otherwise, pass nullptr. ReadValue() then throws
// ArgumentError if the value would point to an object that only the script keeps alive.
void ReadValue(Stack lua, int index, const TypeInfo& type, void* value, Temporaries* temporaries = nullptr);
// Returns the address of an argument. If the Lua value is a handle to an object of this type, returns the object's
// address. Otherwise converts the Lua value to a native value in `storage`.
void* ReadArgument(Stack lua, int index, const TypeInfo& type, ValueStorage& storage, Temporaries* temporaries);

// Returns whether the Lua value fits the native type without a conversion. Used to select an overload.
bool Fits(Stack lua, int index, const TypeInfo& type);
bool TakesNil(const TypeInfo& type);

// Finds the scripts' own classes for vectors and colours, so that native vectors can be passed as tables of these
// classes. Call this after the scripts' first file, which defines them.
void FindVectorClasses(Stack lua);

[[noreturn]] void ThrowMismatch(Stack lua, int index, std::string_view expected);
// Throws ArgumentError if values are nested too deeply, as in a table that contains itself. Called before each level.
void RequireStackSpace(Stack lua);

template <class T>
bool Is(const TypeInfo& type) {
    return type.described == TypeOf<T>().described;
}

}  // namespace hc
