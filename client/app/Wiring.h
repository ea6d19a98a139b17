// Includes go down only. Where a lower room has news for a higher one, it raises an event, and here the two are joined.
#pragma once

#include <vector>

#include "base/Event.h"

namespace hc {

// When everything has been started. The connections last as long as their subscriptions.
void Wire(std::vector<Subscription>& connections);

}  // namespace hc
