// Shows the average frame rate, which is updated every second. The window appears after ten updates that each measured
// more than five frames per second.
#pragma once

#include <string>

#include "stage/maths/Colour.h"
#include "stage/maths/Vector.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class HUDFPS : public DeveloperWindow {
public:
    const std::string& sFPS() const { return m_text; }
    bool showFps() const { return m_isShown; }

    Vector2 place = {10, 10};  // upper left corner of the window, in pixels
    Vector2 size = {75, 50};
    Colour color;
    bool updateColor = true;
    bool allowDrag = false;
    float frequency = 1;  // seconds between two samples
    int nbDecimal = 1;

protected:
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    static constexpr int kSamplesUntilShown = 10;

    void Sample();

    float accum = 0;
    int frames = 0;
    double m_waited = 0;
    std::string m_text;
    bool m_isShown = false;
    int fpsNotLockCheckCount = kSamplesUntilShown;
};

}  // namespace hc
