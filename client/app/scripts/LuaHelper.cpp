/*
 * Gives scripts access to messages, the schema's texts and changes of the application's state.
 * Script handlers are kept per connection, screen and message id, and each kept element stands for
 * one registration with the connection's dispatcher, so removing it ends the registration.
 * Incoming packs go from the dispatcher through TellScript to the script function, while outgoing
 * ones go straight to the current connection. The schema's texts come from a start-up bundle until
 * ReleaseBundle drops it, and from ResourceLoadManager afterwards.
 */
#include "client/app/scripts/LuaHelper.h"

#include "base/Debug.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/net/Links.h"
#include "client/net/NetworkProfiler.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/Popups.h"
#include "schema/ids/MsgID.h"

namespace hc {

namespace {

// Every type but the platform server falls to the game handler, so callers must rule out other
// types first, as RegisterMsgHandler does with GetMsgHandlers.
MsgHandler& DispatcherOf(NetworkConnType type) {
    Links& links = Links::Instance();
    return type == NetworkConnType::ePlatformServer ? links.platHandler : links.gameHandler;
}

// The wait ends before the script runs, so an error in the script can't leave it in place.
void TellScript(const LuaFunction& function, const Pack& pack) {
    CommonFunction::StopWait();
    function.TryCall(pack.BodyBuffer.GetLuaBuffer());
}

}  // namespace

// --- messages

void LuaHelper::RegisterPlatMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen) {
    // The check is made here so that the log names the function that the script called.
    // RegisterMsgHandler doesn't check for nil itself.
    if (!function) return Debug::LogError("LuaHelper.RegisterPlatMsgHandler got null func!");
    RegisterMsgHandler(NetworkConnType::ePlatformServer, id, function, screen);
}

void LuaHelper::RegisterGameMsgHandler(msg::MsgID id, const LuaFunction& function, const std::string& screen) {
    if (!function) return Debug::LogError("LuaHelper.RegisterGameMsgHandler got null func!");
    RegisterMsgHandler(NetworkConnType::eGameServer, id, function, screen);
}

void LuaHelper::UnRegisterPlatMsgHandler(msg::MsgID id, const std::string& screen) {
    UnRegisterMsgHandler(NetworkConnType::ePlatformServer, id, screen);
}

void LuaHelper::UnRegisterGameMsgHandler(msg::MsgID id, const std::string& screen) {
    UnRegisterMsgHandler(NetworkConnType::eGameServer, id, screen);
}

void LuaHelper::RegisterMsgHandler(NetworkConnType type, msg::MsgID id, const LuaFunction& function,
                                   const std::string& screen) {
    // Registering again for the same screen and id adds a second handler and doesn't replace the
    // first, so each registration needs its own UnRegisterMsgHandler.
    MsgHandlers* const handlers = GetMsgHandlers(type);
    if (!handlers) return Debug::LogWarningFormat("RegisterMsgHandler => {0} MSGID=>{1}", EnumText(type), EnumText(id));
    (*handlers)[screen][id].push_back(
        DispatcherOf(type).RegisterHandler(id, [function](const PackPtr& pack) { TellScript(function, *pack); }));
}

void LuaHelper::UnRegisterMsgHandler(NetworkConnType type, msg::MsgID id, const std::string& screen) {
    MsgHandlers* const handlers = GetMsgHandlers(type);
    if (!handlers) {
        Debug::LogWarningFormat("UnRegisterMsgHandler => {0} MSGID=>{1}", EnumText(type), EnumText(id));
    } else if (const auto known = handlers->find(screen); known == handlers->end()) {
        Debug::LogWarningFormat("No msg handlers for UI: {0} msgID:{1}", screen, static_cast<int32_t>(id));
    } else if (const auto ofMessage = known->second.find(id); ofMessage != known->second.end()) {
        // Removes the latest registration only. The list can't be empty here, because the next
        // line erases an id together with its last handler. After two registrations, the first
        // call leaves the older handler active.
        ofMessage->second.pop_back();
        if (ofMessage->second.empty()) known->second.erase(ofMessage);
    }
}

