/*
 * Passes calls to the phone: JavaInterface() returns the answer as text, Call() drops it.
 */
#include "client/platform/publisher/AndroidAgent.h"

#include "client/common/PhoneServices.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"

namespace hc {

std::string AndroidAgent::JavaInterface(Text className, Text apiName, const std::vector<PhoneValue>& args) {
    return PhoneText(CallPhoneService(className, apiName, args));
}

void AndroidAgent::Call(std::string_view function, const std::vector<PhoneValue>& arguments) {
    // JavaInterface() skips this check, so setPurchaseInfo() calls the phone service even without
    // an agent.
    if (World::Instance().FindComponent<AndroidAgent>()) CallPhoneService("Activity", function, arguments);
}

}  // namespace hc
