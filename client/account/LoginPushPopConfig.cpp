/*
 * Fetches the list of login pop-ups from the platform and hands the pictures that this account
 * needs to the CDN cache. The answer fills a table by id, and MainPlayer::loginPushPopList then
 * selects from it. The two can arrive in either order, so either arrival can start the download.
 */
#include "client/account/LoginPushPopConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/TableCells.h"
#include "client/net/Links.h"
#include "schema/ids/MsgID.h"

namespace hc {

void LoginPushPopConfig::RegisterRecPushPopConfig() {
    // Registered before the request is sent, so that the answer finds its handler.
    m_answer = Links::Instance().platHandler.RegisterHandler(msg::MsgID::LoginPushPopConfigRespID,
                                                             [this](const PackPtr& pack) { OnRecPushPopConfig(pack); });
    SendRecPushPopConfig();
}

void LoginPushPopConfig::SendRecPushPopConfig() {
    Links::Instance().SendToPlatform(msg::MsgID::LoginPushPopConfigReqID, msg::LoginPushPopConfigReq());
}

void LoginPushPopConfig::OnRecPushPopConfig(const PackPtr& pack) {
    // Done before parsing, so that a malformed answer ends the wait too. The table is then left
    // empty.
    m_answer.reset();
    LoginPushPopConfigs.Clear();
    try {
        const auto answer = pack->Deserialize<msg::LoginPushPopConfigResp>();
        for (const auto& popup : answer.config) LoginPushPopConfigs.InsertIfAbsent(popup.id, popup);
    } catch (const FormatError&) {
        return Debug::LogError("OnRecPushPopConfig Parse Error !!!");
    }
    BeginDownload();
}

void LoginPushPopConfig::BeginDownload() const {
    const std::vector<uint32_t>& wanted = MainPlayer::Instance().loginPushPopList;
    if (wanted.empty()) return Debug::LogWarning("LoginPushPopList Empty!!!");
    CDNPushPopFileManager& cache = CDNPushPopFileManager::Instance();
    for (const uint32_t id : wanted) {
        if (const auto* popup = GetDataById(id)) cache.DownLoadFile(popup->picture);
    }
    cache.ClearCache();
}

void LoginPushPopConfig::OnListChanged() const {
    // While m_answer is set, the coming answer will start the download itself, with the list as it
    // is then.
    if (!m_answer && !LoginPushPopConfigs.empty()) BeginDownload();
}

const msg::LoginPushPopConfig* LoginPushPopConfig::GetDataById(uint32_t id) const {
    return OrError(LoginPushPopConfigs.Find(id), "Had No Config : {0}", id);
}

void LoginPushPopConfig::LoadTexture(uint32_t id, CDNFileManager::OnTexture callback) const {
    if (const auto* popup = GetDataById(id)) {
        CDNPushPopFileManager::Instance().LoadTexture(popup->picture, std::move(callback));
    } else if (callback) {
        callback({});
    }
}

}  // namespace hc
