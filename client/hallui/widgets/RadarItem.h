// Radar charts: filled shapes with spokes around a centre. Each component creates a mesh for its object's MeshRenderer.
#pragma once

#include <array>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// A chart whose spokes are 60 degrees apart, anticlockwise. The second one points straight up.
class RadarItem : public Component {
public:
    int32_t sortZorder = 0;

    void drawRadar(const std::vector<float>& radii);
    void setZorder(int32_t order);

protected:
    void OnStarted() override;
};

// A chart with five spokes, clockwise from the top.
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
