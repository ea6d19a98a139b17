// The way to those of the phone's services that the game can do without. One that is missing or fails is a warning in
// the log, and never the end of what its caller was doing.
#pragma once

#include "stage/device/PhoneBridge.h"

namespace hc {

// Gives nothing for a call that failed.
PhoneValue CallPhoneService(std::string_view service, std::string_view function,
                            const std::vector<PhoneValue>& arguments = {});

}  // namespace hc
