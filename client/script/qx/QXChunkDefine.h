// The chunks that everybody knows, each made when it is first asked for.
#pragma once

#include <memory>

#include "base/Singleton.h"

namespace hc {

class InterfaceForLua;
class LuaScriptMgr;
class QXChunk;

class QXChunkDefine : public Singleton<QXChunkDefine> {
public:
    static LuaScriptMgr& scripts();
    // After the host's Destroy, set none: the next use makes a new one.
    static void set_scripts(std::shared_ptr<LuaScriptMgr> host);
    static InterfaceForLua& interfaceForLua();
    // None, unless a script has registered a chunk "UIManager".
    static QXChunk* uiManager();

    void OnEnding();

private:
    friend class LuaScriptMgr;

    std::shared_ptr<LuaScriptMgr> m_scripts;
    LuaScriptMgr* m_livingHost = nullptr;
    std::shared_ptr<InterfaceForLua> m_interfaceForLua;
};

}  // namespace hc
