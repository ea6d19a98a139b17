// Checks the tables of the tutorials, the drills and the hall's guides. The steps, markers, texts and widgets that a
// step names must exist, and something must be able to end it. Otherwise a newcomer is stuck there.
#pragma once

namespace hc::datacheck {

class Package;

void CheckLessons(Package& package);

}  // namespace hc::datacheck
