// Checks that everything exists in the package that a table or a template names: texts in every language, pictures,
// sprites, sounds, clips, bones and other templates. The game would run without them, and nobody might notice the gap
// for long.
#pragma once

#include <filesystem>

#include "tools/datacheck/checks/Report.h"

namespace hc::datacheck {

// Destroys all singletons, so check the tables first.
void CheckPackage(const std::filesystem::path& folder, Report& report);

}  // namespace hc::datacheck
