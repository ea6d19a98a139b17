/*
 * Registers the chunk framework with ClassInfo under the names that scripts use: chunks, script
 * tables, containers, systems and the time functions. A member with a single form is registered
 * directly. An overloaded one gets a lambda for each form, all under one name, so the types of the
 * arguments in a script's call tell the forms apart. StartThread adapts Lua functions to the jobs
 * of QXThread.
 */
#include "base/ClassInfo.h"
#include "client/script/DescribeScript.h"
#include "client/script/InterfaceForLua.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXBehaviour.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/script/qx/QXFunction.h"
#include "client/script/qx/QXTable.h"
#include "client/script/qx/QXThread.h"
#include "client/script/qx/QXTime.h"

namespace hc {

namespace {

using Text = std::string_view;

void DescribeRegistry() {
    // "sUnregister" and "sSendMessage" take either a chunk's name or the chunk itself.
    // Unregistering a null chunk does nothing. The method is called Register in C++ because
    // `register` is a reserved word there, but scripts know it as "register". The callbacks such
    // as onUpdate are registered too, so a script can call them on a chunk.
    ClassInfo::Describe<QXChunk>("QXChunk")
        .Constructor<>()
        .Member<&QXChunk::mIsCanReceiveMsg>("mIsCanReceiveMsg")
        .Function("sGetChunk", [](Text name) { return QXChunk::sGetChunk(name); })
        .Function("sUnregister", [](Text name) { QXChunk::sUnregister(name); })
        .Function("sUnregister", [](QXChunk* chunk) { chunk ? chunk->unregister() : void(); })
        .Function("sSendMessage", [](Text name, const LuaValue& message) { QXChunk::sSendMessage(name, message); })
        .Function("sSendMessage",
                  [](QXChunk* chunk, const LuaValue& message) { QXChunk::sSendMessage(chunk, message); })
        .Function<&QXChunk::Register>("register")
        .HC_FUNCTIONS(QXChunk, sRegister, sClear, sUpdate, sLateUpdate, sFixUpdate, sPostLoadWorld, sPostEnterWorld,
                      sPostLeaveWorld, sPostClearWorldRes, sPostLanguageChange, sReset, sBroadcastMessage)
        .HC_FUNCTIONS(QXChunk, getName, getType, isRemoved, isRegister, markRemove, unregister, canReceiveMsg,
                      deleteObject)
        .HC_FUNCTIONS(QXChunk, onEnterWorld, onLoadWorld, onLeaveWorld, onClearWorldRes, onLanguageChange, onUpdate,
                      onLateUpdate, onFixedUpdate, onRegister, onUnregister, onReceiveMsg, onDeleted, onReset);

    using Interface = QXScriptInterface;
    // "initScript" takes a script's name or a Lua table, which conventFromObj() wraps in a new
    // QXTable of the type Dictionary on each call. The two forms of "callMethod" differ in their
    // result: the call by name returns nothing, and the call with a QXFunction returns the
    // function's results.
    ClassInfo::Describe<Interface, QXChunk>("QXScriptInterface")
        .Constructor<>()
        .Function("initScript", [](Interface& chunk, const std::string& name) { chunk.initScript(name); })
        .Function("initScript",
                  [](Interface& chunk, const LuaTable& table) { chunk.initScript(QXTable::conventFromObj(table)); })
        .Function("callMethod",
                  [](Interface& chunk, Text name, const LuaValues& arguments) { chunk.callMethod(name, arguments); })
        .Function("callMethod", [](Interface& chunk, const QXFunction* function,
                                   const LuaValues& arguments) { return chunk.callMethod(function, arguments); })
        .HC_FUNCTIONS(Interface, hasScript, getTable, getTableData, getScriptFunction);
    // Scripts know callBaddly as "call". No constructor is registered, so scripts get their
    // QXFunction objects from calls such as getScriptFunction and getTableFunction.
    ClassInfo::Describe<QXFunction, QXChunk>("QXFunction").Function<&QXFunction::callBaddly>("call");
    // The accessors for single fields aren't registered. A script takes the Lua table from getData
    // and indexes that.
    ClassInfo::Describe<QXTable>("QXTable").HC_FUNCTIONS(QXTable, getData, getCount, getTableFunction);
}

void DescribeContainers() {
    using C = QXContainer;
    // Children can be given as objects or as positions, and each form has its own lambda that
    // forwards to the matching C++ overload. A new overload in QXContainer needs another entry
    // here before scripts can call it.
    ClassInfo::Describe<C, QXScriptInterface>("QXContainer")
        .Constructor<>()
        .Constructor<QXBehaviour*>()
        .HC_MEMBERS(C, mIsMultiSelected, mResPath, mResName)
        .Function("addChild", [](C& self, C& child) { return self.addChild(child); })
        .Function("addChild", [](C& self, C& child, int32_t pos) { return self.addChild(child, pos); })
        .Function("removeChild", [](C& self, C& child) { return self.removeChild(child); })
        .Function("removeChild", [](C& self, int32_t pos) { return self.removeChild(pos); })
        .Function("selectChild", [](C& self, C& child) { return self.selectChild(child); })
        .Function("selectChild", [](C& self, int32_t pos) { return self.selectChild(pos); })
        .Function("unselectChild", [](C& self, C& child) { return self.unselectChild(child); })
        .Function("unselectChild", [](C& self, int32_t pos) { return self.unselectChild(pos); })
        .Function("onRemove", [](C& self) { self.onRemove(); })
        .Function("onRemove", [](C& self, QXBehaviour& behaviour) { self.onRemove(behaviour); })
        .HC_FUNCTIONS(C, addSubContainer, getChild, getChildCount, swapChild, clearChild, getContainer, getPos, setPos,
                      isSelected, setSelected, getSelectChild, getSelectChildren, isSelectedPos, isSelectedChild,
                      clearAllSelect, isMultiSelect, getBehaviour, setRes)
        .HC_FUNCTIONS(C, onChildAdd, onChildRemove, onAdd, onSelected, onUnSelected, onContainerFocus,
                      onContainerLoseFocus, onInit, onMessage);
}

// A shared_ptr to a QXFunction selects the scripted constructor of QXThreadFunction, which leaves
// the native delegate empty. The worker thread then has nothing to run and only marks the job as
// done. At a later update, quit() runs `call` and then `done` on the main thread. So a long `call`
// holds up the frame, and `done` doesn't run if `call` throws an exception.
void StartThread(QXThread& threads, const LuaFunction& call, const LuaFunction& done) {
    threads.startThread(std::make_shared<QXFunction>(call), std::make_shared<QXFunction>(done));
}

void DescribeSystems() {
    ClassInfo::Describe<QXSystemBase, QXContainer>("QXSystemBase").Constructor<>().Constructor<std::string>();
    // StartThread is a free function whose first parameter is the QXThread, so scripts call it
    // like a method of that object.
    ClassInfo::Describe<QXThread, QXSystemBase>("QXThread").Constructor<>().Function<&StartThread>("startThread");
    // No constructor is registered, so scripts use the existing manager. Lua names are
    // case-sensitive, so DoFile and doFile are two separate entries.
    ClassInfo::Describe<LuaScriptMgr, QXSystemBase>("LuaScriptMgr")
        .HC_FUNCTIONS(LuaScriptMgr, DoString, DoFile, doFile, LuaGC, LuaMem, SendGMmsg);
    // bFullPhone() returns a reference to the stored number, so the getter and the setter of this
    // property use the same function. "ShowPanel" has one form with a parameter for the panel and
    // one without.
    ClassInfo::Describe<InterfaceForLua, QXSystemBase>("InterfaceForLua")
        .Property(
            "bFullPhone", [] { return InterfaceForLua::bFullPhone(); },
            [](int32_t decided) { InterfaceForLua::bFullPhone() = decided; })
        .Function("ShowPanel", [](InterfaceForLua& bridge, Text name) { bridge.ShowPanel(name); })
        .Function("ShowPanel", [](InterfaceForLua& bridge, Text name,
                                  const LuaValue& parameter) { bridge.ShowPanel(name, parameter); })
        .HC_FUNCTIONS(InterfaceForLua, isFullScreenPhone, IsApplicationExit);
    ClassInfo::DescribeNamespace("QXChunkDefine").HC_GETTERS(QXChunkDefine, scripts, interfaceForLua, uiManager);
    ClassInfo::DescribeNamespace("QXTime").HC_FUNCTIONS(QXTime, getDeltaTime, getRealTime, getFrameCount);
}

}  // namespace

// Keep this order, in which a base class is described before the classes that name it: QXContainer
// builds on QXScriptInterface from the first step, and QXSystemBase on QXContainer from the
// second.
void DescribeChunks() {
    DescribeRegistry();
    DescribeContainers();
    DescribeSystems();
}

}  // namespace hc
