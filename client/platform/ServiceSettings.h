// Ids, keys and other settings for external services. The defaults are for the simulated services in
// data/tables/Phone.xml, which accept any value. A build for a real store sets its own before the first scene.
#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"

namespace hc {

struct ServiceSettings : Singleton<ServiceSettings> {
    std::string storeAppId = "1000000001";  // ten digits
    // Names of server areas for testers. Payments there aren't reported, because they would distort the statistics.
    std::vector<std::string> areasWithoutPaymentReports = {"Test", "Review"};

    std::string messagingAppId = "halfcourt-messaging";
    std::string socialAppId = "halfcourt-social";

    std::string crashAppKey;  // a secret: never log it
    std::string crashChannelWithoutStore = "0";

    std::string reviewAnsweredKey = "AppCmtPassed";  // key in the device's preferences
};

}  // namespace hc
