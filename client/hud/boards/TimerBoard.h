// The match clock, in minutes and seconds. The last ten seconds are red, and with `isChronograph` show hundredths.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/widgets/Label.h"

namespace hc {

class TimerBoard : public Component {
public:
    static constexpr float CHANGE_COLOR_TIME = 10;

    void UpdateTime(float time);
    void SetTimeLabColor(float time);
    // If `visible` is false, an infinity sign replaces the digits.
    void SetVisible(bool visible);
    void set_backgroundVisible(bool visible);

    bool isChronograph = false;
    Event<float> OnPassTimeCallBack;  // argument: seconds of match time since the first UpdateTime()

protected:
    void OnCreated() override;
    void OnDestroyed() override { OnPassTimeCallBack.Clear(); }

private:
    Ref<Label> timeLab;
    TextEffect m_usualEffect{};
    float _preTime = 0;
    float beginTime = -1;
    bool invalidate = true;
};

}  // namespace hc
