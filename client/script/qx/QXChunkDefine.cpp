/*
 * Creates the script host and the Lua bridge on first use and keeps both in the singleton, so that
 * later calls reuse them. The UI manager is instead looked up in the chunk registry on each call.
 */
#include "client/script/qx/QXChunkDefine.h"

#include "client/script/InterfaceForLua.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXConfig.h"

namespace hc {

LuaScriptMgr& QXChunkDefine::scripts() {
    std::shared_ptr<LuaScriptMgr>& host = Instance().m_scripts;
    if (!host || !host->lua()) {
        host = std::make_shared<LuaScriptMgr>();
        host->Register("VeveVor");
    }
    return *host;
}

void QXChunkDefine::set_scripts(std::shared_ptr<LuaScriptMgr> host) {
    Instance().m_scripts = std::move(host);
}

InterfaceForLua& QXChunkDefine::interfaceForLua() {
    std::shared_ptr<InterfaceForLua>& bridge = Instance().m_interfaceForLua;
    if (!bridge) {
        bridge = QXChunk::sGetChunk<InterfaceForLua>(std::string(QXConfig::CHUNK_INTERFACE_LUA));
        // The bridge is stored by now, so a nested call from its script returns the same one.
        bridge->initScript("Custom/AGameDefine/InterfaceForLua.lua");
    }
    return *bridge;
}

QXChunk* QXChunkDefine::uiManager() {
    return QXChunk::sGetChunk(QXConfig::CHUNK_UIMANAGER).get();
}

void QXChunkDefine::OnEnding() {
    if (m_livingHost) m_livingHost->Destroy();
}

}  // namespace hc
