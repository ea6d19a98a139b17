// Checks that the package contains everything that its tables and templates name: texts in every language, images,
// sprites, sounds, clips, bones and other templates. Also checks the syntax of all scripts. The game would run in spite
// of such faults, and they might stay unnoticed for long.
#pragma once

#include <filesystem>

#include "tools/datacheck/checks/Report.h"

namespace hc::datacheck {

// Destroys all singletons, so check the tables first.
void CheckPackage(const std::filesystem::path& folder, Report& report);

}  // namespace hc::datacheck
