/*
 * Calls the describing functions of all modules in a fixed order: first the engine's classes, then
 * the client modules, then the classes of the application itself. The three helpers only group
 * these calls, and DescribeClient is the single way in from outside. A new module needs its header
 * included here and a call in the matching helper.
 */
#include "client/app/DescribeClient.h"

#include <mutex>

#include "client/account/DescribeAccount.h"
#include "client/app/DescribeLoading.h"
#include "client/app/EngineFramework.h"
#include "client/app/SceneProc.h"
#include "client/app/scripts/DescribeForScripts.h"
#include "client/app/start/DescribeFirstScenes.h"
#include "client/common/DescribeCommon.h"
#include "client/debug/DescribeDebug.h"
#include "client/halltables/DescribeHallTables.h"
#include "client/hallui/DescribeHallUI.h"
#include "client/hud/DescribeHud.h"
#include "client/net/DescribeNet.h"
#include "client/platform/DescribePlatform.h"
#include "client/practice/DescribePractice.h"
#include "client/resources/DescribeResources.h"
#include "client/script/DescribeScript.h"
#include "client/session/DescribeSession.h"
#include "client/ui/DescribeUI.h"
#include "client/views/DescribeViews.h"
#include "stage/effects/DescribeEffects.h"
#include "stage/figures/DescribeFigures.h"
#include "stage/objects/Describe.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/DescribeRendering.h"
#include "stage/sound/DescribeSound.h"
#include "stage/widgets/DescribeWidgets.h"

namespace hc {

namespace {

void DescribeStage() {
    DescribeRendering();
    DescribeWidgets();
    DescribePlay();
    DescribeFigures();
    DescribeEffects();
    DescribeSound();
}

void DescribeModules() {
    DescribeCommon();
    DescribeNet();
    DescribeResources();
    DescribeScript();
    DescribeHallTables();
    DescribeUI();
    DescribeAccount();
    DescribePlatform();
    DescribeSession();
    DescribeViews();
    DescribeHud();
    DescribePractice();
    DescribeHallUI();
    DescribeDebug();
}

// Runs after DescribeModules. DescribeLoading, for example, extends ResourceLoadManager, a class
// of the resources module, with more functions.
void DescribeApp() {
    DescribeFirstScenes();
    DescribeLoading();
    DescribeGameSystem();
    DescribeBridge();
    DescribeQueries();
    DescribeHelpers();
    DescribeComponent<SceneProc>("SceneProc");
    DescribeComponent<EngineFrameworkCreater>("EngineFrameworkCreater");
}

}  // namespace

void DescribeClient() {
    static std::once_flag once;
    // A second thread that calls this meanwhile waits until the registration is complete. If a
    // step throws, the flag stays unset, and the next call starts again from the first step.
    std::call_once(once, [] {
        DescribeStage();
        DescribeModules();
        DescribeApp();
    });
}

}  // namespace hc
