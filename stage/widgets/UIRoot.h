// The root of all screens. It scales them so that the screen is always `designHeight` units high, whatever its real
// size. Its orthographic camera must have the size 1, so that it sees one metre up and one metre down from its centre.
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
