/*
 * Runs the data checks one after another on the same Content, whose report gathers what they find.
 */
#include "tools/datacheck/checks/Checks.h"

namespace hc::datacheck {

void CheckEverything(Content& content) {
    CheckSettings(content);
    CheckModes(content);
    CheckTuning(content);
    CheckRoles(content);
    CheckSkills(content);
    CheckClips(content);
    CheckFlights(content);
    CheckHall(content);
}

}  // namespace hc::datacheck