LuaHelper::MsgHandlers* LuaHelper::GetMsgHandlers(NetworkConnType type) {
    if (type == NetworkConnType::ePlatformServer) return &Instance().platMsgHandlers;
    if (type == NetworkConnType::eGameServer) return &Instance().gameMsgHandlers;
    Debug::LogErrorFormat("connType is error! connType={0}", EnumText(type));
    return nullptr;
}

// Sends a message to the platform server. The last request to enter a match is kept, so that scripts can send it again
// after a reconnection.
void LuaHelper::SendPlatMsgFromLua(msg::MsgID id, const LuaStringBuffer& body) {
    // The cached request is updated before the connection is looked up, so a request made while
    // disconnected is kept too. Leaving a match clears it, so that it isn't sent again.
    if (id == msg::MsgID::ExitGameReqID) PlatNetwork::Instance().cachedEnterGameReq.reset();
    if (id == msg::MsgID::EnterGameReqID) PlatNetwork::Instance().cachedEnterGameReq = body.bytes();
    // The local shared_ptr keeps the connection alive until the message is handed over, even if
    // Links drops it meanwhile.
    if (const std::shared_ptr<NetworkConn> conn = Links::Instance().m_platConn) {
        conn->SendMsgFromLua(id, body.bytes());
    } else {
        ++NetworkProfiler::Instance().platSendpackFailCount;
    }
}

void LuaHelper::SendGameMsgFromLua(msg::MsgID id, const LuaStringBuffer& body) {
    // Without a game connection the message is dropped, and unlike the platform's it isn't
    // counted.
    if (const std::shared_ptr<NetworkConn> conn = Links::Instance().m_gameConn) conn->SendMsgFromLua(id, body.bytes());
}

// --- the schema's .proto files

std::optional<std::string> LuaHelper::GetProtoText(const std::string& fileName) {
    // The folder is used only in development mode and without asset bundles. Otherwise
    // GetProtoResource chooses the source.
    const bool isFromFolder = Loader::CCommonPath::Instance().IS_DEV() && !GlobalConst::Instance().isAssetBundle;
    const Loaded<TextAsset> file = isFromFolder
                                       ? PackagedResources::Instance().Load("proto/" + fileName).As<TextAsset>()
                                       : GetProtoResource(fileName);
    if (!file) return std::nullopt;
    return RemoveSyntaxIdentifier(file->text);
}

Loaded<TextAsset> LuaHelper::GetProtoResource(const std::string& fileName) {
    // The bundle's texts are stored with the suffix ".txt", while ResourceLoadManager gets the
    // bare name.
    const AssetBundle* const package = StartupBundles::Instance().protoBundle.get();
    return package ? package->LoadText(fileName + ".txt") : ResourceLoadManager::Instance().GetLuaResource(fileName);
}

// Drops the first line if the text starts with exactly "syntax=". A text that starts with "syntax
// =" or a comment stays unchanged, and one that consists of the syntax line alone becomes empty.
std::string LuaHelper::RemoveSyntaxIdentifier(std::string_view text) {
    if (!text.starts_with("syntax=")) return std::string(text);
    const size_t end = text.find('\n');
    return std::string(end == text.npos ? "" : text.substr(end + 1));
}

void LuaHelper::ReleaseBundle() {
    StartupBundles::Instance().protoBundle.reset();
}

// --- the application's state

std::optional<int32_t> LuaHelper::RegistOnGameSystemSateChange(const LuaFunction& function) {
    if (!function) return std::nullopt;
    LuaHelper& helper = Instance();
    // The counter only goes up, so a handle that was given back isn't issued again and an old one
    // can't remove a newer listener.
    helper.m_stateListeners[++helper.m_lastHandle] = GameSystemSateManager::Instance().OnGameSystemSateChange.Add(
        [function](GameSystemSate before, GameSystemSate now) { function.Call(before, now); });
    return helper.m_lastHandle;
}

// Accepts the nil that registering a nil function returns. An unknown handle, or one already
// removed, has no effect.
void LuaHelper::UnRegistOnGameSystemSateChange(std::optional<int32_t> handle) {
    if (handle) Instance().m_stateListeners.erase(*handle);
}

}  // namespace hc
