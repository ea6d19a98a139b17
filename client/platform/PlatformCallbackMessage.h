// Receives the responses of the phone's account and payment services. The services send the name of a function and one
// text to the object "PlatformCallbackMessage", which has this component.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class PlatformCallbackMessage : public Component {
public:
    // Handles a response: a JSON object with "pat", "action" and "params". The value of "params" is JSON again, written
    // as a text.
    void PlatformCallback(const std::string& envelope);

    void onAndroidPayResultSuccess(const std::string& receipt);
    void onIOSPayResultSuccess(const std::string& receipt);
    void onIOSPayResultReStore(const std::string& receipt);
    // Both take a code and a text, separated by "|": Android sends the code first, iOS last. They show both,
    // unless the player himself has cancelled.
    void onAndroidPayResultFailed(const std::string& result);
    void onIOSPayResultFailed(const std::string& result);
};

}  // namespace hc
