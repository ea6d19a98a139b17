// The images that pop up in the hall after a login. The platform sends the list of images, so this table has no file.
// Images that are meant for this account are downloaded into the cache immediately.
#pragma once

#include <cstdint>
#include <optional>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "client/net/Pack.h"
#include "client/resources/CDNFileManager.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/msg/Notices.h"

namespace hc {

class LoginPushPopConfig : public ConfigBase {
public:
    // Requests the list of images from the platform, and registers OnRecPushPopConfig() for one response.
    void RegisterRecPushPopConfig();
    static void SendRecPushPopConfig();  // only sends the request
    void OnRecPushPopConfig(const PackPtr& pack);
    void BeginDownload() const;
    // Call this after a change of MainPlayer::loginPushPopList, the ids of the account's images. Downloads these
    // images, if the platform has already sent their URLs.
    void OnListChanged() const;

    // Both functions log an error if the id is unknown. GetDataById() then returns nullptr, and LoadTexture() passes
    // nullptr to the callback.
    const msg::LoginPushPopConfig* GetDataById(uint32_t id) const;
    void LoadTexture(uint32_t id, CDNFileManager::OnTexture callback) const;

    OrderedMap<uint32_t, msg::LoginPushPopConfig> LoginPushPopConfigs;

private:
    std::optional<Subscription> m_answer;  // set while a response is awaited
};

}  // namespace hc
