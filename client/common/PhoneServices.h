// Calls services of the phone that the game can do without. If a service is missing or fails, only a warning is logged.
#pragma once

#include "stage/device/PhoneBridge.h"

namespace hc {

// Returns an empty value if the call fails.
PhoneValue CallPhoneService(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments = {});

}  // namespace hc
