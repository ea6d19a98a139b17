// Gives scripts access to the connections and to the application's state. Message bodies are passed as bytes, which
// scripts encode and decode with their module "pb". Smaller functions are in DescribeBridge.cpp.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/net/NetworkConn.h"
#include "client/resources/Asset.h"
#include "client/script/LuaDelegationProxy.h"
#include "client/script/LuaStringBuffer.h"

namespace hc {

class LuaHelper : public Singleton<LuaHelper> {
public:
    // Subscriptions to messages, by the screen's name and the message's id.
    using MsgHandlers = std::map<std::string, std::map<msg::MsgID, std::vector<Subscription>>>;

    // --- messages. A screen may register several handlers for a message, for example one for itself and one for its
    // list. Each call to unregister removes the last one.
    static void RegisterPlatMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen);
    static void RegisterGameMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen);
    static void UnRegisterPlatMsgHandler(msg::MsgID id, const std::string& screen);
    static void UnRegisterGameMsgHandler(msg::MsgID id, const std::string& screen);
    static void RegisterMsgHandler(NetworkConnType type, msg::MsgID id, const LuaFunction& function,
                                   const std::string& screen);
    static void UnRegisterMsgHandler(NetworkConnType type, msg::MsgID id, const std::string& screen);
    // Returns the handlers for messages from the platform server or the game server. Returns nullptr, and logs an
    // error, for any other type of connection.
    static MsgHandlers* GetMsgHandlers(NetworkConnType type);
    static void SendPlatMsgFromLua(msg::MsgID id, const LuaStringBuffer& body);
    static void SendGameMsgFromLua(msg::MsgID id, const LuaStringBuffer& body);

    // --- the schema's .proto files
    static std::optional<std::string> GetProtoText(const std::string& fileName);
    static Loaded<TextAsset> GetProtoResource(const std::string& fileName);
    static std::string RemoveSyntaxIdentifier(std::string_view text);
    static void ReleaseBundle();

    // --- the application's state
    // Calls the function with the old and the new state after each change. Returns a handle for unregistering it.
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
