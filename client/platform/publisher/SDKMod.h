// Handles the events of the publisher's own services, once Start() was called, and stores their data in SDKConfig. Each
// event has a table of texts. A text that is missing counts as empty.
#pragma once

#include <vector>

#include "client/platform/publisher/SDKConfig.h"

namespace RUKGame {

class SDKMod : public hc::Singleton<SDKMod> {
public:
    using Table = SDKFunctions::Table;

    void Start();

    // These three aren't connected to any event.
    static void OnInitResult(const Table& news);
    static void OnLoginResult(const std::string& json, const Table& info, const std::string& headPicture);
    static void OnFBGetFriendList(const Table& news);

private:
    std::vector<hc::Subscription> m_subscriptions;
};

}  // namespace RUKGame
