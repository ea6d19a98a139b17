// The local player's own points, rebounds, assists and blocks. When one of them changes, the board slides in, flashes
// that number, and slides out again. The player can also open it by its tab, or by a hard press beside it.
#pragma once

#include <array>

#include "base/Event.h"
#include "client/common/Timer4View.h"
#include "stage/objects/Ref.h"

namespace hc {

class SceneObject;

class StatisticsBoard {
public:
    using Values = std::array<uint32_t, 4>;

    explicit StatisticsBoard(SceneObject& hud);

    // Sets whether this match has the board.
    void Enable(bool enable);
    // Shows new values, and opens the board if they have changed. With `init` the board stays closed, because these are
    // the initial values.
    void SetValues(const Values& values, bool init);
    void Update(float seconds) { m_statisticsTimer.Update(seconds); }

    bool isShown() const { return isShowStatisticsInfo; }

private:
    void Show(float secondsGone = 0);
    void Hide();
    void Flash() const;
    void OnHardPress();
    void OnPressExit();

    SceneObject& m_hud;
    Ref<SceneObject> m_tab, m_sliding;
    GameUtils::Timer4View m_statisticsTimer;
    Subscription m_arrived;
    Values m_values{};
    bool m_statisticsInfoEnable = false;
    bool isShowStatisticsInfo = false;
    bool is3DTouching = false;
};

}  // namespace hc
