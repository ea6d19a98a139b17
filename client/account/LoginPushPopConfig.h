// The pictures that pop up in the hall after a login. They come from the platform, not from a file, and those that the
// account is to see are fetched into the cache at once.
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
    // Asks the platform, and takes its first answer.
    void RegisterRecPushPopConfig();
    static void SendRecPushPopConfig();
    void OnRecPushPopConfig(const PackPtr& pack);
    void BeginDownload() const;
    // Which he is to see, the platform may also tell after the pictures' addresses.
    void OnListChanged() const;

    // None, with an error in the log, for an unknown id.
    const msg::LoginPushPopConfig* GetDataById(uint32_t id) const;
    void LoadTexture(uint32_t id, CDNFileManager::OnTexture callback) const;

    OrderedMap<uint32_t, msg::LoginPushPopConfig> LoginPushPopConfigs;

private:
    std::optional<Subscription> m_answer;  // while it is due
};

}  // namespace hc
