// Connects lower modules to higher ones. A lower module can't include a higher one, so it raises an event instead.
#pragma once

#include <vector>

#include "base/Event.h"

namespace hc {

// Call this once everything has started. Each connection lasts until its subscription is destroyed.
void Wire(std::vector<Subscription>& connections);

}  // namespace hc
