// A script's function as a chunk. An empty one does nothing when it is called.
#pragma once

#include "client/script/LuaValue.h"
#include "client/script/qx/QXChunk.h"

namespace hc {

class QXFunction : public QXChunk {
public:
    explicit QXFunction(LuaFunction function);
    QXFunction(LuaFunction function, std::string name) : mScriptFunction(std::move(function)) {
        mName = std::move(name);
    }

    template <class... Args>
    void call(const Args&... arguments) const {
        mScriptFunction.Call(arguments...);
    }
    LuaValues callBaddly(const LuaValues& arguments) const { return LuaFunction(mScriptFunction).CallWith(arguments); }
    void clear() { mScriptFunction = {}; }

private:
    LuaFunction mScriptFunction;
};

}  // namespace hc
