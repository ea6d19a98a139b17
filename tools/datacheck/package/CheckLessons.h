// The tables of the tutorials, the drills and the hall's guides. A newcomer is stuck at a step that names a step, a
// marker, a text or a widget that is not there, or that waits for nothing.
#pragma once

namespace hc::datacheck {

class Package;

void CheckLessons(Package& package);

}  // namespace hc::datacheck
