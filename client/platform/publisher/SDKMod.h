// Listens to the publisher's own services, once it is started, and keeps what they say in SDKConfig. Each piece of news
// is a table of texts; one that is missing counts as empty.
#pragma once

#include <vector>

#include "client/platform/publisher/SDKConfig.h"

namespace RUKGame {

class SDKMod : public hc::Singleton<SDKMod> {
public:
    using Table = SDKFunctions::Table;

    void Start();

    // These three come by no event.
    static void OnInitResult(const Table& news);
    static void OnLoginResult(const std::string& json, const Table& info, const std::string& headPicture);
    static void OnFBGetFriendList(const Table& news);

private:
    std::vector<hc::Subscription> m_subscriptions;
};

}  // namespace RUKGame
