// A chunk that has a script's table, and calls the table's functions by name. A call to a missing function does
// nothing.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "client/script/LuaValue.h"
#include "client/script/qx/QXChunk.h"

namespace hc {

class QXFunction;
class QXTable;

class QXScriptInterface : public QXChunk {
public:
    QXScriptInterface() { mType |= QXChunkType::_ChunkType_LuaInterface; }

    // These set the script's table and then call its function "onInit". The chunk must be registered.
    virtual void initScript(const std::string& scriptName);
    virtual void initScript(std::shared_ptr<QXTable> table);
    bool hasScript() const { return !mLuaScriptName.empty() || mScriptTable; }
    virtual std::shared_ptr<QXTable> getTable() const { return mScriptTable; }
    virtual LuaTable getTableData() const;

    std::shared_ptr<QXFunction> getScriptFunction(std::string_view name) const;
    void callMethod(std::string_view name, const LuaValues& arguments) const;
    LuaValues callMethod(const QXFunction* function, const LuaValues& arguments) const;
    // Calls a function of the script, with the script's table as the first argument.
    template <class... Args>
    void Tell(std::string_view name, const Args&... arguments) const {
        if (const auto function = getScriptFunction(name)) {
            callMethod(function.get(), {getTableData(), LuaValue(arguments)...});
        }
    }

    void onUnregister() override;

protected:
    std::shared_ptr<QXTable> mScriptTable;
    std::string mLuaScriptName;
    std::shared_ptr<QXFunction> mUpdateFunction;
    std::shared_ptr<QXFunction> mLateUpdateFunction;
    std::shared_ptr<QXFunction> mFixedUpdateFunction;

private:
    std::shared_ptr<QXTable> RunScript();
};

}  // namespace hc
