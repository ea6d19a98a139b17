// The loading screen behind which a match is left. It outlives the change to `nextScene`, and goes a moment after that
// has come.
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
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    void ShowBackground();

    bool m_isLoading = false;
    UILoadingOld m_widgets;
};

}  // namespace hc
