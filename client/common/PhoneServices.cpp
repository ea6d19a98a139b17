/*
 * Forwards a call to the phone's bridge and turns a std::exception into a logged warning and an
 * empty value, so that callers needn't catch it.
 */
#include "client/common/PhoneServices.h"

#include "base/Debug.h"

namespace hc {

PhoneValue CallPhoneService(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments) {
    try {
        return PhoneBridge::Instance().Call(service, function, arguments);
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("The phone's {0}.{1} fails: {2}", service, function, exception.what());
        return {};
    }
}

}  // namespace hc
