// Calls optional services of the phone. If a service is missing or fails, only a warning is logged.
#pragma once

#include "stage/device/PhoneBridge.h"

namespace hc {

// Returns an empty value if the call fails.
PhoneValue CallPhoneService(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments = {});

}  // namespace hc
