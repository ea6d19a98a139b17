// The loading screen that covers the change from a match to another scene. It stays across scenes, and closes 0.2
// seconds after the last scene has loaded.
#pragma once

#include <string_view>

#include "client/ui/UILoadingOld.h"
#include "stage/objects/Component.h"

namespace hc {

class SceneLoading : public Component {
public:
    static constexpr std::string_view UI_NAME = "Prefab/GUI/UISwitchLoading";

    // Opens the screen. Call this in the frame in which the scene change is requested, before or after the request.
    static void Show();
    // Raises a loading screen above all screens and popups, except messages about a lost connection.
    static void CoverPopups(SceneObject& loadingScreen);

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    void ShowBackground();

    bool m_isNew = true;  // until the end of its first frame, in which the scene change may still be requested
    bool m_isLoading = true;
    UILoadingOld m_widgets;
};

}  // namespace hc
