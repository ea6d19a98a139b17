// The loading screen behind which a match is left. It outlives the change of scenes, and goes a moment after the last of
// them has come.
#pragma once

#include <string_view>

#include "client/ui/UILoadingOld.h"
#include "stage/objects/Component.h"

namespace hc {

class SceneLoading : public Component {
public:
    static constexpr std::string_view UI_NAME = "Prefab/GUI/UISwitchLoading";

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    void ShowBackground();

    bool m_isLoading = true;
    UILoadingOld m_widgets;
};

}  // namespace hc
