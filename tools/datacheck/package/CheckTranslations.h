// Checks that translations keep what the game looks for in a text: placeholders such as {0} or %s%, and the buttons that
// a step of the tutorial highlights.
#pragma once

namespace hc::datacheck {

class Package;

void CheckTranslations(Package& package);

}  // namespace hc::datacheck
