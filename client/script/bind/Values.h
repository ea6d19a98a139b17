// Native values onto a script's stack, and back, by what their TypeInfo says: one rule for each kind. The table of
// rules is in base/ClassInfo.h. What doesn't fit throws ArgumentError.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "client/script/bind/Handles.h"

namespace hc {

// What is made for a plain pointer to point to; it lasts for one call.
using Temporaries = std::vector<std::shared_ptr<void>>;

void PushValue(Stack lua, const TypeInfo& type, const void* value, const Origin& origin = {});
// Into a made value. Without temporaries it is to be kept, and may not point to what only the script holds.
void ReadValue(Stack lua, int index, const TypeInfo& type, void* value, Temporaries* temporaries = nullptr);
// The handle's own object, or else a value that is made in the room.
void* ReadArgument(Stack lua, int index, const TypeInfo& type, ValueStorage& room, Temporaries* temporaries);

// Whether it is of the type's own kind, without any conversion: this chooses among overloads.
bool Fits(Stack lua, int index, const TypeInfo& type);
bool TakesNil(const TypeInfo& type);

// Vectors and colours are the scripts' own tables, of the classes that their first file has defined.
void TakeVectorClasses(Stack lua);

[[noreturn]] void ThrowMismatch(Stack lua, int index, std::string_view expected);
// Before a step into what is nested: a table that holds itself must not end the process.
void RequireStackSpace(Stack lua);

template <class T>
bool Is(const TypeInfo& type) {
    return type.described == TypeOf<T>().described;
}

}  // namespace hc
