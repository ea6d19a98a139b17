// The loading screen behind which a match is left. It loads `nextScene` itself, outlives the change, and goes a moment
// after the new scene has come.
#pragma once

#include <string>
#include <string_view>

#include "client/ui/UILoadingOld.h"
#include "stage/objects/Component.h"

namespace hc {

class SceneLoading : public Component {
public:
    static constexpr std::string_view UI_NAME = "Prefab/GUI/UISwitchLoading";

    std::string nextScene;  // set it before the screen starts

protected:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Load()); }
    void OnDestroyed() override;

private:
    void ShowBackground();
    Routine Load();

    UILoadingOld m_widgets;
};

}  // namespace hc
