/*
 * Runs a chunk's script, keeps the table that it returns, and calls functions of that table by
 * name. The chunk must be registered first, because the table is stored under the chunk's name.
 * Once there is a table, the update functions are looked up and the script's onInit is called. If
 * the script is missing or fails, the chunk gets no table from it, and calls by name do nothing
 * while it has none.
 */
#include "client/script/qx/QXScriptInterface.h"

#include "base/Debug.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/script/qx/QXConfig.h"
#include "client/script/qx/QXFunction.h"
#include "client/script/qx/QXTable.h"

namespace hc {

void QXScriptInterface::initScript(const std::string& scriptName) {
    if (QXConfig::Instance().isDebug) Debug::LogWarningFormat("尝试创建脚本 : {0}", scriptName);
    if (isRemoved()) return Debug::LogErrorFormat("initScript错误!! 对象未注册!!! 尝试创建脚本 : {0}", scriptName);
    mLuaScriptName = scriptName;
    if (!hasScript()) return;
    std::shared_ptr<QXTable> table = LuaScriptMgr::getScriptTable(mName);
    // A table already stored under this name is logged as an error but still used, and the script
    // isn't run again.
    if (table) {
        Debug::LogErrorFormat("代码逻辑错误， 应该是第一次获取的table应该为null： {0}", scriptName);
    } else {
        table = RunScript();
    }
    initScript(std::move(table));
}

// Runs the script, and returns its table. Returns nullptr if the script is missing or fails.
std::shared_ptr<QXTable> QXScriptInterface::RunScript() {
    if (QXConfig::Instance().isDebug) Debug::Log("=====创建脚本对象======");
    std::shared_ptr<QXTable> table;
    try {
        table = QXChunkDefine::scripts().doTableFile(mLuaScriptName);
    } catch (const ScriptError& error) {
        // The table stays null after an error, so a failed script is handled below like a missing
        // one.
        Debug::LogError(error.what());
    }
    LuaScriptMgr::addScriptTable(mName, table);
    if (table) return table;
    if (QXConfig::Instance().isDebugLua)
        Debug::LogWarningFormat("Lua Init error, do not find luascript : {0}", mLuaScriptName);
    mLuaScriptName.clear();
    return nullptr;
}

void QXScriptInterface::initScript(std::shared_ptr<QXTable> table) {
    if (!table) return;
    if (isRemoved()) return Debug::LogError("initLua错误!! 对象未注册!!!");
    // The table is set before the lookups, which read it. They come before onInit, so an Update
    // function that onInit defines or replaces isn't picked up here.
    mScriptTable = std::move(table);
    mUpdateFunction = getScriptFunction(QXConfig::_update_ref_);
    mLateUpdateFunction = getScriptFunction(QXConfig::_lateUpdate_ref_);
    mFixedUpdateFunction = getScriptFunction(QXConfig::_FixedUpdate);
    Tell(QXConfig::_onInit_ref_);
    if (QXConfig::Instance().isDebug) Debug::LogFormat("Lua Init Done: {0}", mLuaScriptName);
}

LuaTable QXScriptInterface::getTableData() const {
    const std::shared_ptr<QXTable> table = getTable();
    return table ? table->getData() : LuaTable();
}

std::shared_ptr<QXFunction> QXScriptInterface::getScriptFunction(std::string_view name) const {
    return mScriptTable ? mScriptTable->getTableFunction(name) : nullptr;
}

void QXScriptInterface::callMethod(std::string_view name, const LuaValues& arguments) const {
    callMethod(getScriptFunction(name).get(), arguments);
}

LuaValues QXScriptInterface::callMethod(const QXFunction* function, const LuaValues& arguments) const {
    return function && mScriptTable ? function->callBaddly(arguments) : LuaValues();
}

void QXScriptInterface::onUnregister() {
    QXChunk::onUnregister();
    mUpdateFunction = nullptr;
    mLateUpdateFunction = nullptr;
    mLuaScriptName.clear();
    if (mScriptTable) mScriptTable->clear();
    // Otherwise initScript() would find the old table when a chunk is registered under this name
    // again.
    LuaScriptMgr::forgetScriptTable(mName);
}

}  // namespace hc
