/*
 * Ties each component of the first scenes to a string and to the fields that a template can fill
 * in, so changing one of these strings breaks the templates that still use the old one.
 */
#include "client/app/start/DescribeFirstScenes.h"

#include "client/app/start/CheckVersion.h"
#include "client/app/start/NewStartScript.h"
#include "client/app/start/VersionUpdateScript.h"
#include "client/resources/update/ObbPathUtility.h"
#include "stage/objects/Describe.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"

namespace hc {

void DescribeFirstScenes() {
    DescribeComponent<CheckVersion>("CheckVersion").HC_MEMBERS(CheckVersion, isBundleConfig);
    DescribeComponent<VersionUpdateScript>("VersionUpdateScript").HC_MEMBERS(VersionUpdateScript, showPat, obbComp);
    DescribeComponent<NewStartScript>("NewStartScript").HC_MEMBERS(NewStartScript, showPat, bar, barText);
}

}  // namespace hc
