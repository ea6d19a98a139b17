// Whatever a table or a template names must be in the package: texts in every language, pictures, sprites, sounds,
// clips, bones and other templates. The game would go on without them, with a hole that someone has to come across.
#pragma once

#include <filesystem>

#include "tools/datacheck/checks/Report.h"

namespace hc::datacheck {

// Ends all singletons, so the tables' own checks must be over.
void CheckPackage(const std::filesystem::path& folder, Report& report);

}  // namespace hc::datacheck
