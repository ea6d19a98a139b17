// A window that hides parts of a match's scene, to find out how long each part takes to draw. It opens and closes when
// both mouse buttons are pressed together.
#pragma once

#include "stage/tools/DeveloperWindow.h"

namespace hc::ClientGame {

class TestScene : public DeveloperWindow {
public:
    bool m_IsShowUI = false;

protected:
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    bool m_IsShowNpc = true;
    bool m_IsShowPlayer = true;
    bool m_IsShowNpcShadow = true;
    bool m_IsShowRuntimeShadow = false;
    bool m_IsShowLight = true;
    double CoolDown_ = 0;
};

}  // namespace hc::ClientGame
