// The first scene if the game starts without the version check. It decrypts the packages "lua", "proto" and "config",
// binds the classes for scripts, and loads the scene "Startup", while a bar shows the progress. If a package can't be
// loaded, the bar stops for good, and only the log says why.
#pragma once

#include <memory>
#include <string>

#include "client/common/SDKDefine.h"
#include "stage/objects/Component.h"

namespace hc {

class AssetBundle;
class Label;
class ProgressBar;

class NewStartScript : public Component {
public:
    static constexpr const char* kScene = "NewStart";

    SDKDefine::ShowPat showPat = SDKDefine::ShowPat::NORMAL;
    Ref<ProgressBar> bar;
    Ref<Label> barText;

    void OnStarted() override;

private:
    Routine Prepare();
    static Routine LoadPackage(const char* name, std::unique_ptr<AssetBundle>& slot);
    Routine BindClasses();
    Routine LoadStartup();
    void ShowProgress(float progress);
};

}  // namespace hc
