// Connects lower modules to higher ones. A lower module can't include a higher one, so it raises an event instead.
#pragma once

#include <vector>

#include "base/Event.h"

namespace hc {

// Registers listeners with which higher modules handle events of lower modules. Call this at the end of the start-up,
// when the objects that raise the events exist. Each listener stays registered until its Subscription in `connections`
// is destroyed.
void Wire(std::vector<Subscription>& connections);

}  // namespace hc
