// The top of all screens. Below it, one unit is one pixel of a screen that is `designHeight` high; however large the
// real one is, the root is scaled to fit. It stands under a camera that sees one metre up and down.
#pragma once

#include "stage/widgets/RectComponent.h"

namespace hc {

class UIRoot : public RectComponent {
public:
    int designHeight() const { return m_designHeight; }
    void set_designHeight(int height);

    // The whole screen, in units.
    Rect rect() const override;
    void SetRect(const Rect& inParent) override {}  // the device decides

    float pixelsPerUnit() const;

protected:
    void OnCreated() override { set_designHeight(m_designHeight); }

private:
    int m_designHeight = 1080;
};

}  // namespace hc
