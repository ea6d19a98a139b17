/*
 * Wraps a script function, and logs an error if it is empty.
 */
#include "client/script/qx/QXFunction.h"

#include "base/Debug.h"

namespace hc {

QXFunction::QXFunction(LuaFunction function) : mScriptFunction(std::move(function)) {
    if (!mScriptFunction) Debug::LogError("lua function is null");
}

}  // namespace hc
