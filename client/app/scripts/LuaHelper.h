// The scripts' bridge to the connections and to the application's state. Bodies cross it as bytes: scripts encode and
// decode them with their module "pb". Its smaller services stand in its description.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/net/NetworkConn.h"
#include "client/resources/Asset.h"
#include "client/script/LuaDelegationProxy.h"
#include "client/script/LuaStringBuffer.h"

namespace hc {

class LuaHelper : public Singleton<LuaHelper> {
public:
    // By screen, then by message.
    using MsgHandlers = std::map<std::string, std::map<msg::MsgID, Subscription>>;

    // --- messages. A screen has one handler for a message: a second takes the place of the first.
    static void RegisterPlatMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen);
    static void RegisterGameMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen);
    static void UnRegisterPlatMsgHandler(msg::MsgID id, const std::string& screen);
    static void UnRegisterGameMsgHandler(msg::MsgID id, const std::string& screen);
    static void RegisterMsgHandler(NetworkConnType type, msg::MsgID id, const LuaFunction& function,
                                   const std::string& screen);
    static void UnRegisterMsgHandler(NetworkConnType type, msg::MsgID id, const std::string& screen);
    // None, and an error in the log, for the other kinds of connection.
    static MsgHandlers* GetMsgHandlers(NetworkConnType type);
    static void SendPlatMsgFromLua(msg::MsgID id, const LuaStringBuffer& body);
    static void SendGameMsgFromLua(msg::MsgID id, const LuaStringBuffer& body);

    // --- the schema's texts
    static std::optional<std::string> GetProtoText(const std::string& fileName);
    static Loaded<TextAsset> GetProtoResource(const std::string& fileName);
    static std::string RemoveSyntaxIdentifier(std::string_view text);
    static void ReleaseBundle();

    // --- the application's state. The function gets the old one and the new; the answer is its handle.
    static std::optional<int32_t> RegistOnGameSystemSateChange(const LuaFunction& function);
    static void UnRegistOnGameSystemSateChange(std::optional<int32_t> handle);

    static void ClearAllDelegationProxy() { Instance().m_voiceStates.Clear(); }

private:
    MsgHandlers platMsgHandlers;
    MsgHandlers gameMsgHandlers;
    std::map<int32_t, Subscription> m_stateListeners;
    int32_t m_lastHandle = 0;
    LuaDelegationProxy m_voiceStates{[](const auto&) {}, [](const auto&) {}};
};

}  // namespace hc
