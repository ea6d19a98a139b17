// Access to the chunks that are used everywhere.
#pragma once

#include <memory>

#include "base/Singleton.h"

namespace hc {

class InterfaceForLua;
class LuaScriptMgr;
class QXChunk;

class QXChunkDefine : public Singleton<QXChunkDefine> {
public:
    // Returns the script host, and creates it if there is none.
    static LuaScriptMgr& scripts();
    // Replaces the host. After its Destroy(), pass nullptr; the next use then creates a new host.
    static void set_scripts(std::shared_ptr<LuaScriptMgr> host);
    static InterfaceForLua& interfaceForLua();
    // Returns nullptr unless a script has registered a chunk "UIManager".
    static QXChunk* uiManager();

    void OnEnding();

private:
    friend class LuaScriptMgr;

    std::shared_ptr<LuaScriptMgr> m_scripts;
    LuaScriptMgr* m_livingHost = nullptr;
    std::shared_ptr<InterfaceForLua> m_interfaceForLua;
};

}  // namespace hc
