// Takes what the phone's account and payment services have to say. It stands on the object "PlatformCallbackMessage",
// to which they send a function's name and one text.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class PlatformCallbackMessage : public Component {
public:
    // A JSON object with "pat", "action" and "params"; the last is itself JSON, written as a text.
    void PlatformCallback(const std::string& envelope);

    void onAndroidPayResultSuccess(const std::string& receipt);
    void onIOSPayResultSuccess(const std::string& receipt);
    void onIOSPayResultReStore(const std::string& receipt);
    // Two parts with a "|" between them. A player who has cancelled needs no message.
    void onAndroidPayResultFailed(const std::string& result);
    void onIOSPayResultFailed(const std::string& result);
};

}  // namespace hc
