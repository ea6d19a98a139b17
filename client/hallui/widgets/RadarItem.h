// Filled charts with spokes around a centre. Each draws into a mesh of its own, for the MeshRenderer beside it.
#pragma once

#include <array>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// Its spokes stand 60 degrees apart, against the clock, the second one straight up.
class RadarItem : public Component {
public:
    int32_t sortZorder = 0;

    void drawRadar(const std::vector<float>& radii);
    void setZorder(int32_t order);

protected:
    void OnStarted() override;
};

// Five spokes, with the clock from the top.
class CaptainInfoDisplay : public Component {
public:
    void setScale(float top, float right, float lowerRight, float lowerLeft, float left);
    void Show();

protected:
    void OnStarted() override { Show(); }

private:
    std::array<float, 5> _scaleL = {1, 1, 1, 1, 1};
};

}  // namespace hc
