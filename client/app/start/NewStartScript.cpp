/*
 * Takes the game from its encrypted packages to the next scene in one chain of routines. Prepare()
 * awaits each step, so the classes are bound after the package "lua" is in StartupBundles, and the
 * scene is loaded last. An error thrown by LoadPackage() ends the chain.
 */
#include "client/app/start/NewStartScript.h"

#include <cmath>

#include "client/app/start/PackageRequest.h"
#include "client/common/GlobalConst.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/script/LuaBinder.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"

namespace hc {

void NewStartScript::OnStarted() {
    SDKManager::UmengSdk::Instance().Reach("enter_startScene");
    ShowProgress(0);
    GlobalConst::Instance().showPat = showPat;
    GlobalConst::Instance().isAssetBundle = true;
    StartRoutine(Prepare());
}

Routine NewStartScript::Prepare() {
    StartupBundles& packages = StartupBundles::Instance();
    co_await LoadPackage("lua", packages.luaBundle);
    co_await BindClasses();
    co_await LoadPackage("proto", packages.protoBundle);
    co_await LoadPackage("config", packages.configBundle);
    co_await LoadStartup();
}

Routine NewStartScript::LoadPackage(const char* name, std::unique_ptr<AssetBundle>& slot) {
    PackageRequest request(name);
    co_await request.SendAndDecrypt();
    if (!request.bundle) throw MissingError(Format("The game can't start without its package \"{0}\".", name));
    // A bundle that is already in the slot is kept, and the new one is released with the request.
    if (!slot) slot = std::move(request.bundle);
}

Routine NewStartScript::BindClasses() {
    constexpr float kShareOfStep = 0.013f;
    LuaBinder& binder = LuaBinder::Instance();
    StartRoutine(binder.Bind());
    // Reads and resets the flag in one step, so that a later binding doesn't find it already set.
    while (!std::exchange(binder.isBinderFish, false)) {
        co_await NextFrame();
        ShowProgress(static_cast<float>(binder.loadCount) * kShareOfStep);
    }
}

Routine NewStartScript::LoadStartup() {
    constexpr float kShareOfFrame = 0.04f;
    const auto load = Scenes::Instance().Load(GlobalConst::SCENE_STARTUP);
    while (!load->isDone) {
        co_await EndOfFrame();
        // Builds on the bar's rounded value, so a step below half a percent would be rounded away
        // and the bar would stand still.
        ShowProgress(bar->value() + kShareOfFrame);
    }
}

void NewStartScript::ShowProgress(float progress) {
    // Rounds to whole percents so that bar and label agree: 0.567 gives 0.57 and "57%". Values
    // above 1 are shown as 100%.
    const float percent = std::min(std::round(progress * 100), 100.0f);
    bar->set_value(percent / 100);
    barText->set_text(Format("{0}%", percent));
}

}  // namespace hc
